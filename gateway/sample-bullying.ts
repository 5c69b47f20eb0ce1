type Steps = ('ASSIGN' | 'DEFUSE' | 'UNDEFUSE' | 'RETURN' | 'CANCEL')[];

interface More {
  photos?: string[];
  voice?: true;
  /** The text that was entered at each step. */
  notes?: string[];
}

type Row = [
  school: string,
  hoursAgo: number,
  steps: Steps,
  reporter: string,
  place: string,
  description: string,
  more?: More,
];

/** The first row gets the id "bullying-1", and so on. Add rows only at the end, so that no id changes. */
export const BULLYING: Row[] = [
  [
    'primary',
    3,
    [],
    'parent',
    '田径场',
    '孩子放学后在跑道边被两个高年级同学堵住要零花钱，这周已经是第二次',
    { voice: true, photos: ['被扯坏的书包'] },
  ],
  [
    'primary',
    20,
    ['ASSIGN'],
    'teacher2',
    '201教室',
    '三名同学给班里一个女生起外号，课间围着她喊，她这两天不肯来上学',
    { notes: ['先安抚被欺负的孩子，再分别和三名同学谈话，请家长到校'] },
  ],
  [
    'primary',
    70,
    ['ASSIGN', 'UNDEFUSE'],
    'teacher',
    '一楼餐厅',
    '有同学多次把别人的餐盘打翻，还要求对方替自己打饭',
    { notes: ['查看餐厅监控，确认经过', '已和两位家长谈过，本周每天中午有老师在场看护'] },
  ],
  [
    'primary',
    120,
    ['ASSIGN', 'DEFUSE'],
    'parent',
    '图书馆',
    '孩子的作业本被同班同学撕掉，还被威胁不许告诉老师',
    {
      photos: ['撕坏的作业本'],
      notes: ['由班主任陪同孩子说明情况', '对方当面道歉并赔偿，双方家长签了和解书，班主任持续关注一个月'],
    },
  ],
  ['primary', 150, ['CANCEL'], 'teacher', '篮球场', '两名同学打球时推搡，后来确认是抢球误会'],
  ['middle', 8, [], 'teacher', '302教室', '班级群里有人发同学的丑照并配上侮辱文字', { photos: ['群聊截图'] }],
];

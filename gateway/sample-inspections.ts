/*
 * Inspections by education bureaus: tasks with tables. Tables have parts. Parts have questions or groups of questions,
 * which can be nested.
 */

/** A question of a table. `bureau.ts` adds an id. */
export interface Question {
  title: string;
  type: 'RADIO' | 'POINT' | 'TEXT';
  reportType?: 'DANGER';
  point?: number | string;
  options?: string;
  textOptions?: string;
}
export type Group = [name: string, content: (Question | Group)[]];
export interface TableSample {
  name: string;
  title: string;
  /** The parts of the table. Schools write a note for each part, unless its name ends with "*". */
  parts: Group[];
}

/** `options` is JSON text, as in the service. */
const choice = (title: string, good = ['符合'], bad = ['不符合']): Question => ({
  title,
  type: 'RADIO',
  reportType: 'DANGER',
  options: JSON.stringify(
    [...good, ...bad].map((name, index) => ({ id: index + 1, name, unPassed: index >= good.length })),
  ),
});
const score = (title: string, point: number | string): Question => ({
  title,
  type: 'POINT',
  reportType: 'DANGER',
  point,
});
const text = (title: string, ...fields: string[]): Question => ({
  title,
  type: 'TEXT',
  ...(fields.length && { textOptions: JSON.stringify(fields.map((name, index) => ({ id: index + 1, name }))) }),
});

const SPRING: TableSample = {
  name: '校园安全专项检查表',
  title: '临江区中小学幼儿园安全专项检查登记表',
  parts: [
    [
      '一、安全责任',
      [
        choice('校长与各部门签订了本学年安全责任书', ['全部签订', '部分签订'], ['未签订']),
        text('安全工作分管负责人', '姓名', '联系电话'),
      ],
    ],
    [
      '二、消防安全',
      [
        ['消防设施', [choice('灭火器、消火栓在有效期内，能正常使用'), score('每月检查并有记录', 10)]],
        [
          '疏散通道',
          [
            ['教学楼', [choice('楼梯和走廊没有堆放杂物')]],
            ['食堂', [choice('营业期间安全出口没有上锁', ['符合'], ['不符合', '没有安全出口'])]],
          ],
        ],
      ],
    ],
    ['三、食堂*', [score('食品留样满 48 小时，标签完整', '5'), text('其他需要说明的情况')]],
  ],
};

const SURROUNDINGS: TableSample = {
  name: '校园周边环境排查表',
  title: '',
  parts: [['校门外 200 米以内*', [choice('没有占道经营和违规停车'), choice('减速带、斑马线和警示牌完好')]]],
};

const FIRE: TableSample = {
  name: '消防安全自查表',
  title: '学校消防安全自查登记表',
  parts: [
    ['一、日常管理', [choice('微型消防站人员、器材到位'), choice('电动自行车没有在楼内停放或充电')]],
    ['二、演练*', [score('本学期已组织疏散演练', 10), text('最近一次演练', '日期', '参加人数')]],
  ],
};

const FLOOD: TableSample = {
  name: '防汛准备检查表',
  title: '',
  parts: [['防汛准备*', [choice('排水沟和雨水井已清理'), choice('沙袋、水泵等物资齐全'), text('防汛值班电话')]]],
};

const ROOMS: Record<string, string[]> = {
  教学楼一楼: ['101教室', '102教室', '103教室', '教师办公室'],
  教学楼二楼: ['201教室', '202教室', '203教室', '教师办公室'],
  教学楼三楼: ['301教室', '302教室', '303教室', '教师办公室'],
  综合楼: ['图书馆', '医务室', '科学实验室', '计算机教室'],
  食堂: ['一楼餐厅', '后厨', '库房', '更衣室'],
};
const ROOM: Question[] = [
  ...['插座、开关完好，没有裸露的电线', '灯具、吊扇固定牢固', '门能从里面打开，门锁完好', '窗户限位器和护栏完好'],
  ...['玻璃没有裂纹', '地面平整、不湿滑', '墙面、天花板没有脱落', '柜子和书架固定在墙上', '桌椅没有尖角和断裂'],
  ...['出口和走道没有被挡住', '应急照明正常', '疏散指示方向正确', '没有使用大功率电器', '没有私拉电线'],
  ...['没有存放易燃易爆物品', '饮水机清洁，有消毒记录', '空调外机支架牢固', '窗帘远离电源', '人离开时已断电'],
].map((title) => choice(title));
ROOM.push(
  ...[
    score('灭火器就近、可见、可取', 5),
    score('卫生与通风', 5),
    score('安全标识完整', 5),
    score('班级安全教育有记录', 10),
  ],
  ...[text('责任人'), text('其他情况')],
);

/** A table with 500 questions, to test long forms. */
const EVERY_ROOM: TableSample = {
  name: '校舍逐室排查表',
  title: '校舍安全逐室排查登记表',
  parts: Object.entries(ROOMS).map(([building, rooms]) => [`${building}*`, rooms.map((room): Group => [room, ROOM])]),
};

export interface TaskSample {
  school: string;
  name: string;
  note: string;
  /** The number of days since the publication. The task starts on the next day and lasts three weeks. */
  daysAgo: number;
  /** The bureau that published the task. Without a bureau, the app shows "系统发布". */
  by?: string;
  taskState: 'PUBLISH' | 'START' | 'END';
  joinState: 'WAIT' | 'JOIN' | 'REPORTED' | 'RETURN' | 'FINISH';
  tables: TableSample[];
  /** Why the bureau returned the first table. */
  remark?: string;
}

const DISTRICT = '临江区教育局';
const CITY = '云溪市教育局';
const past = (name: string, daysAgo: number, table: TableSample): TaskSample => ({
  school: 'primary',
  name,
  daysAgo,
  by: daysAgo % 2 ? CITY : DISTRICT,
  tables: [table],
  note: '请各校对照表格逐项自查，如实填报。',
  taskState: 'END',
  joinState: 'FINISH',
});

/** The first task has the id "inspection-1", and so on. */
export const INSPECTIONS: TaskSample[] = [
  {
    school: 'primary',
    name: '春季开学校园安全专项检查',
    daysAgo: 2,
    by: DISTRICT,
    note: '各校先自查再填报，检查表须盖章上传。局里将抽查三成学校。',
    taskState: 'START',
    joinState: 'WAIT',
    tables: [SPRING, SURROUNDINGS],
  },
  {
    school: 'primary',
    name: '汛期安全准备检查',
    daysAgo: 1,
    by: CITY,
    note: '请先熟悉检查内容，下周一起开始填报。',
    taskState: 'PUBLISH',
    joinState: 'WAIT',
    tables: [FLOOD],
  },
  {
    school: 'primary',
    name: '冬春季消防安全检查',
    daysAgo: 12,
    by: DISTRICT,
    note: '重点检查食堂、宿舍和实验室，发现问题立即整改。',
    taskState: 'START',
    joinState: 'RETURN',
    tables: [FIRE, FLOOD],
    remark: '微型消防站的器材数量与现场不符，请核实后重新填报',
  },
  {
    school: 'primary',
    name: '校舍安全逐室排查',
    daysAgo: 5,
    by: CITY,
    note: '每个房间都要到现场查看，不得漏项。',
    taskState: 'START',
    joinState: 'JOIN',
    tables: [EVERY_ROOM],
  },
  {
    school: 'primary',
    name: '寒假值班情况检查',
    daysAgo: 20,
    note: '请上报寒假期间值班安排和巡查情况。',
    taskState: 'START',
    joinState: 'REPORTED',
    tables: [SURROUNDINGS],
  },
  {
    school: 'middle',
    name: '春季开学校园安全专项检查',
    daysAgo: 2,
    by: DISTRICT,
    note: '各校先自查再填报，检查表须盖章上传。局里将抽查三成学校。',
    taskState: 'START',
    joinState: 'WAIT',
    tables: [SPRING],
  },
  past('秋季开学安全检查', 180, SPRING),
  past('国庆节前校园周边整治', 155, SURROUNDINGS),
  past('“119”消防宣传月自查', 120, FIRE),
  past('元旦节前安全检查', 62, SPRING),
  past('暑期校舍安全检查', 240, FLOOD),
  past('高考期间周边环境检查', 210, SURROUNDINGS),
  past('防溺水专项检查', 270, FLOOD),
];

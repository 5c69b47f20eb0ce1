interface Duty {
  title: string;
  requirement: string;
}

/** The duties of school police, which are the sections of their monthly reports. */
export const DUTIES: readonly Duty[] = [
  {
    title: '1、排查管控肇事肇祸精神病人工作。',
    requirement: '工作要求：每学期开学前排查一次，如有肇事肇祸精神病人，每月回访一次',
  },
  {
    title: '2、对学校周边“黄赌毒“治安管控工作。',
    requirement: '工作要求：每月开展排查一次，如发现存在有“黄赌毒”现象，三天内通报派出所进行打击',
  },
  {
    title: '3、调查化解涉校矛盾纠纷工作。',
    requirement: '工作要求：接到学校通报后，责任派出所领导与校警应立即介入开展调查化解纠纷工作',
  },
  {
    title: '4、建立及回访：重点“帮扶对象”。',
    requirement:
      '工作要求：每年10月30日前，积极同学校开展一次重点帮扶对象梳理及设立工作，每月及重大节假日与学校帮扶责任教职工回访一次重点帮扶对象',
  },
  {
    title: '5、学校存在治安防控问题及隐患。',
    requirement: '工作要求：巡查中，发现的治安防控问题及隐患应立即通报学校领导或保卫部门负责人',
  },
];

/** A sample report, because no service returns the texts of a report yet. */
export const SAMPLE = {
  month: '2018-08-01T00:00:00.000Z',
  records: [
    '开学前会同社区排查学校周边，未发现肇事肇祸精神病人。已与社区网格员约定每月通报一次。',
    '检查学校周边网吧2家、棋牌室1家，未发现“黄赌毒”现象。',
    '学校通报家长纠纷1起，当天到校调解，双方已和解。',
    '与班主任回访重点帮扶学生2人，情况稳定。',
    '北门监控有盲区，已通报学校保卫部门负责人。',
  ],
};

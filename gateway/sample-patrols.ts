/*
 * Provides a fixed tree of risk indicators and a list of sample patrol plans whose dates follow
 * the current day. `INDICATORS` is built once at load by combining each name in `POINTS` with each
 * entry of `ITEMS`. `samplePlans` looks up areas and devices in `world`, so these must exist
 * before the call. Some of its helpers build groups of members with areas, devices or indicators;
 * the others build schedules by day, week, month or picked dates, and each plan combines the two.
 */
import { firstOfMonth, midnight, monday } from './calendar.ts';
import type { Release } from './patrol-plans.ts';
import type { World } from './school.ts';

/*
 * The indicators for risk assessments, and the sample plans. The task "patrol-1-2-1" belongs to plan 1, period 2 and
 * group 1. Most plans began one period ago, so that their first tasks are finished.
 */

const POINTS: Record<string, string[]> = {
  组织管理: ['安全责任制', '安全管理制度', '领导值班', '应急预案', '安全例会', '安全经费'],
  校门安全: ['门卫值守', '来访登记', '车辆进出', '上放学护导', '防冲撞设施', '安保器械'],
  消防安全: ['消防通道', '消防器材', '消防控制室', '用电管理', '应急照明', '消防演练'],
  食品安全: ['食材采购', '食品留样', '餐具消毒', '从业人员健康', '后厨卫生', '饮用水'],
  校舍设施: ['教室门窗', '楼梯护栏', '外墙屋面', '体育器材', '围墙围栏', '电梯设备'],
  实验室安全: ['危险化学品', '实验操作', '通风设施', '废液处理', '防护用品', '急救设施'],
  交通安全: ['校车管理', '接送秩序', '校内道路', '停车管理', '门前标线', '交通教育'],
  卫生防疫: ['晨午检', '因病缺勤追踪', '环境消杀', '医务室药品', '疫苗查验', '传染病报告'],
  心理与欺凌防治: ['心理辅导', '重点学生关爱', '欺凌排查', '家校沟通', '求助渠道', '隐蔽角落巡视'],
  活动安全: ['大型活动审批', '校外实践', '体育课', '课间活动', '防溺水教育', '集会疏散'],
};
/**
 * The scores add up to 20 for each indicator, so a group of six indicators has 120 points and all
 * 60 have 1200.
 */
const ITEMS: [name: string, accident: string, level: string, measure: string, score: number][] = [
  ['有制度，责任落实到人', '无人负责，隐患长期存在', '一般风险', '明确责任人并上墙公示', 5],
  ['按规定检查，记录完整', '问题发现不及时', '一般风险', '补齐记录，每周抽查', 5],
  ['设施完好，标识清楚', '设施失效造成人员受伤', '较大风险', '立即维修或更换，修好前停用', 4],
  ['人员受过培训，熟悉流程', '处置不当使事态扩大', '较大风险', '组织培训并现场考核', 3],
  ['发现的问题已按期整改', '同类事故再次发生', '重大风险', '挂牌督办，整改后复查', 3],
];

/** 60 indicators in 10 groups. Each indicator has 5 items. */
export const INDICATORS = Object.entries(POINTS).map(([label, names], index) => ({
  id: `point-${index + 1}`,
  label,
  children: names.map((name, place) => {
    // Ids come from positions: "point-3-1" is 消防通道, and its first item is "point-3-1-item-1".
    // Inserting or moving a name in `POINTS` therefore changes the ids after it.
    const id = `point-${index + 1}-${place + 1}`;
    const items = ITEMS.map(([item, accident, level, measure, score], number) => ({
      id: `${id}-item-${number + 1}`,
      name: `${name}：${item}`,
      accident,
      level,
      measure,
      score,
      point: '',
      description: '',
      images: '',
      audio: '',
      audioLength: '',
      areaId: '',
    }));
    return { id, label: name, items };
  }),
}));

interface SamplePlan extends Release {
  /** The member who released the plan. */
  by: string;
  /** The indexes of past tasks that nobody has finished. */
  missed?: number[];
  /** The index of a past task that was disabled. */
  disabled?: number;
}

export function samplePlans(world: World): SamplePlan[] {
  const today = midnight(Date.now());
  // `from` counts from today: `days(-1, 2)` gives yesterday and today.
  const days = (from: number, count: number) => Array.from({ length: count }, (_, day) => midnight(today, from + day));
  const week = monday(today);
  const months = [-1, 0, 1, 2].map((number) => firstOfMonth(today, number));

  const people = (school: string, keys: string) => keys.split(' ').map((key) => `${school}-${key}`);
  const areasNamed = (school: string, names: string) =>
    names.split(' ').map((name) => {
      // Matches the end of the path by whole segments: the added slashes keep "101教室" from
      // matching a longer name that merely ends the same way. "教学楼/一楼" includes the building to
      // tell floors apart. The first match wins, and a name without a match makes the next line
      // throw.
      const area = world.areas.find(
        ({ domain, fullName }) => domain === school && `/${fullName}`.endsWith(`/${name}`),
      )!;
      return { id: area.id, name: area.name };
    });
  const areaGroup = (keys: string, names: string) => ({
    memberIds: people('primary', keys),
    areas: areasNamed('primary', names),
  });
  /** Returns a group that checks all devices of some kinds, area by area. */
  const deviceGroup = (school: string, keys: string, kinds: RegExp) => {
    const units = world.units.filter(({ domain, device }) => domain === school && kinds.test(device.name));
    // Keeps one entry for each device and area, however many units there are; the number of units
    // goes into `groupName`. Three units of a device in one area give one entry that ends with "(
    // 3 )".
    const entries = new Map(units.map((unit) => [`${unit.deviceId} ${unit.areaId}`, unit]));
    return {
      memberIds: people(school, keys),
      devices: [...entries.values()].map(({ deviceId, areaId, area, device: { name } }) => {
        const count = units.filter((unit) => unit.deviceId === deviceId && unit.areaId === areaId).length;
        return { name, deviceId, groupName: `${area.name}-${name}( ${count} )`, areaName: area.name, areaId };
      }),
    };
  };
  // `points` selects whole groups by label: /消防|食品/ gives two groups with 12 indicators, and /./
  // gives all 60. The pattern must not have the flag `g`, which would make `test` remember its
  // position between labels.
  const riskGroup = (school: string, keys: string, points: RegExp) => ({
    memberIds: people(school, keys),
    securityIds: INDICATORS.filter(({ label }) => points.test(label)).flatMap(({ children }) =>
      children.map(({ id }) => id),
    ),
  });

  const daily = (from: number, count: number) => {
    const dateList = days(from, count);
    return { type: 'DAY' as const, startDate: dateList[0]!, endDate: dateList.at(-1)!, dateList };
  };
  // Runs from last week's Monday to the Sunday 27 days after this week's Monday: 35 days, or five
  // full weeks.
  const weekly = { type: 'WEEK' as const, startDate: midnight(week, -7), endDate: midnight(week, 27) };
  const monthly = { type: 'MONTH' as const, startDate: months[0]!, endDate: months.at(-1)!, dateList: months };
  // Expects the days in ascending order, because the first and last become the limits of the plan.
  // `time` lists them as year/month/day, separated by commas; `getMonth` counts from 0, hence the
  // added 1.
  const special = (...picked: number[]) => {
    const twoDigits = (number: number) => String(number).padStart(2, '0');
    const time = picked
      .map((day) => new Date(day))
      .map((date) => [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('/'))
      .join();
    const span = { type: 'SPECIAL' as const, startDate: picked[0]!, endDate: picked.at(-1)! };
    return { ...span, timeStr: JSON.stringify({ startTime: '08:00', endTime: '17:00', time }) };
  };

  // The last plan covers 119 days, from 120 days ago to the day before yesterday, so it is
  // entirely in the past and its `missed` and `disabled` indexes fall inside it. Index 35 is in
  // both.
  return [
    {
      by: 'primary-dispatcher',
      name: '每日校园巡查',
      patrolType: 'AREA',
      ...daily(-1, 15),
      timeStr: '{"startTime":"07:30","endTime":"16:30"}',
      remark: '上学前看一遍校门，放学后看一遍教室。',
      groups: [
        areaGroup('guard guard2', '南大门 门卫室 田径场 医务室'),
        areaGroup('teacher teacher2', '教学楼/一楼 101教室 102教室 科学实验室'),
      ],
    },
    {
      by: 'primary-dispatcher',
      name: '食堂和配电房每周检查',
      patrolType: 'AREA',
      ...weekly,
      timeStr: '{"startTime":"14:00","endTime":"16:00","weekday":" 周一  周四 ","pushWeek":5}',
      groups: [areaGroup('repairer nurse', '一楼餐厅 后厨 配电房')],
    },
    {
      by: 'primary-principal',
      name: '消防器材月度检查',
      patrolType: 'DEVICE',
      ...monthly,
      timeStr: '{"monthTime":{"time":" 第一周 ","type":"WEEK"}}',
      remark: '看压力、看封条、看有效期。',
      groups: [deviceGroup('primary', 'repairer electrician', /灭火器|消火栓/)],
    },
    {
      by: 'primary-principal',
      name: '开学前安全风险评估',
      patrolType: 'SECURITY',
      ...special(...days(-1, 2)),
      groups: [riskGroup('primary', 'teacher vice', /消防|食品/)],
    },
    {
      by: 'primary-dispatcher',
      name: '安保器械每周清点',
      patrolType: 'DEVICE',
      ...weekly,
      timeStr: '{"weekday":"","pushWeek":5}',
      groups: [deviceGroup('primary', 'guard', /盾牌|报警/)],
    },
    // very large plans
    {
      by: 'middle-dispatcher',
      name: '全校设备设施普查',
      patrolType: 'DEVICE',
      ...monthly,
      timeStr: '{}',
      groups: [deviceGroup('middle', 'supervisor guard', /./)],
    },
    {
      by: 'middle-dispatcher',
      name: '年度安全稳定风险评估',
      patrolType: 'SECURITY',
      ...monthly,
      timeStr: '{}',
      groups: [riskGroup('middle', 'supervisor principal', /./)],
    },
    {
      by: 'primary-dispatcher',
      name: '教学楼每日巡查',
      patrolType: 'AREA',
      ...daily(-120, 119),
      timeStr: '{}',
      groups: [areaGroup('teacher2 teacher3', '教学楼/一楼 教学楼/二楼 教学楼/三楼')],
      missed: [3, 20, 21, 35, 47, 66, 90, 111],
      disabled: 35,
    },
  ];
}

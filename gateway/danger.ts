/*
 * Sets up the danger records on top of the shared workflow and adds routes for the checks of an
 * area and for the counters. The options hold what is special to dangers: how the selected areas
 * are checked and named, and which fields the dispatch, process and accept steps use. The samples
 * are loaded before the comments and the like, which refer to `danger-2`.
 */
import { refuse, type Feature } from './router.ts';
import { DANGERS, sampleRecords } from './sample-records.ts';
import { acceptStep, dispatchStep, handleStep, withAcceptance, workflow } from './workflow.ts';

/** The safety checks in areas, by a pattern for the area's name. */
const CHECKS: [RegExp, string[]][] = [
  [/食堂|后厨|餐厅/, ['燃气安全', '食品留样', '防滑地面']],
  [/教室|图书馆|活动室|午睡室/, ['用电安全', '门窗护栏', '桌椅书柜']],
  [/操场|田径场|篮球场|器材室/, ['体育器材', '场地地面']],
  [/门|配电房/, ['值班值守', '消防设施']],
  [/楼/, ['疏散通道', '消防设施', '楼梯扶手']],
];
/**
 * The first matching pattern wins, so the order of `CHECKS` matters: '食堂大门' gets the checks of a
 * canteen, not those of a gate. A name without a match gets an empty list.
 */
export const checksOf = (area: string) => CHECKS.find(([places]) => places.test(area))?.[1] ?? [];

export const danger: Feature = ({ danger }, world) => {
  const records = workflow(danger, world, {
    ...withAcceptance,
    path: 'danger',
    bundleId: 'danger',
    permissionPrefix: 'danger',
    noun: '隐患',
    exportPath: 'export',
    ownFields: ({ areaIds = [] }, domain) => {
      // if a building and its rooms are selected, the report shows only the name of the building
      const areas = (areaIds as string[])
        .flatMap((id) => world.area(id) ?? [])
        .filter((area) => area.domain === domain && !areaIds.includes(area.parentId));
      if (!areas[0]) throw refuse(400, '请选择所在区域');
      // `areaIds` keeps the selection as it was sent, while `areaId` and the name use only the
      // areas left by the filter. Unknown areas and those of other schools are dropped there
      // without an error, unless nothing remains.
      return { areaIds, areaId: areas[0].id, area: { name: areas.map(({ name }) => name).join('、') } };
    },
    alwaysSent: ['level', 'type', 'assistors', 'dispatchTime', 'processTime', 'acceptanceTime'],
    steps: {
      dispatch: dispatchStep('level', 'type', 'assistors', 'processRequirement', 'dispatchTime'),
      process: handleStep('processResources', 'processTime'),
      accept: acceptStep('verifyState', 'PASSED', 'UNPASSED', 'suggestion', 'acceptanceTime'),
    },
  });

  sampleRecords(world, records, 'danger', DANGERS);
  const member = (key: string) => world.member(`primary-${key}`)!;
  const question = records.comment(
    { recordId: 'danger-2', comment: '已经贴了提示，请搬柜子的老师今天下班前处理' },
    member('guard'),
  );
  records.comment({ recordId: 'danger-2', replyTo: question, comment: '收到，放学后就搬' }, member('teacher'));
  records.like('danger-2', member('principal'));

  danger.post('/v1/area/:id/categories', ({ params }) => {
    const checks = checksOf(world.area(params.id)?.name ?? '');
    return checks.map((check, index) => ({ id: `${params.id}-check-${index + 1}`, category: { name: check } }));
  });

  // the counters on the home page of a school
  danger.post('/danger-app/v1/danger/record/getTodoNums', ({ school }) =>
    Object.fromEntries(Object.entries(records.counts(school.id)).map(([state, count]) => [state.toLowerCase(), count])),
  );
};

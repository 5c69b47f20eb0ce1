/*
 * Configures the shared workflow for disputes and fills it with sample records. Submitted ids are
 * resolved to an area, a type and a relation when a dispute is created. Dispatching then leads to
 * ASSIGNED, and processing leads to COMPLETED, PROCESSING or back to CREATED. As CREATED is the
 * state that dispatching starts from, a returned dispute can be dispatched again.
 */
import { refuse, type Feature } from './router.ts';
import { DISPUTES, sampleRecords } from './sample-records.ts';
import { nextStateBy, handleStep, workflow } from './workflow.ts';

/**
 * Ids follow the position in the list, so 肢体冲突 is "type-2". Inserting or reordering names changes
 * what stored ids refer to.
 */
const withIds = (path: string, names: string[]) => names.map((name, index) => ({ id: `${path}-${index + 1}`, name }));
const TYPES = withIds('type', ['言语冲突', '肢体冲突', '财物纠纷', '伤害赔偿', '收费争议', '管理争议', '其他纠纷']);
const RELATIONS = withIds('relation', [
  ...['学生之间', '师生之间', '家长之间', '家长与教师', '家长与学校', '教职工之间'],
  '学校与居民',
]);

/** Conflicts between people at a school. There is no step "accept", because handlers complete disputes themselves. */
export const dispute: Feature = ({ dispute }, world) => {
  dispute.post('/v1/dispute/type/all', () => TYPES);
  dispute.post('/v1/dispute/relation/all', () => RELATIONS);

  const records = workflow(dispute, world, {
    path: 'dispute',
    bundleId: 'dispute',
    permissionPrefix: 'dispute',
    noun: '纠纷',
    exportPath: 'export',
    persons: { handler: 'handlers', assistor: 'assistors', police: 'polices' },
    ownSearchPath: 'search/mine',
    historyPath: 'history/readEx/:id',
    commentLikesPath: 'dispute/comment/like',
    // Chooses the fields of a history entry by the state that the step led to, since a record also
    // carries values from other steps.
    toHistoryEntry: ({ createTime, updateBy, state, processState, ...after }) => {
      const step = { createTime, createBy: updateBy, recordState: state };
      const { handlers: handlerInfos, assistors, plan, defuseSuggest, solveEndTime } = after;
      if (state === 'ASSIGNED') {
        return { ...step, handlerInfos, assistors, plan, description: defuseSuggest, solveEndTime };
      }
      // A cancelled dispute may still carry a `processState`, so the state is tested too and the
      // entry shows no processing details.
      if (!processState || state === 'CANCELED') return step;
      return { ...step, processState, description: after.processDescription, images: after.processImages };
    },
    ownFields: ({ areaIds = [], typeId, relationId }, domain) => {
      // Only the first of the submitted areas is used.
      const area = world.area(areaIds[0]);
      const type = TYPES.find(({ id }) => id === typeId);
      const relation = RELATIONS.find(({ id }) => id === relationId);
      // The area must belong to the given school. An unknown area has no domain and is refused by
      // the same test.
      if (area?.domain !== domain) throw refuse(400, '请选择所在区域');
      if (!type || !relation) throw refuse(400, '请选择纠纷类型和纠纷关系');
      return { areaId: area.id, area: { id: area.id, name: area.name }, type, relation, readState: false };
    },
    alwaysSent: ['plan', 'defuseSuggest', 'assistor', 'police'],
    steps: {
      dispatch: {
        from: ['CREATED'],
        fields: ['handler', 'assistor', 'police', 'plan', 'defuseSuggest', 'solveEndTime'],
        time: 'dispatchTime',
        // Dispatching needs a handler, a suggestion and an end time together. The assistor, the
        // police and the plan are optional, so they do not affect the next state.
        to: ({ handler, defuseSuggest, solveEndTime }) =>
          handler && defuseSuggest && solveEndTime ? 'ASSIGNED' : undefined,
      },
      process: {
        ...handleStep('processImages'),
        time: 'processTime',
        to: nextStateBy('processState', { PROCESSED: 'COMPLETED', PROCESSING: 'PROCESSING', RETURN: 'CREATED' }),
      },
    },
  });

  sampleRecords(world, records, 'dispute', DISPUTES, {
    handler: 'police',
    // Splits a sample's text at the slash and looks up both names: "肢体冲突/学生之间" gives "type-2" and
    // "relation-1". A name that is not in its list gives an undefined id, so sample texts must
    // match the lists exactly.
    extraFields: (about) => {
      const [type, relation] = about.split('/');
      const idOf = (list: typeof TYPES, wanted = '') => list.find(({ name }) => name === wanted)?.id;
      return { typeId: idOf(TYPES, type), relationId: idOf(RELATIONS, relation) };
    },
  });
  // a sample dispute counts as read if somebody other than the reporter took the last step
  for (const report of records.reports()) report.readState = report.updateBy !== report.createBy;
};

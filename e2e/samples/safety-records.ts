const pages = ['WorkingMeeting', 'WorkingRecord', 'TraningRecord', 'DrillRecord'];
/** A returned record, with pictures and a document. */
const returned = { id: 1 };

export const safetyRecords: Record<string, object> = {
  SafetyTopicSelectPage: { area: [{ id: '8', name: '疫情防控' }] },
  ...Object.fromEntries(
    pages.flatMap((page) => [
      [`${page}DetailPage`, returned],
      [`${page}EditPage`, returned],
    ]),
  ),
};

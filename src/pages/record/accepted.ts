import type { RecordKind, RecordList, Tab } from './record-kind';

const WAITING: readonly Tab[] = [
  { label: '待分派', states: ['CREATED'] },
  { label: '待处理', states: ['PROCESSING', 'ASSIGNED'], mine: { name: 'handler', op: '*' } },
  { label: '待验收', states: ['RESOLVED'], mine: { name: 'acceptor', op: '*' } },
];
const TABS: readonly Tab[] = [
  { label: '全部', states: [] },
  ...WAITING,
  { label: '已完成', states: ['COMPLETED'] },
  { label: '已撤销', states: ['CANCELED'], mine: { name: 'createBy', op: '=' } },
];

/** The common properties of the kinds with an acceptance stage. */
export const ACCEPTED = {
  history: '/:id/history',
  commentLikes: '/v1/comment/like',
  todo: WAITING,
} satisfies Partial<RecordKind>;

/** Returns the lists of a kind with an acceptance stage, with these labels. */
export const listsOf = (mine: string, school: string): readonly [RecordList, RecordList] => [
  { label: mine, mine: true, path: '/searchAboutMe', tabs: TABS },
  { label: school, mine: false, path: '/search', tabs: TABS },
];

import type { RecordKind, RecordScope, Tab } from './record-kind';

const TODO_TABS: readonly Tab[] = [
  { label: '待分派', states: ['CREATED'] },
  { label: '待处理', states: ['PROCESSING', 'ASSIGNED'], ownFilter: { name: 'handler', op: '*' } },
  { label: '待验收', states: ['RESOLVED'], ownFilter: { name: 'acceptor', op: '*' } },
];
const TABS: readonly Tab[] = [
  { label: '全部', states: [] },
  ...TODO_TABS,
  { label: '已完成', states: ['COMPLETED'] },
  { label: '已撤销', states: ['CANCELED'], ownFilter: { name: 'createBy', op: '=' } },
];

/** What dangers and repairs have in common. */
export const WITH_ACCEPTANCE = {
  historyPath: '/:id/history',
  commentLikesPath: '/v1/comment/like',
  todoTabs: TODO_TABS,
} satisfies Partial<RecordKind>;

export const scopesOf = (mineLabel: string, schoolLabel: string): readonly [RecordScope, RecordScope] => [
  { label: mineLabel, mine: true, path: '/searchAboutMe', tabs: TABS },
  { label: schoolLabel, mine: false, path: '/search', tabs: TABS },
];

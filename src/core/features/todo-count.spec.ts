import { TestBed } from '@angular/core/testing';
import { BADGE } from '../device/badge';
import { ProfileService, type Relation } from '../profile.service';
import { ApiService, type Reply } from '../requests/api.service';
import { TodoCount } from './todo-count';

const relation = (domain: string) => ({ id: domain, domain }) as Relation;
const ok = (data: unknown): Reply<unknown> => ({ ok: true, data });
const failure = (refused: boolean): Reply<unknown> => ({ ok: false, refused, status: 0, message: '不行' });
/**
 * 'childAtt' adds nothing to the expected totals: with 2 for each of the other two apps, the total
 * is 4.
 */
const apps = ok([{ bundleId: 'danger' }, { bundleId: 'equipment' }, { bundleId: 'childAtt' }]);

/** Creates a `TodoCount` that gets these replies: the list of apps, and the count of each app. */
function setUp(answers: { apps?: unknown; danger?: unknown; equipment?: unknown }) {
  const api = {
    actingAs: () => api,
    platform: async () => answers.apps ?? apps,
    module: async (service: string) => (service === 'danger_url' ? answers.danger : answers.equipment),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: api },
      { provide: BADGE, useValue: async () => ({ set: async () => undefined }) },
    ],
  });
  const profile = TestBed.inject(ProfileService);
  profile.setCurrentRet(relation('primary'));
  return { todo: TestBed.inject(TodoCount), profile };
}

// Some services send numbers as texts.
const two = ok({ totalNum: 2 });
const three = ok({ totalNum: '3' });
const refused = failure(true);
const lost = failure(false);

// A total of 5 is the kept 2 plus a new 3, and 4 means that both old numbers stayed. One refusal
// isn't a failure, but a refusal by every counted app is.
test.each([
  ['a refused count', { danger: refused, equipment: three }, 5, false],
  ['a lost count', { danger: lost, equipment: three }, 5, true],
  ['a malformed count', { danger: ok('x'), equipment: three }, 5, true],
  ['a refusal of every count', { danger: refused, equipment: refused }, 4, true],
  ['a malformed list of apps', { apps: ok({}) }, 4, true],
])('after %s, the previous number stays until the next count', async (_, answers, total, failed) => {
  const replies: Parameters<typeof setUp>[0] = { danger: two, equipment: two };
  const { todo } = setUp(replies);
  await todo.loadNotification();
  Object.assign(replies, answers);
  await todo.loadNotification();
  expect([todo.total(), todo.failed(), todo.loading()]).toEqual([total, failed, false]);
  Object.assign(replies, { apps, danger: three, equipment: three });
  // Naming one app is enough: after a failure everything is counted again, and in the first row
  // 'equipment' already has its 3.
  await todo.loadNotification('danger');
  expect([todo.total(), todo.failed()]).toEqual([6, false]);
});

test('selecting another school starts a new count without waiting for the running one', async () => {
  // This promise never settles, so the first count can't finish.
  const replies: Parameters<typeof setUp>[0] = { danger: new Promise(() => undefined), equipment: two };
  const { todo, profile } = setUp(replies);
  void todo.loadNotification();
  // Lets the first count reach the hanging request before the reply is replaced.
  await new Promise((waiting) => setTimeout(waiting));
  replies.danger = three;
  profile.setCurrentRet(relation('middle'));
  // The new relation has no counts yet, so 'equipment' is counted too: 3 + 2 = 5.
  await todo.loadNotification('danger');
  expect([todo.total(), todo.failed(), todo.loading()]).toEqual([5, false, false]);
});

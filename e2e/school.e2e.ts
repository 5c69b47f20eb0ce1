/*
 * Tests how a user finds, follows and switches schools, arranges favourite apps and binds members.
 * The tests drive the app through `phone` and check both the pages and the requests that the app
 * sent. `answerNext` sets the reply to the next request for a path, so it must come before the
 * step that sends this request.
 */
import { expect, test, type Phone } from './app.ts';
import { RELATIONS } from './submissions/relations.ts';
import { SIGNED_ELSEWHERE, signOut } from './steps.ts';

const SEARCH = '/v1/relation/findSchool/station';
const TREE = '/v1/application/getRoleAppTree/primary-principal-relation';

/**
 * Needs a page in front that shows 切换学校, as after a sign-in or a restart. It returns only when the
 * list of schools is open.
 */
async function openSearch(phone: Phone): Promise<void> {
  await phone.tap('切换学校');
  await expect(phone.page.getByText('选择学校')).toBeVisible();
}

test('a station user’s filter for schools is kept until the sign-out', async ({ phone }) => {
  const { page } = phone;
  // Matches the whole name, because "小学" is also a part of school names.
  const pick = async (...names: string[]) => {
    // The taps run one after another, because a later name can be in a panel that an earlier tap
    // opens.
    for (const name of names) await phone.tap(new RegExp(`^${name}$`));
  };
  // The newest search comes last in the list. Before the first search the result is undefined.
  const lastSearch = async () => (await phone.requests(SEARCH)).at(-1)?.body;

  // The list of schools must wait for this late reply, which tells the app that the user is a station user.
  await phone.answerNext({ path: '/v1/domainUser/identity', body: { status: 0, data: 'Station' }, delay: 1000 });
  await phone.signIn('police');
  await openSearch(phone);
  // Waits for a loaded row, because the next check reads the last search only once.
  await expect(phone.front.locator('app-school-row').first().getByRole('button', { pressed: true })).toHaveCount(2);
  expect(await lastSearch()).toMatchObject({ locations: [], natureOfRunning: '', stages: [] });

  // The button of the area filter shows the name of the user's only city.
  await pick('云溪市', '临江区', '古渡镇', '柳桥街道', '完成');
  await pick('办学性质', '公办', '教育阶段', '初中', '小学', '完成');
  await expect(phone.front.locator('app-school-row')).toHaveCount(4);
  await expect(phone.front.getByText('4/4')).toBeVisible();
  // Builds a street's full path, for example '云江省,云溪市,临江区,古渡镇'.
  const street = (name: string) => `云江省,云溪市,临江区,${name}`;
  const narrowed = {
    // The streets are in the order of the filter panel, not of the taps.
    locations: [street('柳桥街道'), street('古渡镇')],
    natureOfRunning: 'PUB',
    stages: ['3', '2'],
  };
  expect(await lastSearch()).toMatchObject(narrowed);

  // The filter is kept after a restart and after unconfirmed changes in its panels.
  await phone.start();
  await openSearch(phone);
  // Both filter buttons have the same label once several values are chosen, so the steps below
  // tell them apart by position: the area is first, the nature and stage last.
  await expect(page.getByRole('button', { name: '多选' })).toHaveCount(2);
  await page.getByRole('button', { name: '多选' }).first().tap();
  await phone.tap('完成');
  await page.getByRole('button', { name: '多选' }).last().tap();
  // The panel is left with 关闭, so 高中 must not be added to the search.
  await pick('高中', '关闭');
  expect(await lastSearch()).toMatchObject(narrowed);

  // Selecting the district again includes all its streets.
  await page.getByRole('button', { name: '多选' }).first().tap();
  await pick('临江区', '完成');
  // One path for the district replaces the two streets. `toMatchObject` compares arrays by length
  // too, so a leftover street would fail here.
  await expect.poll(lastSearch).toMatchObject({ ...narrowed, locations: ['云江省,云溪市,临江区'] });
  await signOut(phone);
  // The same user signs in again, so the empty filter below comes from the sign-out and not from a
  // change of user.
  await phone.signIn('police');
  await openSearch(phone);
  // Until the new search is sent, the last one is still that from before the sign-out, so this has
  // to be polled.
  await expect.poll(lastSearch).toMatchObject({ locations: [], natureOfRunning: '', stages: [] });
});

test('a station user follows schools and switches to one of them', async ({ phone }) => {
  const { page } = phone;
  // Two pages list the same schools. A tap must not reach the page that is being closed.
  const inPage = (name: string, school: string) =>
    page.locator(`app-school-${name}-list-page app-school-row`).filter({ hasText: school }).getByRole('button');
  await phone.signIn('police');
  await openSearch(phone);
  await phone.front.getByRole('searchbox').fill('古渡');
  await phone.front.getByRole('searchbox').press('Enter');
  await expect(phone.front.locator('app-school-row')).toHaveText(['古渡小学', '古渡镇中学']);

  // The last button of a row follows the school, and the first one selects it.
  const star = inPage('select', '古渡镇中学').last();
  // Whether the request is dropped or refused, the star must stay unpressed and the toast must
  // tell the reason.
  for (const [failure, message] of [
    [{ drop: true }, '操作失败，请重试'],
    [{ body: { status: 1004 } }, SIGNED_ELSEWHERE],
  ] as const) {
    await phone.answerNext({ path: '/v1/user/attentionSchool/attention/school-7', ...failure });
    await star.tap();
    await phone.expectToast(message);
    await expect(star).toHaveAttribute('aria-pressed', 'false');
    await expect(page.getByRole('status')).toBeHidden();
  }
  await star.tap();
  await phone.expectToast('添加关注成功');
  // The label counts the star just set. Removing a school in the next page brings it from 3 to 2.
  await phone.tap('特别关注 3所');
  await inPage('follow', '望江中心小学').last().tap();
  await phone.answer('确定');
  await expect(inPage('follow', '望江中心小学')).toHaveCount(0);
  await phone.device('back');
  await phone.tap('特别关注 2所');
  await inPage('follow', '古渡镇中学').first().tap();

  // The user can scan the school's codes without a relation to the school.
  await expect(page.getByRole('heading', { name: '古渡镇中学' })).toBeVisible();
  await phone.scan('quillon:area:school-7-area-3');
  await phone.expectPage('DangerReportPage', { area: { id: 'school-7-area-3' } });
  await phone.open('AreaSelectPage');
  // The '&' ends the id, so a longer one such as 'school-70' would not match.
  await expect.poll(async () => (await phone.requests('/v1/area/tree')).at(-1)?.url).toContain('domain=school-7&');
});

test('favourite apps can be edited only after the apps have loaded, and keep their order', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('principal');
  // Prepared after the sign-in, so that the request of `AppsAllPage` gets the error.
  await phone.answerNext({ path: TREE, status: 500 });
  await phone.open('AppsAllPage');
  await expect(page.getByRole('button', { name: '重新加载' })).toBeVisible();
  await expect(page.getByRole('button', { name: '编辑' })).toBeHidden();
  await phone.tap('重新加载');
  await phone.tap('编辑');
  // The same app can have a button in more than one grid. The favourites are in the first grid, so
  // the last button is the one to add it with.
  for (const name of ['隐患排查', '设备报修', '安全巡查']) await page.getByRole('button', { name }).last().tap();

  const own = page.locator('app-app-grid').first();
  // Both places are measured before the drag, which moves the buttons.
  const [from, to] = await Promise.all([0, 2].map((index) => own.getByRole('button').nth(index).boundingBox()));
  await page.mouse.move(from!.x + 40, from!.y + 40);
  await page.mouse.down();
  // The move is split into 8 steps, so the app gets a series of pointer moves instead of one jump.
  await page.mouse.move(to!.x + 40, to!.y + 40, { steps: 8 });
  await page.mouse.up();
  // The first app goes to the third place, and the other two move up by one.
  await expect(own.getByRole('button')).toHaveText(['设备报修', '安全巡查', '隐患排查']);
  await phone.tap('完成');

  await phone.device('back');
  await phone.open('AppsAllPage');
  await phone.tap('编辑');
  // `own` is looked up again at each use, so it finds the grid of the reopened page, which shows
  // that the order was saved.
  await expect(own.getByRole('button')).toHaveText(['设备报修', '安全巡查', '隐患排查']);
});

test('the user can bind a member to the account by scanning a code', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('parent');
  await phone.open('HomePage');
  await phone.scan('quillon:bind:primary-class-1-pupil-3');
  await expect(page.getByText('临江区实验小学·学生')).toBeVisible();
  await expect(page.getByText('一年级1班')).toBeVisible();
  await phone.tap('添加绑定');
  await phone.expectToast('绑定成功');
  await phone.expectPage('HomePage', {});
  await phone.open('AccountSchoolPage');
  await expect(phone.front.locator('app-named')).toHaveCount(3);
});

test('if binding a member gets no reply, the user can switch schools after a restart', async ({ phone }) => {
  const { begin, send, path } = RELATIONS['a member is bound to the account']!;
  await phone.signIn('teacher');
  await begin(phone);
  // Both failures are prepared before `send`: the binding gets no reply, and the next search for
  // the user's relations fails too.
  await phone.answerNext({ path, lose: true });
  await phone.answerNext({ path: '/v1/relation/find', drop: true });
  await send(phone);
  await phone.expectToast('网络连接失败，请重试');
  await phone.start();
  await expect(phone.front.getByRole('button', { name: '切换学校' })).toBeVisible();
});

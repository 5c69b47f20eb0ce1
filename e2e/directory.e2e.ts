/*
 * Walks through the address book, the directory of people and the school's own page as users with
 * different roles, and compares what the screen shows with the requests and phone links that
 * result. The `phone` fixture carries the session: a test signs in, opens a page and then acts on
 * `front`. A reply set with `answerNext` has to be in place before the step that triggers its
 * request, and link interception has to start before the tap that makes a call. Names, counts and
 * numbers in the assertions come from the gateway's sample data, so a change there breaks them.
 */
import { expect, test } from './app.ts';

test('police officers and other contacts of the selected school can be called', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('supervisor');
  const calls = await phone.interceptLinks();
  await phone.tab('校警联动');
  await phone.tap('13800000007');
  await phone.answer('立即呼叫', '138-0000-0007');
  // The question shows the number with dashes, but the link must carry bare digits: 138-0000-0007
  // becomes tel:13800000007. Polling is needed because the link may open slightly after the
  // answer.
  await expect.poll(calls).toEqual(['tel:13800000007']);
  // This officer has only a mobile number.
  await expect(front.locator('article', { hasText: '白雪梅' }).getByRole('button')).toHaveText('13700000203');

  // The app's tab for this page bears the same label, so the locator is limited to the header.
  await front.locator('header').getByRole('tab', { name: '校警联动' }).tap();
  // Tapping the name of a group folds it, which hides its members.
  await front.getByText('临江区实验小学安全工作小组').tap();
  await expect(front.getByRole('button', { name: '赵铁山' })).toBeHidden();
  await front.getByRole('tab', { name: '公安' }).tap();
  await expect(front.getByText('临江区教育局安全科')).toBeHidden();
  await phone.tap('白雪梅');
  await phone.device('back');
  await expect(page.getByRole('alertdialog')).toBeHidden();

  // The contacts of the previous school are hidden while those of the selected school load.
  await phone.tab('待办');
  await phone.tap('切换学校');
  await phone.tap('云溪市第三中学');
  await expect(page.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
  // Without a body, this merely delays the usual reply. One second leaves time to see the loading
  // text before the new school's contacts arrive.
  await phone.answerNext({ path: '/v1/app/addressbook/campusPoliceLinkage', delay: 1000 });
  await phone.tab('校警联动');
  await expect(front.getByText('加载中...')).toBeVisible();
  await front.getByRole('tab', { name: '教育' }).tap();
  await expect(front.getByText('云溪市第三中学安全工作小组')).toBeVisible();
});

test('the directory shows kinds of people that the user may see, and disables only empty ones', async ({ phone }) => {
  const { front } = phone;
  // The later `nth(1)` and `nth(2)` are the parents and the staff, so they depend on the order
  // checked below.
  const rows = front.getByRole('button').filter({ hasText: '信息' });
  await phone.signIn('dispatcher');
  // A lost count and a count of zero must look different. The parents' row has no number but keeps
  // 查询 and can be opened, while the staff row shows 0人, loses 查询 and is disabled.
  await phone.answerNext({ path: '/v1/app/school/getPatriarchList', drop: true });
  await phone.answerNext({ path: '/v1/app/school/getStaffList', body: { code: 200, result: { rows: [], total: 0 } } });
  await phone.open('SchoolPersonPage');
  await expect(rows).toHaveText([
    /^学生信息\s*当前在录学生人数60人\s*查询$/,
    /^家长信息\s*当前在录家长人数\s*查询$/,
    /^教职工信息\s*当前在录教职工人数0人$/,
    /^校内暂住人员信息\s*当前校内暂住5人\s*查询$/,
    /^校园社团信息\s*当前社团数量4个\s*查询$/,
  ]);
  await phone.expectToast('网络连接失败，请重试');
  await expect(rows.nth(2)).toBeDisabled();
  // The dropped reply affected one request, so the list behind this row loads normally.
  await rows.nth(1).tap();
  await expect(front.locator('app-entry-row').first()).toContainText('电话：139');
  await phone.expectPage('ParentSearchSpecifiedPage', {});
});

test('a search among 2,000 students ignores unfinished pinyin', async ({ phone }) => {
  const { front, page } = phone;
  const LIST = '/v1/app/school/getStudentList';
  // The recorded URLs are relative, and `URL` needs some base to parse them; its value doesn't
  // matter. A request without `name` yields null, one with an empty name yields ''.
  const searchedNames = async () =>
    (await phone.requests(LIST)).map(({ url }) => new URL(url, 'http://x').searchParams.get('name'));
  await phone.signIn('supervisor');
  await phone.tap('切换学校');
  await phone.tap('云溪市第三中学');
  await phone.open('SchoolPersonPage');
  await front.getByText('当前在录学生人数2016人').tap();
  await front.getByPlaceholder('请输入学生姓名').tap();
  // `fill` can't leave text unfinished, so the browser's debugging protocol plays the input
  // method: `imeSetComposition` shows "shen" as pending, then `insertText` replaces it with the
  // finished 沈.
  const keyboard = await page.context().newCDPSession(page);
  await keyboard.send('Input.imeSetComposition', { text: 'shen', selectionStart: 4, selectionEnd: 4 });
  await keyboard.send('Input.insertText', { text: '沈' });
  await expect(front.locator('app-entry-row').first()).toContainText('沈');
  await keyboard.send('Input.insertText', { text: '逸豪' });
  await expect(front.locator('app-entry-row').first()).toContainText('沈逸豪');
  expect((await searchedNames()).filter(Boolean)).not.toContain('shen');
  // A set ignores how often and in which order the names were requested, since counts and further
  // pages of a list may repeat them.
  expect(new Set(await searchedNames())).toEqual(new Set([null, '', '沈', '沈逸豪']));
  await front.locator('app-entry-row').first().tap();
  await expect(front.getByText('学生个人资料')).toBeVisible();
  // Four asterisks and the last two characters, such as ****1X; the final character of an ID
  // number can be X.
  await expect(front.getByText(/^\*{4}\d[\dX]$/)).toBeVisible();
  await expect(front.locator('.row', { hasText: '入学年月' })).toContainText('年09月');
  await phone.device('back');
  await front.getByPlaceholder('请输入学生姓名').fill('无此人');
  await expect(front.getByText('未找到 无此人 的相关信息')).toBeVisible();
});

test('the directory shows children, club members and criminal records, and masks ID numbers', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  const calls = await phone.interceptLinks();
  await phone.open('ParentSearchPage');
  await front.getByPlaceholder('请输入家长姓名').fill('方静怡');
  // Losing the first reply brings up the button 重新加载; the second request is answered normally.
  await phone.answerNext({ path: '/v1/app/school/getStudentByPatriarch', drop: true });
  await phone.tap('方静怡');
  await phone.tap('重新加载');
  await expect(front.locator('h3')).toHaveText(['孩子1', '孩子2']);
  await expect(front.locator('.row', { hasText: '顾俊杰' }).getByLabel('男', { exact: true })).toBeVisible();
  await expect(front.getByText('三年级1班')).toBeVisible();
  await phone.tap('联系电话');
  await phone.answer('确定', '确认拨打电话');
  await expect.poll(calls).toEqual(['tel:13800000010']);

  await phone.open('LeagueSearchPage');
  await phone.tap('书画社');
  // Exact matching counts just the labels of the ten members, one of staff and nine students, and
  // not longer texts that contain these words.
  await expect(front.getByText('教职工', { exact: true })).toHaveCount(1);
  await expect(front.getByText('学生', { exact: true })).toHaveCount(9);

  await phone.open('StayedSearchPage');
  await expect(front.getByText('有犯罪前科', { exact: true })).toHaveCSS('color', 'rgb(196, 38, 29)');

  await phone.open('StaffDetailPage', { id: 'primary-teacher-record' });
  // Three digits, twelve asterisks and three final characters add up to the 18 of a full ID
  // number.
  await expect(front.getByText(/^\d{3}\*{12}\d\d[\dX]$/)).toBeVisible();
});

test('a list that the user may not read shows a message and isn’t requested', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.open('SchoolPersonPage');
  await expect(phone.front.getByRole('button').filter({ hasText: '信息' })).toHaveCount(2);
  await phone.open('ParentSearchPage');
  await expect(phone.front.getByText('您无权限查看')).toBeVisible();
  // Checked after the message is visible, when the page has already decided not to load the list.
  expect(await phone.requests('/v1/app/school/getPatriarchList')).toEqual([]);
});

test('the page of the school shows its facts and the person in charge of the boarders', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('SchoolInformationPage');
  // Label and value are adjacent in a row, so their texts join: 在校生人数 and 60人 match as one string.
  for (const fact of ['学校全称临江区实验小学', '办学性质公办', '在校生人数60人', '住校管理负责人周明远'])
    await expect(front.locator('app-facts .row', { hasText: fact })).toBeVisible();
  // Folding this group must leave the facts of the other groups in view.
  await front.getByText('基础信息').tap();
  await expect(front.getByText('学校全称')).toBeHidden();
  await expect(front.getByText('在校生人数')).toBeVisible();
});

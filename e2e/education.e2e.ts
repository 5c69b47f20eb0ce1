/*
 * Checks the library of safety articles and the weekly lessons: filtering, reading, playing,
 * downloading, and what happens without rights or after a refusal. Filters are verified through
 * the query of the latest library request, so those checks poll until the tap has led to a new
 * one. Media are checked on the player element itself, not by the labels of its buttons. The tests
 * also rely on the back key leaving one layer at a time, from an open panel or detail page to the
 * list and then to the tabs.
 */
import { expect, test, type Phone } from './app.ts';

/**
 * `paused` turns false as soon as playback is requested, even if nothing has loaded. A position
 * above zero proves that it really runs.
 */
const isPlaying = (phone: Phone, player: 'audio' | 'video') =>
  phone.front.locator(player).evaluate((one: HTMLMediaElement) => !one.paused && one.currentTime > 0);

test('a teacher finds an article by its stage and topic, reads it and downloads its file', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('teacher');
  const opened = await phone.interceptLinks();
  await phone.openApp('安全教育库', '警务与宣教');
  await expect(front.getByText('5/29')).toBeVisible();

  const library = '/v1/app/legalsecurity/resourceeducationlibrary/appPage';
  // Returns the four filters of the latest request in a fixed order. Null means that the parameter
  // was absent, as in the first request; an empty string means that it was sent without a value.
  const lastFilter = async () => {
    const query = await phone.lastQuery(library);
    return ['educationCategory', 'parentId', 'knowledgePointsCategory', 'title'].map((name) => query.get(name));
  };
  expect(await lastFilter()).toEqual([null, null, null, null]);
  await phone.tap('教育阶段');
  // The second button "全部" selects all stages of the second group.
  await front.getByRole('button', { name: '全部', exact: true }).nth(1).tap();
  await expect(front.getByRole('button', { name: '小学' })).toBeVisible();
  // Choosing the whole group sends 20 as both the category and the parent. Choosing 高年级 afterwards
  // sends 23 and clears the parent.
  await expect.poll(lastFilter).toEqual(['20', '20', '', '']);
  await phone.tap('小学');
  await phone.tap('高年级');
  await phone.tap('知识分类');
  await front.getByRole('searchbox').fill('逃生');
  // Anchored because the library also has an entry called 消防安全儿歌. No Enter was pressed after
  // typing, yet the request must carry the typed text together with the topic.
  await phone.tap(/^消防安全$/);
  await expect.poll(lastFilter).toEqual(['23', '', '1', '逃生']);
  await expect(front.getByText('1/1')).toBeVisible();

  await phone.tap('校园火灾逃生');
  await expect(front.getByRole('cell', { name: '厕所、走廊' })).toBeVisible();
  await expect(front.getByText('发布人：临江区消防救援大队')).toBeVisible();
  await expect(front.getByAltText('教学楼一层疏散路线图')).toBeVisible();
  await front.getByRole('link', { name: '消防科普网' }).tap();
  await expect.poll(opened).toEqual(['https://www.example.com/119']);
  await phone.tap('家庭逃生路线图模板.pdf');
  await phone.answer('确定');
  await phone.expectToast('下载成功，可在我的下载中查看');
});

test('topics with the same name stay separate, and the back key first closes their panel', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('teacher');
  // The two topics differ in their ids alone, so selection and filtering must go by id, not by
  // name.
  const result = [7, 8].map((id) => ({ id, name: '其他' }));
  await phone.answerNext({ path: '/v1/app/legalsecurity/resourcecategory/findAll', body: { code: 200, result } });
  await phone.open('LegalEducationListPage');
  const second = front.getByRole('button', { name: '其他' }).nth(1);
  await phone.tap('知识分类');
  await expect(second).toBeVisible();
  await phone.device('back');
  await expect(second).toBeHidden();
  await phone.tap('知识分类');
  await second.tap();
  const requests = () => phone.requests('/v1/app/legalsecurity/resourceeducationlibrary/appPage');
  // The trailing ampersand prevents a match with a longer number such as 80.
  await expect.poll(async () => (await requests()).at(-1)!.url).toContain('knowledgePointsCategory=8&');
  // No panel is open now, so the same key leaves the page.
  await phone.device('back');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a video plays, and a sound plays after a failed try', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('parent');
  await phone.open('LegalEducationListPage');
  await phone.tap('过马路，停一停、看一看');
  await front.getByRole('button', { name: '播放', exact: true }).first().tap();
  await expect.poll(() => isPlaying(phone, 'video')).toBe(true);
  await phone.device('back');

  await front.getByRole('searchbox').fill('儿歌');
  await front.getByRole('searchbox').press('Enter');
  // Blocks the sound file so that the first try fails. After `unroute`, the same button must start
  // a fresh load instead of staying in the failed state.
  await page.route('**/music/**', (route) => route.abort());
  await phone.tap('消防安全儿歌');
  await phone.tap('播放');
  await phone.expectToast('音频播放失败');
  await page.unroute('**/music/**');
  await phone.tap('播放');
  await expect.poll(() => isPlaying(phone, 'audio')).toBe(true);
  await phone.tap('暂停');
  await expect.poll(() => isPlaying(phone, 'audio')).toBe(false);
  await phone.tap('下载音频');
  await expect(page.getByRole('alertdialog')).toContainText('消防安全儿歌.wav');
});

test('the weekly lessons of a grade open their materials', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('teacher');
  await phone.open('LegalClassroomListPage');
  await front.getByRole('tab', { name: '四年级' }).tap();
  await phone.tap('第2周 《火场逃生有方法》 四年级');
  await expect(front.getByText('作业: 画一张家庭逃生路线图')).toBeVisible();
  await expect(front.getByRole('button', { name: '1. 校园火灾逃生：先报警，再撤离 (图文) 必讲' })).toBeVisible();
  await phone.tap('2. 灭火器怎么用 (视频) 选讲');
  await phone.expectPage('LegalClassroomDetailPage', {});
  await expect(front.locator('video')).toBeVisible();
  // The first press leaves the material, the second the lesson, and the list of weeks is back.
  await phone.device('back');
  await phone.device('back');

  // Takes the number from the sentence about the current week, so the test doesn't depend on the
  // date: "第 12 周" gives "12", which the button shows without spaces as 第12周.
  const [, week] = /第 (\d+) 周/.exec(await front.getByText('当前为第').innerText())!;
  // Scrolls down by 300 pixels per try until the button of this week has the expected text. The
  // timeout of 100 ms makes a try fail quickly, so that the next scroll follows at once.
  await expect(async () => {
    await front
      .locator('ion-content')
      .evaluate((content) => (content as HTMLIonContentElement).scrollByPoint(0, 300, 0));
    await expect(front.getByRole('button', { name: '本周' })).toContainText(`第${week}周`, { timeout: 100 });
  }).toPass();
});

test('without the right to read, nothing is requested; the library closes if its request is refused', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('guard');
  for (const name of ['LegalEducationListPage', 'LegalClassroomListPage']) {
    await phone.open(name);
    await expect(phone.front.getByText('没有数据')).toBeVisible();
  }
  await expect(phone.front.getByText('当前为第 – 周')).toBeVisible();
  const sent = ['resourceeducationlibrary/appPage', 'resourcecategory/findAll', 'resourceweekplan/getByGradeId'];
  // Runs after both pages have shown that they are empty, so a request made while they opened
  // would be on record.
  for (const path of sent) expect(await phone.requests(`/v1/app/legalsecurity/${path}`)).toEqual([]);

  const parent = await phoneOf('parent');
  const path = '/v1/app/legalsecurity/resourceeducationlibrary/appPage';
  // The refusal sits in the body's `code`. The user sees a fixed text instead of the server's
  // message "x", and the page closes.
  await parent.answerNext({ path, body: { code: 1001, message: 'x' } });
  await parent.open('LegalEducationListPage');
  await parent.expectToast('抱歉：获取数据失败');
  await expect(parent.page.getByRole('tablist')).toBeVisible();
});

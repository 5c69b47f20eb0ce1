/*
 * Opens regulations and contingency plans as users with different rights and checks their layout,
 * links, calls, pictures and downloads. Links and phone calls are caught by interceptLinks, which
 * must be set up before the tap, and are then read through the function it returns.
 */
import { expect, test } from './app.ts';

test('a regulation is no wider than the screen, opens links in the browser and offers its file', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  const opened = await phone.interceptLinks();
  await phone.openApp('安全制度', '安全台账');
  await expect(front.getByRole('button', { name: '门卫值班与来访登记制度 校园发布' })).toBeVisible();
  await phone.tap('校园消防安全管理制度');

  // Only the table is wider than the screen, and scrolls on its own.
  const plan = front.getByAltText('教学楼一层消防设施分布图');
  const photo = front.getByAltText('灭火器的使用方法');
  await expect(photo).toBeVisible();
  // Ionic scrolls the content in an inner element, which has to be asked for. Content wider than
  // its box means sideways scrolling: false for the page, true for the element around the table.
  const widths = await front.locator('ion-content').evaluate(async (content) => {
    const page = await (content as HTMLIonContentElement).getScrollElement();
    return [page, content.querySelector('table')!.parentElement!].map((one) => one.scrollWidth > one.clientWidth);
  });
  expect(widths).toEqual([false, true]);
  const { width, height } = (await plan.boundingBox())!;
  // The picture keeps its proportions of about 1.76 when it is shrunk; a difference below 0.05 is
  // accepted.
  expect(width / height).toBeCloseTo(1200 / 680, 1);

  await front.getByRole('link', { name: '消防科普网' }).tap();
  await expect.poll(opened).toEqual(['https://www.example.com/119']);
  await photo.tap();
  await expect(page.locator('app-galler-modal-page img').nth(1)).toBeInViewport();
  await phone.device('back');

  // Only the first download is dropped, so the second round of the loop succeeds with the same
  // steps.
  await phone.answerNext({ path: '/document/消防安全检查记录表.xlsx', drop: true });
  for (const outcome of ['下载失败：连接失败', '下载成功，可在我的下载中查看']) {
    await phone.tap('消防安全检查记录表.xlsx');
    await phone.answer('确定', '消防安全检查记录表.xlsx');
    await phone.expectToast(outcome);
  }
  await phone.open('UserDownloadPage');
  await expect(front.getByText(/消防安全检查记录表_\d{14}/)).toBeVisible();
});

test('a contingency plan shows its team and routes, and calls the first member with a number', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  const called = await phone.interceptLinks();
  await phone.openApp('应急预案');
  await phone.tap('火灾应急处置预案');
  await phone.tap('呼叫陈志刚');
  await phone.answer('立即呼叫', '138-0000-0003');
  // The dialog shows the number with hyphens, but it is dialled without them.
  await expect.poll(called).toEqual(['tel:13800000003']);

  await phone.tap('应急队伍');
  await expect(front.getByRole('button', { name: '周明远' })).toBeInViewport();
  await expect(front.getByRole('button', { name: '韩秋月' })).toBeDisabled();
  await phone.tap('食堂疏散路线');
  await expect(page.locator('app-galler-modal-page img').nth(2)).toBeInViewport();
});

test('plans and their parts stay hidden from users without permission; the page of a missing document closes', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('teacher');
  await phone.open('ContingencyPlanDetailPage', { id: 1 });
  for (const text of ['不组织学生灭火', '暂无线路图', '暂无相关器材', '暂无人员'])
    await expect(phone.front.getByText(text)).toBeVisible();
  await expect(phone.front.getByRole('button', { name: /呼叫/ })).toBeHidden();

  await phone.open('SafetyDocumentDetailPage', { id: 99 });
  await phone.expectToast('抱歉：操作失败，请重试');
  // The page of document 99 has closed, and the plan opened before it is in front again.
  await expect(phone.front.getByText('不组织学生灭火')).toBeVisible();

  const guard = await phoneOf('guard');
  await guard.open('ContingencyPlanListPage');
  await expect(guard.front.getByText('没有数据')).toBeVisible();
  // An empty list could also come from an empty answer. This proves that the plans weren't even
  // requested.
  expect(await guard.requests('/v1/app/emergencyPlan/page')).toEqual([]);
});

import { expect, test } from './app.ts';
import { MONTH_REPORTS } from './submissions/month-report.ts';

const REPORTS = '/v1/webapi/monthlyreport';
const TYPES = '/v1/webapi/monthlyreportaccidenttype/findAllApp';
const COUNTS = '/v1/app/appSafeWorkCount/getCount';

function pastMonth(ago: number) {
  const date = new Date();
  date.setMonth(date.getMonth() - ago, 1);
  const year = `${date.getFullYear()}`;
  const number = `${date.getMonth() + 1}`.padStart(2, '0');
  return { value: `${year}-${number}`, text: `${year}年${number}月` };
}

test('a monthly report with two kinds of accidents is sent for an unreported month', async ({ phone }) => {
  test.slow();
  const { front, page } = phone;
  const reported = pastMonth(1);
  const forgotten = pastMonth(3);
  const taken = `${reported.text}份的月报已存在，请选择其他月份`;
  await phone.signIn('dispatcher');
  await phone.openApp('安全月报', '安全台账');
  await phone.tap('创建月报');
  await front.getByLabel('安全宣传教育参与人数').fill('412人');
  await front.getByLabel('月报日期').fill(reported.value);
  await phone.answer('确认', taken);
  await phone.tap('提交');
  await phone.answer('确认', taken);
  await front.getByLabel('月报日期').fill(forgotten.value);
  await phone.tap('提交');
  await phone.answer('确认', '请输入安全责任人');

  await front.getByLabel('联系方式').fill('138 0000 0003');
  await front.getByLabel('安全责任人').fill('周明远');
  await front.getByLabel('本月开展安全教育宣传活动次数').fill('5');
  await front.getByLabel('交通事故死亡人数').fill('9');
  await phone.tap('选择需要填报的事故类型');
  // Replaces traffic accidents with another type, so 0 is sent instead of the entered 9.
  for (const type of ['1.交通事故', '6.校舍设施事故']) await page.getByLabel(type).tap();
  await phone.tap('确定');
  await front.getByLabel('溺水事故死亡人数').fill('1');
  await front.getByLabel('校舍设施事故重伤人数').fill('2');
  await phone.tap('添加事故记录');
  await front.getByLabel('(2) 发生事故日期').fill(`${forgotten.value}-05`);
  await front.getByLabel('事故简况').last().fill('走廊吊顶脱落');
  await front.getByLabel('上访维稳综治情况').fill('无上访');
  await front.getByLabel('安全生产情况').fill('已全面检查吊顶');

  await phone.answerNext({ path: `${REPORTS}/app`, drop: true });
  await phone.tap('提交');
  await phone.expectToast('网络连接失败，请重试');
  await phone.tap('提交');
  await phone.expectToast('保存成功');
  const [lost, saved, ...more] = await phone.requests(`${REPORTS}/app`);
  expect(more).toEqual([]);
  expect(saved?.body).toEqual(lost?.body);
  expect(saved?.body).toMatchObject({
    orgId: 'primary',
    orgName: '临江区实验小学',
    author: '陈志刚',
    mobile: '13800000003',
    reportTitle: `${forgotten.text}校园安全月报`,
    securityActivityNum: '5',
    securityPartakeNum: '412',
    reportDate: expect.stringMatching(`^${forgotten.value}-01 \\d\\d:\\d\\d:\\d\\d$`),
    recordList: [
      {
        accidentDate: expect.stringMatching(`^${forgotten.value}-05 \\d\\d:\\d\\d:\\d\\d$`),
        accidentMark: '走廊吊顶脱落',
        accidentDescribe: '',
      },
    ],
  });
  const { accidentList } = saved?.body ?? {};
  expect(accidentList).toHaveLength(9);
  expect(accidentList[0]).toMatchObject({ symAtypeName: '交通事故', deathNum: 0, injuriesNum: 0, state: false });

  await phone.tap(forgotten.text);
  await expect(front.getByRole('row', { name: '溺水事故' })).toHaveText(/溺水事故\s*1\s*0/);
  await phone.tap('共9项点击展开查看>');
  await expect(front.getByRole('row', { name: '校舍设施事故' })).toHaveText(/校舍设施事故\s*0\s*2/);
  await expect(front.getByText('走廊吊顶脱落')).toBeVisible();
});

test('a report isn’t sent before its accident types load, and only the selected month’s numbers are filled in', async ({
  phone,
}) => {
  const { front, page } = phone;
  const activities = front.getByLabel('本月开展安全教育宣传活动次数');
  await phone.signIn('dispatcher');
  await phone.answerNext({ path: TYPES, drop: true });
  await phone.answerNext({ path: `${REPORTS}/isExsit`, delay: 1500, body: { code: 200, result: { flag: true } } });
  await phone.open('MonthReportAddPage');
  await phone.expectToast('网络连接失败，请重试');
  await front.getByLabel('安全责任人').fill('周明远');
  await phone.answerNext({ path: `${REPORTS}/isExsit`, body: { code: 200, result: { trainCount: 7, trainNUm: 420 } } });
  await front.getByLabel('月报日期').fill(pastMonth(3).value);
  await expect(activities).toHaveValue('7');
  await expect(front.getByLabel('安全宣传教育参与人数')).toHaveValue('420');

  await phone.answerNext({ path: TYPES, body: { code: 1001 } });
  await phone.tap('提交');
  await phone.expectToast('抱歉：获取数据失败');
  // If the first request for the accident types is refused, the form closes after two seconds. Here, the second one was
  // refused, so the form stays open.
  await page.waitForTimeout(2200);
  await expect(front.getByLabel('安全责任人')).toHaveValue('周明远');
  await phone.tap('提交');
  await expect(front.getByLabel('交通事故死亡人数')).toBeVisible();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await phone.tap('提交');
  await phone.answer('确认', '请输入上访维稳综治情况');

  await phone.answerNext({ path: `${REPORTS}/isExsit`, drop: true });
  await front.getByLabel('月报日期').fill(pastMonth(20).value);
  await phone.expectToast('网络连接失败，请重试');
  await expect(activities).toHaveValue('');
  // The effect that shows this toast must not show it again when the toast disappears.
  await expect(page.getByRole('status')).toHaveCount(0);
});

test('after a lost reply, a report isn’t sent again if the user declines or a colleague reported the month', async ({
  phone,
}) => {
  const { front } = phone;
  const month = pastMonth(3);
  const path = `${REPORTS}/app`;
  const exists = { path: `${REPORTS}/isExsit`, body: { code: 200, result: { flag: true } } };
  await phone.signIn('dispatcher');
  await phone.open('MonthReportAddPage');
  await front.getByLabel('月报日期').fill(month.value);
  await expect(front.getByLabel('本月开展安全教育宣传活动次数')).not.toHaveValue('');
  for (const [field, text] of Object.entries({
    安全责任人: '周明远',
    上访维稳综治情况: '无上访',
    安全生产情况: '无事故',
  }))
    await front.getByLabel(field).fill(text);
  await phone.answerNext({ path, drop: true });
  await phone.tap('提交');
  await phone.expectToast('网络连接失败，请重试');

  // The list of reports is refused, so the app can't find the sent report and asks the user.
  await phone.answerNext(exists);
  await phone.answerNext({ path: `${REPORTS}/pageApp`, body: { code: 1004 } });
  await phone.tap('提交');
  await phone.answer('取消', '上次可能已经提交成功');

  // Now the list contains a colleague's report, so the app sends nothing. The app checks the month twice.
  const theirs = { id: 'theirs', reportDate: `${month.value}-01 08:00:00`, author: '周明远' };
  await phone.answerNext(exists);
  await phone.answerNext(exists);
  await phone.answerNext({ path: `${REPORTS}/pageApp`, body: { code: 200, result: { records: [theirs] } } });
  await phone.answerNext({ path: `${path}/theirs`, body: { code: 200, result: theirs } });
  await phone.tap('提交');
  await phone.expectToast('保存失败');
  await phone.answer('确认', `${month.text}份的月报已存在`);
  expect(await phone.requests(path)).toHaveLength(1);
});

test('changes to a report after a lost reply can’t be saved, and a message says so', async ({ phone }) => {
  const { begin, send, path } = MONTH_REPORTS['a monthly report is submitted']!;
  await phone.signIn('dispatcher');
  await begin(phone);
  await phone.answerNext({ path, lose: true });
  await send(phone);
  await phone.expectToast('网络连接失败，请重试');
  await phone.front.getByLabel('安全生产情况').fill('已全面检查并整改');
  await send(phone);
  await phone.answer('确认', '月报已提交，之后的修改未能保存');
  expect(await phone.requests(path)).toHaveLength(1);
});

test('the safety work of two weeks or a single day is counted', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.openApp('安全工作情况', '安全台账');
  await front.getByLabel('结束时间').fill('2026-12-13');
  await front.getByLabel('开始时间').fill('2026-12-14');
  await phone.tap('提交');
  await phone.expectToast('开始时间不能大于结束时间');
  await front.getByLabel('结束时间').fill('2026-12-27');
  await phone.tap('提交');
  await phone.expectToast('请选择要查询的安全项');
  for (const item of ['安全会议', '安全巡查']) await phone.tap(item);
  await phone.answerNext({ path: COUNTS, body: { code: 500, message: '统计服务正在维护' } });
  await phone.tap('提交');
  await phone.expectToast('统计服务正在维护');
  await phone.tap('提交');
  await expect(front.getByText('2026/12/27')).toBeVisible();
  await expect(front.getByText(/^安全巡查\s*10$/)).toBeVisible();
  await expect(front.getByText(/^安全会议\s*2$/)).toBeVisible();
  const { body } = (await phone.requests(COUNTS)).at(-1)!;
  expect(body).toEqual({ startDate: '2026-12-14', endDate: '2026-12-27', type: 'patrol,meeting', domain: 'primary' });

  await phone.device('back');
  await front.getByLabel('结束时间').fill('2026-12-14');
  await phone.tap('提交');
  await expect(front.getByText(/^安全巡查\s*1$/)).toBeVisible();
});

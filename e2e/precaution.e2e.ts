/*
 * Browser tests for the pages on a school's guards, equipment and technical systems. Most compare
 * figures across pages instead of fixing them: numbersIn and columnTotals read the numbers shown
 * on one page, and the next page or list must agree with them. Both helpers read once without
 * waiting, so a test first waits for some text of the loaded page. holdBack and answerNext create
 * late, refused or lost replies, and switchTo selects a school with other data.
 */
import type { Locator } from '@playwright/test';
import { expect, test, type Phone } from './app.ts';

const card = ({ front }: Phone, text: string) => front.locator('.card', { hasText: text });

/**
 * Returns the numbers in the visible text in reading order, so "3人 1.5" gives [3, 1.5]. A minus
 * sign is ignored, and a "-" shown for a missing figure gives no number, so a card without figures
 * returns [].
 */
async function numbersIn(part: Locator): Promise<number[]> {
  return ((await part.innerText()).match(/\d+(\.\d+)?/g) ?? []).map(Number);
}

/**
 * Adds up each column over the main rows, leaving out the small ones: rows [5, 1] and [3, 0] give
 * [8, 1]. reduce has no start value and throws if there are no rows, so the table must be visible
 * before the call.
 */
const columnTotals = ({ front }: Phone) =>
  front
    .locator('app-count-table .row:not(.small)')
    .evaluateAll((rows) =>
      rows
        .map((row) => [...row.querySelectorAll('.count')].map(({ textContent }) => Number(textContent)))
        .reduce((sums, counts) => sums.map((sum, column) => sum + counts[column]!)),
    );

/** Holds these requests back until the returned function is called. */
async function holdBack({ page }: Phone, requests: RegExp): Promise<() => void> {
  // All matching requests wait for the same promise. Once it is resolved it stays so, and later
  // requests pass without delay.
  const { promise, resolve } = Promise.withResolvers<void>();
  await page.route(requests, async (route) => {
    await promise;
    await route.continue();
  });
  return resolve;
}

async function switchTo(phone: Phone, school: string): Promise<void> {
  await phone.tap('切换学校');
  await phone.page.getByRole('button', { name: school }).last().tap();
  // The heading confirms the switch; without this wait the next page could open for the previous
  // school.
  await expect(phone.page.getByRole('heading', { name: school })).toBeVisible();
}

test('a school with too few guards shows them and the required number', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  const calls = await phone.interceptLinks();
  await phone.open('PrecautionPage');
  await expect(card(phone, '人防建设').locator('.tag')).toHaveText(['未达标', '超龄', '高危']);
  await expect(card(phone, '物防建设').locator('.tag')).toHaveText(['未达标', '故障', '过期']);
  await expect(card(phone, '技防建设').locator('.tag')).toHaveText(['故障']);

  await phone.tap('人防建设');
  // The count on the card is the number of people the list behind it must show.
  const [members] = await numbersIn(card(phone, '护校安全值班小组'));
  await phone.tap('护校安全值班小组');
  await expect(front.getByText(`小组人数：${members}人`)).toBeVisible();
  await expect(front.getByRole('article')).toHaveCount(members!);
  await phone.device('back');
  await expect(card(phone, '学校保安队伍').locator('.tag')).toHaveText(['人员匹配未达标', '2人超龄', '2人高危']);
  // The card also has numbers in its tags, such as 2人超龄, so only the first two are taken:
  // full-time and part-time guards.
  const [fullTime, partTime] = await numbersIn(card(phone, '学校保安队伍'));
  await phone.tap('学校保安队伍');
  await expect(front.getByRole('article')).toHaveCount(fullTime! + partTime!);
  await expect(front.getByText('超龄')).toHaveCount(2);
  await expect(front.getByText('高危')).toHaveCount(2);

  await phone.tap('冯保国');
  await phone.answer('确定', '冯保国(13700000301)');
  // Polling calls until it equals a list of one link means that the confirmed call was started
  // exactly once.
  await expect.poll(calls).toEqual(['tel:13700000301']);
  await front.getByRole('article').filter({ hasText: '冯保国' }).getByText('查看从业资质').tap();
  await expect(front.locator('img')).toHaveCount(3);
  await phone.device('back');

  await phone.tap('查看标准');
  await expect(front.getByText('当前在校师生74人，寄宿生12人，按四级学校的建设标准需配备安保人员')).toBeVisible();
  await expect(front.getByText(`当前校内保安人员专职${fullTime}名兼职${partTime}名（未达标）`)).toBeVisible();
  // The locator must match a single element, so no other grade is expanded. Four full-time guards
  // are required here.
  await expect(front.locator('details[open]')).toHaveText(/四级学校.*按在校师生人数配置，配备专职安保人员4人及以上/);
  await front.getByText('一级学校“人防”基本建设标准').tap();
  await expect(front.getByText('每增加300名寄宿生增加1名兼职安保人员')).toBeVisible();
});

// Makes one test per row. The condition has to be the one counted last on the system's card,
// because the test compares it with the last figure.
for (const [precaution, system, condition, thing, place] of [
  ['物防建设', '消防器材配备', '过期', '干粉灭火器', '综合楼/二楼'],
  ['物防建设', '安保器材配备', '过期', '防暴头盔', '校门/门卫室'],
  ['技防建设', '视频监控系统', '故障', '高清摄像头', '校门/南大门'],
] as const) {
  test(`${system}: the figures match on all pages, down to a single ${thing}`, async ({ phone }) => {
    const { front } = phone;
    const items = front.getByRole('article');
    await phone.signIn('dispatcher');
    await phone.open('PrecautionPage');
    await phone.tap(precaution);
    // The card may appear before its figures, and numbersIn wouldn't wait for them.
    await expect(card(phone, system)).toContainText(/\d/);
    const figures = await numbersIn(card(phone, system));
    await phone.tap(system);
    await expect(front.getByText(place).first()).toBeVisible();
    const inPlaces = await columnTotals(phone);
    // The table may have fewer columns than the card has figures. With figures [20, 2, 1] and two
    // columns, the totals must be [2, 1].
    expect(inPlaces).toEqual(figures.slice(-inPlaces.length));
    await front.getByRole('tab', { name: '设备统计' }).tap();
    await expect(front.getByText('器材名称')).toBeVisible();
    expect(await columnTotals(phone)).toEqual(inPlaces);
    // Each figure of the card must occur here; order and further numbers don't matter.
    expect(await numbersIn(front.locator('app-count-columns'))).toEqual(expect.arrayContaining(figures));

    await phone.tap(thing);
    await expect(front.getByText('存放位置')).toBeVisible();
    // all() doesn't wait either, which is why the text above must be visible first. Each count is
    // then opened and left again, and its list must have as many items as the count says.
    for (const count of await front.locator('button.count').all()) {
      const [units] = await numbersIn(count);
      await count.tap();
      await expect(items).toHaveCount(units!);
      await phone.device('back');
    }
    await phone.device('back');

    await front.locator('app-count-columns').getByRole('button', { name: condition }).tap();
    await expect(front.getByText(place).first()).toBeVisible();
    // Filtered by condition, the table has a single column, whose total is the last figure of the
    // card.
    expect(await columnTotals(phone)).toEqual(figures.slice(-1));
    await card(phone, thing).getByRole('button', { name: condition }).first().tap();
    // An array with one pattern requires exactly one item in the list.
    await expect(items).toContainText([new RegExp(`${thing}.*${condition}.*${place}`)]);
    // "配置时间" is earlier than "有效期至", which only equipment has.
    const dates = (await items.first().innerText()).match(/\d{4}-\d\d-\d\d/g);
    // Dates in this form sort as text in order of time. Removing duplicates means that two equal
    // dates fail as well, and without any date null is compared with [] and fails.
    expect(dates).toEqual([...new Set(dates)].sort());
  });
}

test('a search shows only matching places; the standard for the school’s grade is expanded', async ({ phone }) => {
  const { front } = phone;
  const search = front.getByRole('searchbox');
  await phone.signIn('dispatcher');
  await phone.open('PrecautionPage');
  await phone.tap('物防建设');
  // The lookahead lets requests with a search through, so only the first, unfiltered one is held
  // back.
  const answerAll = await holdBack(phone, /DeviceAreaStateNum(?!.*search)/);
  await phone.tap('安保器材配备');
  await search.fill('-1层');
  await search.press('Enter');
  await expect(front.locator('details')).toContainText('-1层');
  // The late reply with all places doesn't replace the result of the search.
  answerAll();
  // Changing tabs and back gives the late reply time to arrive before the places are counted
  // again.
  await front.getByRole('tab', { name: '设备统计' }).tap();
  await expect(front.getByText('防暴盾牌')).toBeVisible();
  await front.getByRole('tab', { name: '安装情况' }).tap();
  await expect(front.locator('details')).toHaveCount(1);
  // Unless the text is encoded, & would end the parameter and the server would receive only C.
  await search.fill('C&A');
  await search.press('Enter');
  await expect(front.getByText('没有数据')).toBeVisible();
  const query = await phone.lastQuery('/v2/material/staticsDeviceAreaStateNum');
  expect(query.get('search')).toBe('C&A');

  await front.getByRole('tab', { name: '设备统计' }).tap();
  const forks = await numbersIn(front.locator('.row', { hasText: '防暴钢叉' }));
  await phone.tap('查看标准');
  await expect(front.locator('details[open] h3')).toHaveText('四级学校“物防”基本建设标准');
  const sum = forks.reduce((all, one) => all + one);
  // The cells run together as name, required number and number present. The last is the sum over
  // the row read earlier, so counts of 3 and 1 would give 防暴钢叉24.
  await expect(front.locator('details[open]').getByRole('row', { name: '防暴钢叉' })).toHaveText(`防暴钢叉2${sum}`);
});

test('late replies update the open page, and figures that fail to load aren’t shown as 0', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  const answerStandard = await holdBack(phone, /findPatrol/);
  const answerGroups = await holdBack(phone, /teams\/findAll/);
  await phone.open('PrecautionPage');
  await phone.tap('人防建设');
  await phone.tap('学校保安队伍');
  // A figure that hasn't arrived is shown as "-", not as 0.
  await expect(front.getByText('专职保安：-人').first()).toBeVisible();
  answerGroups();
  await expect(front.getByText('专职保安：3人').first()).toBeVisible();
  // The number of guards alone isn't enough for a warning; the required number must have arrived
  // too.
  await expect(front.getByText('人防配备不达标')).toBeHidden();
  answerStandard();
  await expect(front.getByText('人防配备不达标')).toBeVisible();
  await phone.device('back');
  await phone.device('back');

  // The two cards request the same path, so one is refused and the other loses its connection.
  // Which card gets which doesn't matter, since both must offer to load again.
  await phone.answerNext({ path: '/v2/material/staticsDeviceStateNum', body: { status: 1001 } });
  await phone.answerNext({ path: '/v2/material/staticsDeviceStateNum', drop: true });
  await phone.tap('物防建设');
  for (const system of ['消防器材配备', '安保器材配备']) {
    await expect(card(phone, system)).toContainText('重新加载');
    expect(await numbersIn(card(phone, system))).toEqual([]);
  }
  // Reloading is done per card, so this tap concerns only the second one.
  await card(phone, '安保器材配备').getByRole('button', { name: '重新加载' }).tap();
  await expect(card(phone, '安保器材配备')).toContainText('19');
  await phone.device('back');

  await phone.answerNext({ path: '/v2/technical/staticsFaultNumber', drop: true });
  await phone.open('PrecautionPage');
  await phone.expectToast('网络连接失败，请重试');
  await expect(page.getByRole('status')).toBeHidden();
  // Checked after the toast, because before the reply there would be no tag in any case.
  await expect(card(phone, '技防建设').locator('.tag')).toHaveCount(0);
  await phone.tap('重新加载');
  await expect(card(phone, '技防建设').locator('.tag')).toHaveText('故障');
  await phone.device('back');

  await phone.answerNext({ path: '/v1/school/message/findAll', body: { status: 1002 } });
  await phone.open('PrecautionPage');
  await phone.expectToast('抱歉：接口访问失败');
  // The refused page doesn't remain as a second one on top of the page already open.
  await expect(page.locator('app-precaution-page')).toHaveCount(1);
});

test('a school without any data shows neither figures nor warnings', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('police');
  await switchTo(phone, '江畔幼儿园');
  await phone.open('PrecautionPage');
  await expect(front.locator('.card')).toHaveCount(3);
  await expect(front.locator('.tag')).toHaveCount(0);
  // Each page is opened directly, with an id where it needs one. Missing figures appear as "-" and
  // missing lists as 没有数据.
  for (const [name, text, params] of [
    ['PrecautionPeopleGroupPage', '专职保安-人 非专职保安-人'],
    ['PrecautionPeopleSecurityPage', '没有数据'],
    ['PrecautionPeopleQualificationPage', '当前在校师生-人'],
    ['PrecautionEquipmentGroupPage', /^-\s*故障$/],
    ['PrecautionEquipmentStatusPage', '没有数据', { id: 'SECURITY' }],
    ['PrecautionEquipmentQualificationPage', '没有数据'],
    ['PrecautionTechniquesGroupPage', '没有数据'],
    ['PrecautionTechniquesStatusPage', '没有数据', { id: 'MONITOR' }],
    ['PrecautionTechniquesDeviceDetailPage', '没有数据', { id: 'nursery-device-3' }],
  ] as const) {
    await phone.open(name, params);
    // The name is the message of the assertion and tells which page failed.
    await expect(front.getByText(text).first(), name).toBeVisible();
    await phone.device('back');
  }
});

test('a school whose grade has no standard sees all standards collapsed', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('supervisor');
  await switchTo(phone, '云溪市第三中学');
  for (const pages of [
    ['人防建设', '学校保安队伍'],
    ['物防建设', '安保器材配备'],
  ]) {
    await phone.open('PrecautionPage');
    // The standards are reached by tapping through, once for guards and once for equipment.
    for (const name of [...pages, '查看标准']) await phone.tap(name);
    await expect(front.getByText('10级学校')).toBeVisible();
    // Grade 10 matches none of the five standards, so none may be expanded as if it applied.
    await expect(front.locator('details')).toHaveCount(5);
    await expect(front.locator('details[open]')).toHaveCount(0);
  }
});

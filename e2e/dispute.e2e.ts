/*
 * Follows disputes from the report through dispatch, return and settlement, with several phones
 * signed in as different roles against shared data. The helpers find their dispute by `TEXT`, so
 * they work on whichever phone is passed in, provided that it already shows the right list. The
 * long test depends on its order: two dispatchers fill in the same form before either submits,
 * which makes the second form outdated. The other tests cover taking back a report and the way the
 * history is built from its steps.
 */
import { expect, test, type Phone } from './app.ts';
import { choosePeople, comment, historyOf, openTodo, submit, submitAfterChange } from './steps.ts';

const TEXT = '两名学生为座位动手，家长正在赶来';

/** On the list of disputes, scans a classroom and reports a dispute there. */
async function report(phone: Phone): Promise<void> {
  const { front } = phone;
  await phone.scan('quillon:area:primary-area-3', '扫码上报');
  await expect(front.getByRole('button', { name: '所在区域' })).toContainText('101教室');
  for (const [row, choice] of [
    ['纠纷类型', '肢体冲突'],
    ['纠纷关系', '学生之间'],
  ] as const) {
    await phone.tap(row);
    await phone.tap(choice);
  }
  // Two spaces count as empty, so the form must refuse them and stay open for the real text.
  await front.getByLabel('纠纷文字描述').fill('  ');
  await phone.tap('提交');
  await phone.expectToast('请填写纠纷文字描述');
  await front.getByLabel('纠纷文字描述').fill(TEXT);
  await submit(phone);
  await phone.expectPage('DisputeListPage', {});
}

/**
 * Stops before submitting, so that two phones can hold the same filled form at once.
 */
async function fillDispatch(phone: Phone): Promise<void> {
  await openTodo(phone, '待分派', TEXT);
  await choosePeople(phone, '处理负责人', '郑国栋');
  await phone.front.getByText('化解方案').tap();
  await phone.front.getByLabel('化解矛盾建议').fill('先分开，再请双方家长一起谈');
}

/**
 * `result` is matched exactly, because the same word may be part of a longer text on the page.
 * Unlike `fillDispatch`, this submits.
 */
async function settle(phone: Phone, result: string, note: string): Promise<void> {
  await openTodo(phone, '待化解', TEXT);
  await phone.front.getByText(result, { exact: true }).tap();
  await phone.front.getByLabel('处理补充说明').fill(note);
  await submit(phone);
}

test('a dispute is reported by a scan, returned, dispatched again and settled', async ({ phone: teacher, phoneOf }) => {
  // Triples the timeout, since four phones take turns here.
  test.slow();
  const dispatcher = await phoneOf('dispatcher');
  const colleague = await phoneOf('supervisor');
  const handler = await phoneOf('police');
  await teacher.signIn('teacher');
  await teacher.open('DisputeListPage');
  await report(teacher);
  // A locator is evaluated anew at each use, so this one also finds the row later, under the tab
  // 已化解.
  const row = teacher.front.getByRole('button', { name: TEXT });
  await expect(row).toContainText('未查看');

  for (const phone of [colleague, dispatcher]) {
    await phone.open('DisputeTodoPage');
    await fillDispatch(phone);
  }
  await submit(dispatcher);
  await handler.open('DisputeTodoPage');
  await settle(handler, '退回', '请班主任也参加');
  // The colleague's form dates from before the first dispatch and the return. It is submitted
  // after the change, with the handler's note as the sign of the newer state.
  await submitAfterChange(colleague, '请班主任也参加');
  await handler.front.getByRole('tab', { name: '待化解' }).tap();
  await settle(handler, '已化解', '双方道歉，座位已调开');

  await dispatcher.open('DisputeListPage');
  await openTodo(dispatcher, '已化解', TEXT);
  await expect(dispatcher.front.getByText('双方道歉，座位已调开')).toBeVisible();
  // Newest first: the report, the dispatcher's assignment, the return, the colleague's assignment
  // and the settlement read from right to left.
  expect(await historyOf(dispatcher)).toEqual(['已完成', '已分派', '退回', '已分派', '上报信息']);
  await comment(dispatcher, '处理得很及时');
  await dispatcher.tap('赞这条评论');
  // The accessible name of the button stays the same while its text is the number of likes.
  await expect(dispatcher.front.getByRole('button', { name: '赞这条评论' })).toHaveText('1');

  await teacher.front.getByRole('tab', { name: '已化解' }).tap();
  await expect(row).toContainText('已化解');
  await row.tap();
  await expect(teacher.front.getByText('已完成')).toBeVisible();
});

test('a reporter can take back a dispute that nobody has read', async ({ phone }) => {
  const { front } = phone;
  const cancel = front.getByRole('button', { name: '撤销上报' });
  await phone.signIn('teacher');
  await phone.open('DisputeListPage');
  await expect(front.getByRole('button', { name: '体育课上撞伤牙齿' })).toContainText('已查看');
  // The list holds a dispute that was read and one that wasn't; a single button shows that the
  // read one can't be taken back.
  await expect(cancel).toHaveCount(1);
  await phone.tap('家长认为孩子受伤后通知太晚');
  await expect(front.getByRole('heading', { name: '纠纷排查流程' })).toBeVisible();
  await expect(front.getByText('未查看')).toBeVisible();
  // Applies to the first attempt alone. The refusal must show the server's message and keep the
  // button, because the second pass of the loop taps it again and succeeds.
  await phone.answerNext({ path: '/v1/dispute/dispute-7/cancel', body: { status: 409, message: '该纠纷正在分派' } });
  for (const outcome of ['该纠纷正在分派', '撤销成功']) {
    await cancel.tap();
    await phone.answer('确定');
    await phone.expectToast(outcome);
  }
  await expect(cancel).toHaveCount(0);

  await report(phone);
  await cancel.tap();
  await phone.answer('确定');
  await expect(front.getByRole('button', { name: TEXT })).toBeHidden();
  await front.getByRole('tab', { name: '已撤销' }).tap();
  await expect(front.getByRole('button', { name: TEXT })).toContainText('已撤销');
});

test('the history of a dispute shows every return, whatever its `recordState`', async ({ phone }) => {
  const handlerInfos = [{ name: '郑国栋' }];
  // The index becomes `createTime`, so the steps run from 0 to 2 and the page shows them in
  // reverse. Three steps give four articles, because the report itself has its own entry at the
  // end.
  const steps = [
    { recordState: 'CREATED', processState: 'RETURN', description: '请班主任参加' },
    { recordState: 'PROCESSING', processState: 'RETURN', description: '家长没有到场' },
    { recordState: 'ASSIGNED', processState: 'RETURN', description: '换人处理', handlerInfos },
  ].map((step, createTime) => ({ ...step, createTime }));
  await phone.signIn('dispatcher');
  await phone.answerNext({ path: '/v1/dispute/history/readEx/dispute-1', body: { status: 0, data: steps } });
  await phone.open('DisputeHistoryPage', { id: 'dispute-1' });
  // The `s` flag lets the dot cross line breaks within an article. An array also fixes the number
  // and order of the articles.
  await expect(phone.front.getByRole('article')).toContainText([
    /已分派.*郑国栋.*已退回.*换人处理/s,
    /退回.*已退回.*家长没有到场/s,
    /退回.*已退回.*请班主任参加/s,
    '上报信息',
  ]);
});

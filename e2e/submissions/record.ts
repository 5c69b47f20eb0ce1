/*
 * Describes the submissions about dangers, repairs and disputes, which are reported, handled or
 * taken back. Each entry spreads `addsRow` or `removesRow`, which bring the sending step, the
 * message and the check of the list, and adds its person, its preparation and its path. A field
 * written after the spread replaces the shared one, as `send: revoke` does.
 */
import { expect, type Phone } from '../app.ts';
import type { Submission, Submissions } from '../submission.ts';
import { choosePeople, openTodo, pickDangerArea, pickOneArea, revoke, select, tapSubmit } from '../steps.ts';

/** A submission after which the page shows `count` buttons with the text. */
const withRows = (text: string, count: number): Omit<Submission, 'person' | 'begin' | 'path'> => ({
  send: tapSubmit,
  message: '提交成功',
  // `toHaveCount` retries until the number fits, so a list that is still loading doesn't fail the
  // check.
  expectResult: ({ front }) => expect(front.getByRole('button', { name: text })).toHaveCount(count),
});
/**
 * One row, not at least one: a report that is stored twice gives 2 and fails.
 */
const addsRow = (text: string) => withRows(text, 1);
const removesRow = (text: string) => withRows(text, 0);

/**
 * Fills in the part of a form that names who handles the case and who accepts the work. The page
 * with these fields must already be open.
 */
async function dispatch(phone: Phone): Promise<void> {
  await choosePeople(phone, '处理负责人', '吴建平');
  await choosePeople(phone, '验收人员', '陈志刚');
  await phone.front.getByLabel('处理要求').fill('先关总阀');
}

/**
 * Reported by the entries themselves, unlike the next three, which name records that exist
 * beforehand.
 */
const TEXT = '跑道边的井盖松动';
const GAS = '燃气软管老化开裂';
const WATER = '热水一直烧不开';
const CAMERA = '画面偏色';

export const DANGERS: Submissions = {
  'a danger is reported': {
    ...addsRow(TEXT),
    person: 'teacher',
    async begin(phone) {
      await phone.open('DangerListPage');
      await phone.tap('手动上报');
      await phone.front.getByLabel('隐患文字描述').fill(TEXT);
      await pickDangerArea(phone, '田径场');
    },
    path: '/v1/danger/create',
  },
  'a danger that is already handled is reported': {
    ...addsRow(TEXT),
    person: 'dispatcher',
    async begin(phone) {
      await phone.open('DangerListPage');
      // The row is looked for in this tab, because the entry doesn't change it again before the
      // check.
      await phone.front.getByRole('tab', { name: '已完成' }).tap();
      await phone.tap('快捷上报');
      await phone.front.getByLabel('隐患文字描述').fill(TEXT);
      await pickDangerArea(phone, '田径场');
      await select(phone, '隐患级别', '一般隐患');
      await select(phone, '隐患类别', '校内安全隐患');
      await dispatch(phone);
    },
    path: '/v1/danger/quick/create',
  },
  'a danger is dispatched': {
    ...removesRow(GAS),
    person: 'dispatcher',
    async begin(phone) {
      await phone.open('DangerTodoPage');
      await openTodo(phone, '待分派', GAS);
      await select(phone, '隐患级别', '重大隐患');
      await select(phone, '隐患类别', '校内安全隐患');
      await dispatch(phone);
    },
    path: '/v1/danger/danger-1/dispatch',
  },
  'a danger is taken back from the list of its area': {
    ...removesRow(GAS),
    person: 'dispatcher',
    async begin(phone) {
      // The scanned code leads to the list of the area, where `revoke` finds its button without
      // opening the danger.
      await phone.scan('quillon:area:primary-area-27');
    },
    send: revoke,
    path: '/v1/danger/danger-1/cancel',
    sentOnce: true,
  },
};

export const REPAIRS: Submissions = {
  'a scanned device is reported': {
    ...addsRow('查看报修进度'),
    person: 'teacher',
    async begin(phone) {
      await phone.scan('quillon:equipment:primary-device-1-1');
      await phone.tap('我要报修');
      await phone.front.getByLabel('设备报修文字描述').fill('压力表指针不在绿区');
    },
    path: '/v1/repair/create',
  },
  'a device is repaired': {
    ...removesRow(CAMERA),
    person: 'repairer',
    async begin(phone) {
      await phone.open('RepairTodoPage');
      await openTodo(phone, '待处理', CAMERA);
      await phone.front.getByLabel('花费总金额').fill('12.50');
      await phone.front.getByLabel('处理补充说明').fill('换了镜头');
    },
    path: '/v1/repair/repair-2/process',
  },
  'a repair is completed in one step': {
    ...removesRow(WATER),
    person: 'dispatcher',
    async begin(phone) {
      await phone.open('RepairTodoPage', { isQuick: true });
      await openTodo(phone, '待分派', WATER);
      await dispatch(phone);
    },
    path: '/v1/repair/repair-1/deal',
  },
};

export const DISPUTES: Submissions = {
  'a dispute is reported': {
    ...addsRow(TEXT),
    person: 'teacher',
    async begin(phone) {
      await phone.open('DisputeListPage');
      await phone.tap('手动上报');
      // `Object.entries` keeps the order of writing, so 纠纷类型 is chosen before 纠纷关系. Each round
      // opens the row and then taps the choice.
      for (const [row, choice] of Object.entries({ 纠纷类型: '肢体冲突', 纠纷关系: '学生之间' })) {
        await phone.tap(row);
        await phone.tap(choice);
      }
      await phone.front.getByLabel('纠纷文字描述').fill(TEXT);
      await pickOneArea(phone, '所在区域', '田径场');
    },
    path: '/v1/dispute/create',
  },
  'a dispute is taken back': {
    ...removesRow('家长认为孩子受伤后通知太晚'),
    person: 'teacher',
    async begin(phone) {
      await phone.open('DisputeListPage');
      await phone.tap('家长认为孩子受伤后通知太晚');
      // The list has the same button, so `revoke` must wait for the detail page.
      await phone.expectPage('DisputeDetailMinePage', {});
    },
    send: revoke,
    path: '/v1/dispute/dispute-7/cancel',
    message: '撤销成功',
  },
};

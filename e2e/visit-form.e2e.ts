/*
 * Tests the form in which a visitor books a visit, and the picture that is saved from an
 * invitation. The first test takes one form through several failed attempts to a booking, so each
 * step relies on the values left by the steps before. The second test decodes the downloaded
 * picture itself instead of looking at the page.
 */
import { readFileSync } from 'node:fs';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { expect, test } from './app.ts';

const BOOKINGS = '/v1/app/selfOrder';
const HOSTS = `${BOOKINGS}/getStaffByMobile`;
const WRONG = '被访人手机号码不正确';

test('the booking form ignores late replies for an earlier phone number, and says why it can’t be sent', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('mother');
  // This booking has expired.
  await phone.open('AccessManagementDetailPage', { id: 'visit-6' });
  await phone.tap('再次预约');
  const number = front.getByPlaceholder('请输入被访者手机号码');
  await expect(front.getByText('林晓燕')).toBeVisible();
  await expect(front.getByPlaceholder('如有随访人请填写人数')).toHaveValue('2');

  // The form keeps 11 digits, so 138000000029 becomes 13800000002. That is the number it already
  // had, and the host isn't requested again.
  await number.fill('138000000029');
  await expect(number).toHaveValue('13800000002');
  await expect(front.getByText('林晓燕')).toBeVisible();
  expect(await phone.requests(`${HOSTS}/13800000002`)).toHaveLength(1);

  await phone.answerNext({ path: `${HOSTS}/13800000001`, delay: 500 });
  await number.fill('13800000001');
  await number.fill('13800000099');
  await expect(front.getByText(WRONG)).toBeVisible();
  // The reply for 13800000001 is delayed by 500 ms, so after 600 ms it has arrived and must not
  // have replaced the message for 13800000099.
  await page.waitForTimeout(600);
  await expect(front.getByText(WRONG)).toBeVisible();
  const submit = async (problem: string) => {
    await phone.tap('提交');
    await phone.answer('确认', problem);
  };
  await submit('请输入正确的被访人手机号');

  await phone.answerNext({ path: `${HOSTS}/13800000002`, drop: true });
  await number.fill('+86 138-0000-0002');
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  await submit('请选择到访时间');
  await expect(front.getByText('林晓燕')).toBeVisible();

  await front.getByLabel('到访时间').fill('2099-03-02T09:05');
  await front.getByPlaceholder('如有随访人请填写人数').fill('');
  await front.getByPlaceholder('请输入您的身份证号码').fill('330702 19880612 4526');
  await phone.answerNext({ path: BOOKINGS, body: { code: 409, message: '当天不接待访客' } });
  await submit('当天不接待访客');
  await phone.tap('提交');
  await expect(front.getByText('您已预约成功')).toBeVisible();
  // The first request was the one answered with 409, so the second is the booking.
  const [, booked] = await phone.requests(BOOKINGS);
  // The form sends cleaned values: the identity number without spaces, the empty number of
  // companions as 0, and the time in seconds, read as UTC+8.
  expect(booked?.body).toEqual({
    name: '方静怡',
    sex: '女',
    mobile: '13800000010',
    idCard: '330702198806124526',
    intervieweeMobile: '13800000002',
    userId: 'primary-mother',
    visitType: 'selfOrder',
    orderTime: Date.parse('2099-03-02T09:05+08:00') / 1000,
    followNumber: 0,
    licensePlate: '',
    reason: '领取竞赛证书',
  });
});

test('the saved picture of an invitation contains its QR code', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('AccessStaffPage');
  await phone.open('AccessShareDetailPage', { id: 'visit-11' });
  // The wait starts before the tap, or the download could begin unnoticed.
  const saving = page.waitForEvent('download');
  await phone.tap('点击保存');
  const picture = readFileSync(await (await saving).path());
  await expect(front.getByRole('heading', { name: '预约管理' })).toBeVisible();
  prepareZXingModule({
    overrides: {
      wasmBinary: readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm').buffer as ArrayBuffer,
    },
  });
  const codes = await readBarcodes(new Uint8Array(picture));
  expect(codes.map(({ text }) => text)).toEqual(['quillon:visit:visit-11']);
});

/*
 * Checks that both lookups treat a number and the same number as text alike, and give one general
 * message for unlisted codes or missing input.
 */
import { errCode, httpCode } from './transfer-errors';

describe('transfer errors', () => {
  it.each([
    [{ code: 1 }, '获取数据失败，请重试'],
    [{ code: '1' }, '获取数据失败，请重试'],
    [{ code: 6 }, '未知错误'],
    [{}, '未知错误'],
    [undefined, '未知错误'],
  ])('explains the error %j', (err, text) => expect(errCode(err)).toBe(text));

  it.each([
    [404, '没有找到'],
    ['404', '没有找到'],
    [418, '未知错误'],
    [undefined, '未知错误'],
  ])('finds the message for the HTTP status %j', (status, text) => expect(httpCode(status)).toBe(text));
});

/*
 * Pins down the text helpers with tables of inputs and exact results, from validation patterns to
 * file names and sizes. The helpers keep no state between calls, so the cases can run in any
 * order. Null, undefined and empty texts recur because many of the helpers accept them and answer
 * with an empty or false result instead of throwing.
 */
import {
  accAdd,
  dialable,
  fileNameOf,
  getFileSize,
  getName,
  getSuffix,
  getUUID,
  hidePhone,
  IDRegular,
  isNumber,
  maskWords,
  pathSegment,
  PWDRegular,
  safeFileName,
  splitWords,
  strUrlToList,
  valiMobile,
} from './texts';

describe('texts', () => {
  // Four lookaheads reject a text made of a single class, then \S{6,16} sets the length: "a1b2c"
  // mixes classes but has 5 characters, and the last row has 17.
  it.each([
    ['abc123', true],
    ['安全校园a1', true],
    ['abc!!!', true],
    ['a1b2c', false],
    ['abcdef', false],
    ['123456', false],
    ['!!!!!!', false],
    ['安全校园安全', false],
    ['abc 123', false],
    ['abcdefgh123456789', false],
  ])('checks the password %s: %s', (password, valid) => expect(PWDRegular.test(password)).toBe(valid));

  // NFKC first turns full-width brackets and commas into ASCII, then the text is cut at a
  // separator such as 转. Blanks don't separate, so "0579-8220 4420" stays one number.
  it.each([
    [' 0579-8220 4420 ', '0579-82204420'],
    ['（0579）82204420转8001', '057982204420'],
    ['13800138000、13900139000', '13800138000'],
    ['+86 138 0013 8000', '+8613800138000'],
    [' ', ''],
    [undefined, ''],
  ])('dials %s as %s', (phone, dialled) => expect(dialable(phone)).toBe(dialled));

  it.each([
    ['13800138000', true],
    ['12800138000', false],
    ['1380013800', false],
    ['138001380001', false],
    ['138 0013800', false],
    [undefined, false],
  ])('checks the mobile number %s: %s', (mobile, valid) => expect(valiMobile(mobile)).toBe(valid));

  // The check digit isn't calculated: the first two rows differ just in it, and both pass. The
  // others fail on day 00, month 13 and century 18.
  it.each([
    ['11010519491231002x', true],
    ['110105194912310021', true],
    ['110105194912000021', false],
    ['110105194913310021', false],
    ['110105184912310021', false],
  ])('checks the identity card number %s: %s', (id, valid) => expect(IDRegular.test(id)).toBe(valid));

  it.each([
    [' 12a', true],
    ['-.5', true],
    ['Infinity', true],
    ['NaN', false],
    ['', false],
    [null, false],
  ])('checks whether %j starts with a number: %s', (value, result) => expect(isNumber(value)).toBe(result));

  // The sum is rounded to the longer fraction of the two: 0.1 + 0.2 gives 0.30000000000000004, and
  // toFixed(1) makes it 0.3.
  it.each([
    [0.1, 0.2, 0.3],
    ['1.25', 0.5, 1.75],
    [1.5, 'none', 1.5],
    [undefined, 2, 2],
  ])('adds %j and %j exactly', (a, b, sum) => expect(accAdd(a, b)).toBe(sum));

  it('hides the middle of a phone number', () => {
    expect(hidePhone('13800138000')).toBe('138****8000');
    expect(hidePhone()).toBe('');
  });

  it('creates a new version 4 UUID each time', () => {
    const ids = Array.from({ length: 100 }, getUUID);
    expect(new Set(ids).size).toBe(100);
    for (const id of ids) expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  });

  it('masks every occurrence of a blocked word', () => {
    // 跳楼事件 is replaced before 跳楼; the other order would leave "**事件".
    expect(maskWords('暴力事件，暴力事件；跳楼事件，跳楼')).toBe('****，****；****，**');
    expect(maskWords('坏话', splitWords('坏,话\r\n'))).toBe('**');
    expect(maskWords('好话', splitWords(''))).toBe('好话');
  });

  it.each([
    ['http://a.cn/1,2.jpg,https://b.cn/3.jpg', ['http://a.cn/1,2.jpg', 'https://b.cn/3.jpg']],
    [',http://a.cn/1.jpg', ['http://a.cn/1.jpg']],
    ['public/a.png,public/b.png,', ['public/a.png', 'public/b.png']],
    ['', []],
    [null, []],
  ])('splits the addresses %j', (text, list) => expect(strUrlToList(text)).toEqual(list));

  // A bare "%" makes decoding throw, so "100%.txt" is returned as it stands. Without a dot, the
  // suffix is the whole text and the name is empty.
  it.each([
    ['https://a.cn/b/%E6%8A%A5%E5%91%8A.final.PDF', '报告.final.PDF', '报告.final', 'PDF'],
    ['https://a.cn/b/100%25%20.txt', '100% .txt', '100% ', 'txt'],
    ['https://a.cn/b/100%.txt', '100%.txt', '100%', 'txt'],
    ['capture', 'capture', '', 'capture'],
    [null, '', '', ''],
  ])('finds the file name and the suffix of %s', (address, file, name, suffix) => {
    expect([fileNameOf(address), getName(address), getSuffix(address)]).toEqual([file, name, suffix]);
  });

  it.each([
    ['../../a\\b\n.pdf', '.._.._a_b_.pdf'],
    ['..', '_'],
    ['', '_'],
    ['.报告.pdf', '.报告.pdf'],
  ])('keeps the file name %j in its folder', (name, safe) => expect(safeFileName(name)).toBe(safe));

  it.each(['a/../b', '..', '.', '%2e%2e', '?x#y', '中文', 7])('keeps the id %s within one segment of a path', (id) => {
    // The URL parser resolves dot segments, so an unescaped ".." would turn the path into
    // /v1/detail.
    const { pathname, search, hash } = new URL(`https://a.cn/v1/danger/${pathSegment(id)}/detail`);
    expect(pathname).toMatch(/^\/v1\/danger\/[^/]+\/detail$/);
    expect(search + hash).toBe('');
  });

  // The unit is chosen before rounding: 1048575 bytes are less than 1 MB, and 1023.999 KB rounds
  // to 1024.00KB.
  it.each([
    [1023, '1.00KB'],
    [1024 ** 2 - 1, '1024.00KB'],
    [1024 ** 2, '1MB'],
    [1024 ** 2 + 1, '1.00MB'],
    [1024 ** 3, '1GB'],
    [1024 ** 4, '文件超过1TB'],
    [NaN, '大小未知'],
  ])('formats %d bytes as %s', (bytes, size) => expect(getFileSize(bytes)).toBe(size));
});

/*
 * Checks that media fields start from joined and listed URLs alike, and that both telephone fields
 * send "+" and "+8" as empty text.
 */
import { line, media, phone } from './field';

// Each inner array is one argument list, so the second case passes its whole list of URLs as
// `images`.
it.each([['https://a.cn/1.png,https://a.cn/2.png'], [['https://a.cn/1.png', 'https://a.cn/2.png']]])(
  'a media field starts with the stored files %j',
  (images) => {
    expect(media('images', '').start({ record: { images } })).toEqual(['https://a.cn/1.png', 'https://a.cn/2.png']);
  },
);

it.each([phone('', ''), line('', '', '', '', { keys: 'tel' })])(
  'sends the start of a phone number as none',
  (field) => {
    expect(['+', '+8', '13800000003'].map((typed) => field.send(typed))).toEqual(['', '', '13800000003']);
  },
);

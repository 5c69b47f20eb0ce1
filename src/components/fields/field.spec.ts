import { media } from './field';

it.each([['https://a.cn/1.png,https://a.cn/2.png'], [['https://a.cn/1.png', 'https://a.cn/2.png']]])(
  'a media field starts with the stored files %j',
  (images) => {
    expect(media('images', '').start({ record: { images } })).toEqual(['https://a.cn/1.png', 'https://a.cn/2.png']);
  },
);

import { decode, Reply } from './router.ts';

/* Pages outside the app, which have another origin. */

const PAGES: Record<string, [title: string, body: string]> = {
  '/aboutUs/index.html': ['关于我们', '校园Quillon帮助学校发现并消除安全隐患，守护每一个孩子。'],
  '/agreement/index.html': ['用户协议', '使用校园Quillon，即表示您同意如实上报，并对上报内容负责。'],
  '/introduction/index.html': ['Quillon介绍', '巡查、上报、处理、验收：学校安全工作的每一步，都在手机上完成。'],
  '/privacy/index.html': ['隐私政策', '我们只收集处理安全事务所必需的信息，并仅供您所在的学校使用。'],
  // the web player of a camera vendor, which plays the video in the parameter `clip`
  '/camera/index.html': [
    '实时画面',
    `<video autoplay loop muted playsinline style="position: fixed; inset: 0; width: 100%; height: 100%; background: #000"></video>
    <script>document.querySelector('video').src = new URLSearchParams(location.search).get('clip')</script>`,
  ],
  // web apps send the app their title, and whether the back button closes them
  '/webapp/index.html': [
    '安全知识竞赛',
    `<p>今日一题：发现灭火器压力不足，应当怎么做？</p>
    <p><a href="result.html">上报给学校</a></p><p><a href="result.html">自己处理</a></p>
    <script>parent.postMessage({ title: '知识竞赛', isClose: true }, '*')</script>`,
  ],
  '/webapp/result.html': [
    '答题结果',
    `<p>回答正确！发现问题，马上上报。</p>
    <script>parent.postMessage({ title: '答题结果', isClose: false }, '*')</script>`,
  ],
};

/** Returns a page with the name of a file, in place of a preview. */
function preview(file: string): [title: string, body: string] {
  const name = decode(file.split('/').at(-1) ?? '').replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return [name, '这里显示文档的内容。'];
}

export function outsidePage({ pathname, searchParams }: URL): Reply {
  // the package with which the app updates itself
  if (pathname === '/campus.apk') {
    const headers = { 'Content-Type': 'application/vnd.android.package-archive', 'Access-Control-Allow-Origin': '*' };
    return new Reply(new Uint8Array(2_000_000), headers);
  }
  const page =
    pathname === '/onlinePreview'
      ? preview(searchParams.get('url') ?? '')
      : PAGES[pathname.replace(/\/$/, '/index.html')];
  const [title, body] = page ?? ['找不到页面', '请返回后重试。'];
  return new Reply(
    `<!doctype html><html lang="zh-CN"><head><meta charset="utf-8" />
<meta name="viewport" content="width=device-width, initial-scale=1" /><link rel="icon" href="data:," /><title>${title}</title>
<style>body { font: 17px/1.7 sans-serif; margin: 20px; } button { font: inherit; padding: 8px 16px; }</style>
</head><body><h1>${title}</h1>${body}</body></html>`,
    { 'Content-Type': 'text/html; charset=utf-8' },
    page ? 200 : 404,
  );
}

import { Reply, refuse, type Feature } from './router.ts';

interface Camera {
  name: string;
  /** 1: the address of the video must be requested with `monitorPoint`. Otherwise, `htpurl` is the address. */
  accessPlatform: number;
  monitorPoint?: string;
  transmode?: string;
  htpurl?: string;
}

/** Returns a playlist that repeats the sample clip for two minutes, in place of a live stream. */
const playlist = (clip: string) => `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:3
#EXT-X-MAP:URI="${clip}"
${Array(40).fill(`#EXTINF:3,\n${clip}`).join('\n#EXT-X-DISCONTINUITY\n')}
#EXT-X-ENDLIST
`;

/** The cameras, which are the same in all schools. */
export const cameras: Feature = ({ campus, storage }, world) => {
  const asked = (name: string, monitorPoint: string, transmode?: string): Camera => ({
    name,
    accessPlatform: 1,
    monitorPoint,
    transmode,
  });
  const stored = (name: string, htpurl: string): Camera => ({ name, accessPlatform: 2, htpurl });
  const stream = (name: string) => `${world.url}/storage/live/${encodeURIComponent(name)}.m3u8`;
  const framed = (name: string) =>
    `${world.pagesUrl}/camera/index.html?clip=${world.url}/storage/clip/${encodeURIComponent(name)}.mp4`;

  const groups = [
    {
      name: '校门与围墙',
      children: [
        asked('南门入口', 'gate-south', '1'),
        stored('北门车辆通道', stream('北门车辆通道')),
        stored('东侧围墙', framed('东侧围墙')),
        asked('西门', 'gate-west'),
      ],
    },
    {
      name: '教学楼',
      children: [1, 2, 3, 4].flatMap((floor) =>
        ['东楼梯口', '西楼梯口'].map((place, index) => asked(`${floor}层${place}`, `teaching-${floor}-${index}`)),
      ),
    },
    { name: '食堂', children: [asked('后厨', 'canteen-kitchen'), asked('就餐大厅', 'canteen-hall'), stored('', '')] },
    { name: '操场', children: [asked('主席台', 'field-stand'), stored('器材室门口', stream('器材室门口'))] },
    { name: '地下车库', children: [] },
  ];
  const points = new Map(groups.flatMap(({ children }) => children).map((camera) => [camera.monitorPoint, camera]));

  campus.get('/v1/appapi/monitor/monitorvideo/getTree', ({ member }) => {
    if (!world.holds(member, 'monitoring:read')) throw refuse(1004, '您没有对应操作权限');
    return groups;
  });
  campus.get('/v1/appapi/monitor/monitorvideo/getPlayUrl', ({ query }) => {
    const camera = points.get(query['monitorPoint']);
    if (!camera || camera.monitorPoint === 'gate-west') throw refuse(500, '设备不在线');
    return stream(camera.name);
  });
  storage.get(
    '/live/:camera.m3u8',
    ({ params }) =>
      new Reply(playlist(`/storage/clip/${encodeURIComponent(params.camera)}.mp4`), {
        'Content-Type': 'application/vnd.apple.mpegurl',
      }),
  );
};

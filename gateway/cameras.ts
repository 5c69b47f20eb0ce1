/*
 * Lists the cameras in groups and answers requests for their video. The tree gives a camera either
 * a `monitorPoint`, which the app exchanges for an address in a second request, or a ready address
 * in `htpurl`. Stream addresses from both ways lead to the storage route, which answers with a
 * playlist built from the clip named after the camera.
 */
import { checkFields, refuse, Reply, type Feature } from './router.ts';

interface Camera {
  name: string;
  /** 1: the app requests the video's address with `monitorPoint`. Otherwise, `htpurl` is a video or web player. */
  accessPlatform: number;
  monitorPoint?: string;
  transmode?: string;
  htpurl?: string;
}

/** Returns a playlist in place of a live stream: two minutes of the sample clip. */
const playlist = (clip: string) => `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:3
#EXT-X-MAP:URI="${clip}"
${Array(40).fill(`#EXTINF:3,\n${clip}`).join('\n#EXT-X-DISCONTINUITY\n')}
#EXT-X-ENDLIST
`;

/** The cameras, which are the same in all schools. */
export const cameras: Feature = ({ campus, storage }, world) => {
  const cameraAtPoint = (name: string, monitorPoint: string, transmode?: string): Camera => ({
    name,
    accessPlatform: 1,
    monitorPoint,
    transmode,
  });
  const cameraWithUrl = (name: string, htpurl: string): Camera => ({ name, accessPlatform: 2, htpurl });
  // The name in this address comes back as `:camera` in the storage route below, which uses it to
  // pick the clip.
  const streamUrl = (name: string) => `${world.url}/storage/live/${encodeURIComponent(name)}.m3u8`;
  const playerUrl = (name: string) =>
    `${world.pagesUrl}/camera/index.html?clip=${world.url}/storage/clip/${encodeURIComponent(name)}.mp4`;

  // Points in the teaching building combine floor and staircase, so the west staircase on floor 3
  // is `teaching-3-1`. The tree also contains a camera without name and address, and a group
  // without cameras.
  const groups = [
    {
      name: '校门与围墙',
      children: [
        cameraAtPoint('南门入口', 'gate-south', '1'),
        cameraWithUrl('北门车辆通道', streamUrl('北门车辆通道')),
        cameraWithUrl('东侧围墙', playerUrl('东侧围墙')),
        cameraAtPoint('西门', 'gate-west'),
      ],
    },
    {
      name: '教学楼',
      children: [1, 2, 3, 4].flatMap((floor) =>
        ['东楼梯口', '西楼梯口'].map((place, index) =>
          cameraAtPoint(`${floor}层${place}`, `teaching-${floor}-${index}`),
        ),
      ),
    },
    {
      name: '食堂',
      children: [
        cameraAtPoint('后厨', 'canteen-kitchen'),
        cameraAtPoint('就餐大厅', 'canteen-hall'),
        cameraWithUrl('', ''),
      ],
    },
    {
      name: '操场',
      children: [cameraAtPoint('主席台', 'field-stand'), cameraWithUrl('器材室门口', streamUrl('器材室门口'))],
    },
    { name: '地下车库', children: [] },
  ];
  const points = new Map(groups.flatMap(({ children }) => children).map((camera) => [camera.monitorPoint, camera]));

  campus.get('/v1/appapi/monitor/monitorvideo/getTree', ({ member }) => {
    if (!world.hasPermission(member, 'monitoring:read')) throw refuse(1004, '您没有对应操作权限');
    return groups;
  });
  campus.get('/v1/appapi/monitor/monitorvideo/getPlayUrl', ({ query }) => {
    const camera = points.get(query['monitorPoint']);
    // The west gate is listed in the tree, but its video is refused like that of an unknown point.
    if (!camera || camera.monitorPoint === 'gate-west') throw refuse(500, '设备不在线');
    // The expected `transmode` is the one from the tree: '1' for `gate-south`, and an empty text
    // for cameras without one.
    checkFields(query, { transmode: camera.transmode ?? '' });
    return streamUrl(camera.name);
  });
  storage.get(
    '/live/:camera.m3u8',
    ({ params }) =>
      new Reply(playlist(`/storage/clip/${encodeURIComponent(params.camera)}.mp4`), {
        'Content-Type': 'application/vnd.apple.mpegurl',
      }),
  );
};

import { held, sent, withChanges, type Maintenance } from './entries';

const entry: Maintenance = {
  deviceId: '7',
  deviceName: '饮水机-YS-001-一楼',
  maintainDate: '2026-09-01',
  clean: ' 冲净',
  maintainDeviceNum: '02',
  fileUrls: ['http://store/a.png', 'http://store/b.png'],
  maintainer: '吴建平',
  checker: '陈志刚',
};
/** The entry as the service returns it after a save: with an id, and with its own formats. */
const stored = held({
  ...sent(entry),
  id: 'entry-1',
  cleanType: null,
  clean: '冲净',
  maintainDeviceNum: 2,
  maintainDate: new Date(2026, 8, 1).getTime(),
  fileUrls: { fileUrls: 'http://store/a.png,http://store/b.png' },
} as never);

it.each([
  ['isn’t doubled', [entry], 1],
  ['goes once the user has taken it out', [], 0],
  ['stays beside another that says the same', [entry, entry], 2],
])('what a lost try has left there %s', (_, mine, count) => {
  expect(withChanges([stored], { read: [], mine, tried: [[entry]] })).toHaveLength(count);
});

import { fromStored, toRequest, withChanges, type Maintenance } from './entries';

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
/** The same entry, loaded after a save. The service has added an id and changed the format of some fields. */
const stored = fromStored({
  ...toRequest(entry),
  id: 'entry-1',
  cleanType: null,
  clean: '冲净',
  maintainDeviceNum: 2,
  maintainDate: new Date(2026, 8, 1).getTime(),
  fileUrls: { fileUrls: 'http://store/a.png,http://store/b.png' },
} as never);

it.each([
  ['isn’t added again', [entry], 1],
  ['is removed if the user has deleted it', [], 0],
  ['stays next to another entry with the same content', [entry, entry], 2],
])('after a lost reply, the saved entry %s', (_, mine, count) => {
  expect(withChanges([stored], { original: [], mine, sentVersions: [[entry]] })).toHaveLength(count);
});

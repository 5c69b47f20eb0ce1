/*
 * Checks how flat replies, one for each place, are grouped into devices and then filtered by
 * condition.
 */
import { countsOf, devicesOf, onlyWith } from './things';

describe('devices of a school', () => {
  // Four replies give three devices. `lamp` occurs twice, and its first name wins. `camera` is
  // found by `deviceId`, which takes precedence over `id`.
  const devices = devicesOf([
    { id: 'lamp', name: '应急灯', areaId: '1', area: { name: '-1层' }, usingNumber: 4, exceptionNumber: 2 },
    { id: 'hose', name: '消防水带', areaId: '1', area: { name: '-1层' }, usingNumber: 1, expiredNumber: 3 },
    { id: 'lamp', name: '照明灯', usingNumber: '5', expiredNumber: 1 },
    { deviceId: 'camera', id: 'row-4', areaId: '2', area: {}, amountNumber: 9, faultNumber: 1 },
  ]);

  it('devices add up the counts of their places, and keep the order of the reply', () => {
    expect(devices.map(({ id, name, places }) => [id, name, ...places.map((place) => place.name)])).toEqual([
      ['lamp', '应急灯', '-1层', '-'],
      ['hose', '消防水带', '-1层'],
      ['camera', '未命名', '-'],
    ]);
    // For `lamp`, 4 and the string '5' must add up to 9, which fails if the counts are joined as
    // text.
    expect(devices.map(({ counts }) => counts)).toEqual([
      countsOf({ usingNumber: 9, exceptionNumber: 2, expiredNumber: 1 }),
      countsOf({ usingNumber: 1, expiredNumber: 3 }),
      countsOf({ amountNumber: 9, faultNumber: 1 }),
    ]);
  });

  // The second place of `lamp` has no `areaId`, hence `lamp undefined`. Its first place has no
  // expired items and is dropped.
  it.each([
    ['faulty', ['lamp 1', 'camera 2']],
    ['expired', ['lamp undefined', 'hose 1']],
  ] as const)('the list can be limited to places with %s items', (condition, found) => {
    const places = onlyWith(condition, devices).flatMap(({ id, places }) =>
      places.map(({ areaId }) => `${id} ${areaId}`),
    );
    expect(places).toEqual(found);
  });
});

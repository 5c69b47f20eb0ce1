/*
 * Answers a school's searches for devices and single units, and runs repairs through the shared
 * workflow. Both parts work on the units in `world`: a repair copies its device and area from a
 * unit when it is reported, and writes the unit's state back when it changes. Sample repairs and
 * expiry notices are added once at set-up, before the device routes are registered.
 */
import { search } from './query.ts';
import { refuse, type Feature, type Json } from './router.ts';
import { REPAIRS, sampleRecords } from './sample-records.ts';
import { acceptStep, dispatchStep, handleStep, isOpen, withAcceptance, workflow } from './workflow.ts';

/** A school's devices and their repairs. */
export const equipment: Feature = ({ equipment, equipmentOpen }, world) => {
  // Searches the units of all schools, so a caller that needs a unit of one school must compare
  // `domain` itself.
  const unitOf = (id: string) => world.units.find((unit) => unit.id === id);

  const repairs = workflow(equipment, world, {
    ...withAcceptance,
    path: 'repair',
    bundleId: 'equipment',
    permissionPrefix: 'equipment.record',
    noun: '设备报修',
    exportPath: 'export/school',
    ownFields: ({ equipmentId }, domain) => {
      const unit = unitOf(equipmentId);
      // An unknown id leaves `unit` undefined, so this one test refuses missing units as well as
      // those of another school.
      if (unit?.domain !== domain) throw refuse(400, '请选择报修设备');
      if (unit.state === 'SCRAPPED') throw refuse(409, '当前设备已报废，无法报修');
      // Relies on `onChange` below, which sets `REPAIRING` while a repair is open. An `EXPIRED`
      // unit passes both state tests and can be reported.
      if (unit.state === 'REPAIRING') throw refuse(409, '设备已上报故障');
      const { deviceId, device, areaId, area } = unit;
      return { equipmentId, deviceItem: unit, deviceId, device, areaId, area };
    },
    alwaysSent: ['shareable'],
    steps: {
      dispatch: dispatchStep('processRequire', 'shareable'),
      process: handleStep('amount', 'processImages'),
      accept: acceptStep('acceptResult', 'PASS', 'NOPASS', 'acceptDescription'),
    },
    onChange: (repair) => {
      const unit = unitOf(repair['equipmentId']);
      // Closing a repair puts the unit in `USING` whatever its state was before, and so allows the
      // next report.
      if (unit) unit.state = isOpen(repair) ? 'REPAIRING' : 'USING';
    },
  });
  sampleRecords(world, repairs, 'repair', REPAIRS);
  for (const { domain, device, code, area, expiredTime } of world.units.filter(({ state }) => state === 'EXPIRED')) {
    world.notify(
      world.members.filter((member) => member.domain === domain && member.role === 'repairer'),
      {
        title: '设备过期提醒',
        message: `${area.name}的${device.name}（${code}）已过期，请及时更换`,
        appBundleId: 'equipment_expire_remind',
        createTime: expiredTime ?? undefined,
      },
    );
  }

  equipment.post('/v1/device/search', ({ school, body }) =>
    search(
      world.devices.filter(({ domain }) => domain === school.id),
      body,
    ),
  );
  // Filters devices rather than units, so a device with five units in the area is listed once. The
  // comparison is by identity: units must refer to the objects in `world.devices`.
  equipmentOpen.post('/v1/device/:school/:area/list', ({ params }) =>
    world.devices.filter((device) => world.units.some((unit) => unit.device === device && unit.areaId === params.area)),
  );
  equipment.post('/v1/device/item/search', ({ school, body }) =>
    search(
      world.units.filter(({ domain }) => domain === school.id),
      body,
    ),
  );
  equipment.post('/v1/device/item/search/by/:device', ({ school, params, body }) =>
    search(
      world.units.filter(({ domain, deviceId }) => domain === school.id && deviceId === params.device),
      body,
    ),
  );

  /** Counts devices by kind and area, without scrapped devices. The filter `areaId` includes nested areas. */
  equipment.post('/v1/deviceArea/statistics/num', ({ school, query }) => {
    const within = world.area(query['areaId'] ?? '')?.fullName;
    const counts = new Map<string, Json>();
    for (const { domain, state, type, deviceId, device, areaId, area } of world.units) {
      if (domain !== school.id || state === 'SCRAPPED' || (query['type'] && type !== query['type'])) continue;
      // The added slashes keep names with a common start apart: for `A/B`, both `A/B/` and
      // `A/B/C/` match, but `A/B2/` doesn't.
      if (within && !`${world.area(areaId)?.fullName}/`.startsWith(`${within}/`)) continue;
      const key = `${deviceId} ${areaId}`;
      // Replaces the row of this device and area with one that counts one more, so three units
      // give a single row with `totalNum` 3.
      counts.set(key, { deviceId, areaId, area, device, totalNum: (counts.get(key)?.totalNum ?? 0) + 1 });
    }
    return [...counts.values()];
  });

  equipment.post('/v1/device/item/:id/readByIdentity', ({ params, school }) => {
    const unit = unitOf(params.id);
    // Only a unit of another school is refused; an unknown id returns undefined.
    if (unit && unit.domain !== school.id) throw refuse(1005, '没有此设备的权限');
    return unit;
  });
  equipment.post('/v1/device/item/:id/history', ({ params }) =>
    repairs
      .reports()
      .filter(({ equipmentId }) => equipmentId === params.id)
      .sort((a, b) => b.createTime - a.createTime)
      .map(repairs.toJson),
  );
  equipment.post('/v1/device/:id/project', ({ params }) => {
    const first = world.units.find(({ deviceId }) => deviceId === params.id);
    // Keeps the part of the unit's code before the first hyphen: `X7-001` becomes `X7-2023`.
    return first && { code: `${first.code.split('-')[0]}-2023`, device: first.device, configTime: first.configTime };
  });
  equipment.post('/v1/technicalsystem/:id/read', ({ params, school }) => {
    const unit = world.units.find(({ domain, device }) => domain === school.id && device.system === params.id);
    return (
      unit && { code: params.id, device: { ...unit.device, name: '校园一键报警系统' }, configTime: unit.configTime }
    );
  });

  // the counters on the home page of a school
  equipment.post('/equipment-app/v1/equipment/repair/getTodoNums', ({ school }) => repairs.counts(school.id));
};

/**
 * Gives sample parameters for the water safety pages, in one set for a dispatcher and one for a
 * principal.
 */
export const dispatcher: Record<string, object> = {
  WaterSafetyListPage: {},
  WaterSafetyAddPage: {},
  WaterSafetyEditPage: { id: 'water-4' },
  WaterSafetyEquipPage: {},
};
/**
 * An existing entry, which the principal opens with `view` set.
 */
const entry = { id: 'water-1-entry-1', deviceId: 'primary-device-5-1', deviceName: '饮水机-YS-001-一楼', fileUrls: [] };
export const principal: Record<string, object> = {
  WaterSafetyEditPage: { id: 'water-1' },
  WaterSafetyEquipPage: { data: entry, view: true },
};

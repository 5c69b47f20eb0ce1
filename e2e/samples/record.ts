/**
 * Gives sample parameters for the danger, repair and equipment pages, which share one place and
 * one device.
 */
const place = { id: 'primary-area-4', name: '102教室' };
const kind = { id: 'primary-device-5', name: '饮水机', model: 'YS-3G', type: 'OTHER' };
/**
 * One unit of `kind`, with the id 'primary-device-5-1'. It has no name or area, so the repair
 * form's sample adds both.
 */
const unit = { id: `${kind.id}-1`, code: 'YS-001', deviceId: kind.id, device: kind, type: kind.type, state: 'USING' };

export const records: Record<string, object> = {
  DangerReportPage: { area: place },
  DangerDetailPage: { id: 'danger-5' },
  DangerDetailQuickPage: { id: 'danger-1' },
  DangerHistoryPage: { id: 'danger-5' },
  RepairReportPage: { equipment: { ...unit, name: kind.name, area: place } },
  RepairDetailPage: { id: 'repair-5' },
  RepairDetailQuickPage: { id: 'repair-1' },
  RepairHistoryPage: { id: 'repair-5' },
  EquipmentCheckListPage: { data: kind },
  EquipmentDetailPage: { id: unit.id, equipment: unit, taskId: 'repair-1' },
};

interface LedgerSample {
  /** 0 for the current semester, 1 for the previous one. */
  semester: number;
  by: string;
  /** The number of entries. */
  count: number;
  reported: boolean;
  /** By default "WATERMAINTAIN". */
  type?: string;
  /** The end of the name. */
  title?: string;
}

/** The first ledger has the id "water-1". */
export const LEDGERS: readonly LedgerSample[] = [
  { semester: 4, by: 'primary-dispatcher', count: 5, reported: true },
  { semester: 3, by: 'primary-dispatcher', count: 4, reported: true },
  { semester: 2, by: 'primary-supervisor', count: 5, reported: true },
  { semester: 1, by: 'primary-dispatcher', count: 2, reported: false },
  { semester: 1, by: 'middle-supervisor', count: 3, reported: true },
  { semester: 0, by: 'primary-dispatcher', count: 0, reported: false, type: 'WATERTEST', title: '水质检测记录' },
];

const people = { maintainer: '吴建平', checker: '陈志刚', maintainerQuanlity: 'YES' };
const disinfection = { cleanType: '循环浸泡消毒', cleanInfo: '二氧化氯消毒液 100mg/L', clean: '内胆、水嘴清洗后冲净' };
const noDisinfection = { cleanType: '', cleanInfo: '', clean: '' };
const noReplacement = { maintainDeviceName: '', maintainDeviceCode: '', maintainDeviceNum: null, certificate: '' };

/**
 * A ledger contains the first `count` entries. `day` is 0 on the first day of the semester. `unit` is the index of the
 * water dispenser.
 */
export const MAINTENANCE = [
  { ...people, ...disinfection, ...noReplacement, day: 2, unit: 0 },
  {
    ...people,
    ...disinfection,
    day: 2,
    unit: 1,
    certificate: 'PP棉滤芯合格证',
    maintainDeviceName: 'PP棉滤芯',
    maintainDeviceCode: 'PPF-10',
    maintainDeviceNum: 2,
  },
  { ...people, ...disinfection, ...noReplacement, day: 3, unit: 2 },
  {
    ...people,
    ...noDisinfection,
    day: 45,
    unit: 3,
    certificate: '反渗透膜合格证',
    maintainDeviceName: '反渗透膜',
    maintainDeviceCode: 'RO-400G',
    maintainDeviceNum: 1,
  },
  { ...people, ...disinfection, ...noReplacement, day: 46, unit: 0, maintainerQuanlity: 'NO' },
];

import { formatDate } from '@angular/common';
import { changesOn } from '../../core/requests/changes';
import { isNumber, strUrlToList } from '../../core/texts/texts';
import type { TimeValue } from '../../core/texts/times';

/** What was done to one device on one day. */
export interface Maintenance {
  deviceId?: string;
  deviceName?: string;
  /** "2026-09-01" */
  maintainDate: string;
  cleanType?: string;
  /** Which disinfectant, how strong. */
  cleanInfo?: string;
  clean?: string;
  /** What was replaced. */
  maintainDeviceName?: string;
  maintainDeviceCode?: string;
  /** Digits. */
  maintainDeviceNum?: string;
  /** Photos of its certificate. */
  fileUrls: readonly string[];
  /** Whether who replaced it holds a valid health certificate. */
  maintainerQuanlity?: string;
  maintainer?: string;
  checker?: string;
}

export type Entries = readonly Maintenance[];

/** The service has its own forms of some fields. */
export interface StoredMaintenance extends Omit<Maintenance, 'maintainDate' | 'maintainDeviceNum' | 'fileUrls'> {
  maintainDate?: TimeValue;
  maintainDeviceNum?: number;
  fileUrls?: { fileUrls?: string };
}

export function held({ maintainDate, maintainDeviceNum, fileUrls, ...entry }: StoredMaintenance): Maintenance {
  return {
    ...entry,
    maintainDate: maintainDate ? formatDate(maintainDate, 'yyyy-MM-dd', 'en') : '',
    maintainDeviceNum: `${maintainDeviceNum ?? ''}`,
    fileUrls: strUrlToList(fileUrls?.fileUrls),
  };
}

export function sent(entry: Maintenance) {
  const { deviceId, deviceName, maintainDate, maintainDeviceNum, fileUrls, maintainer, checker } = entry;
  const { cleanType = '', cleanInfo = '', clean = '', maintainDeviceName = '', maintainDeviceCode = '' } = entry;
  return {
    deviceId,
    deviceName,
    maintainer,
    checker,
    cleanType,
    cleanInfo,
    clean,
    maintainDeviceName,
    maintainDeviceCode,
    maintainerQuanlity: entry.maintainerQuanlity ?? '',
    maintainDeviceNum: isNumber(maintainDeviceNum) ? parseInt(maintainDeviceNum!, 10) : null,
    // Two blanks: so the service reads it.
    maintainDate: maintainDate && `${maintainDate}  00:00:00`,
    fileUrls: fileUrls.join(','),
  };
}

/** What the user has made of the entries that were `read`; earlier versions were `tried`, and may have arrived. */
export interface Changes {
  read: Entries;
  mine: Entries;
  tried: readonly Entries[];
}

/** The entries that are there `now`, with the changes of the user. */
export function withChanges(now: Entries, { read, mine, tried }: Changes): Entries {
  const known = new Map([...told(now), ...told(mine)]);
  const keys = (entries: Entries) => new Map([...told(entries).keys()].map((key) => [key, true]));
  const changed = changesOn(keys(now), { read: keys(read), mine: keys(mine), tried: tried.map(keys) });
  return [...changed.keys()].map((key) => known.get(key)!);
}

/** Whether all that `some` say is said there, in whatever order and whatever else is. */
export function include(there: Entries, some: Entries): boolean {
  const said = told(there);
  return [...told(some).keys()].every((key) => said.has(key));
}

export const saySame = (one: Entries, other: Entries) => include(one, other) && include(other, one);

/** By what they say, since their ids change whenever they are sent; a second one that says the same is another. */
function told(entries: Entries): Map<string, Maintenance> {
  const told = new Map<string, Maintenance>();
  for (const entry of entries) {
    let key = Object.values(sent(entry))
      .map((value) => `${value ?? ''}`.trim())
      .join('\n');
    while (told.has(key)) key += '+';
    told.set(key, entry);
  }
  return told;
}

import { formatDate } from '@angular/common';
import { mergeChanges } from '../../core/requests/merge-changes';
import { isNumber, strUrlToList } from '../../core/texts/texts';
import type { TimeValue } from '../../core/texts/times';

/** The maintenance of one device on one day. */
export interface Maintenance {
  deviceId?: string;
  deviceName?: string;
  /** Such as "2026-09-01". */
  maintainDate: string;
  cleanType?: string;
  /** The disinfectant and its concentration. */
  cleanInfo?: string;
  clean?: string;
  /** The part that was replaced. */
  maintainDeviceName?: string;
  maintainDeviceCode?: string;
  /** The number of replaced parts, as digits. */
  maintainDeviceNum?: string;
  /** Photos of the part's certificate. */
  fileUrls: readonly string[];
  /** "YES" if the person who replaced the part has a valid health certificate. */
  maintainerQuanlity?: string;
  maintainer?: string;
  checker?: string;
}

export type Entries = readonly Maintenance[];

/** An entry from the service. Some fields have other formats. */
export interface StoredMaintenance extends Omit<Maintenance, 'maintainDate' | 'maintainDeviceNum' | 'fileUrls'> {
  maintainDate?: TimeValue;
  maintainDeviceNum?: number;
  fileUrls?: { fileUrls?: string };
}

export function fromStored({ maintainDate, maintainDeviceNum, fileUrls, ...entry }: StoredMaintenance): Maintenance {
  return {
    ...entry,
    maintainDate: maintainDate ? formatDate(maintainDate, 'yyyy-MM-dd', 'en') : '',
    maintainDeviceNum: `${maintainDeviceNum ?? ''}`,
    fileUrls: strUrlToList(fileUrls?.fileUrls),
  };
}

export function toRequest(entry: Maintenance) {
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
    // The service expects two spaces.
    maintainDate: maintainDate && `${maintainDate}  00:00:00`,
    fileUrls: fileUrls.join(','),
  };
}

/** The user's changes to the entries of a record. */
export interface Changes {
  /** The entries before the changes. */
  original: Entries;
  /** The entries after the changes. */
  mine: Entries;
  /** The versions sent so far. The service may have stored any of them. */
  sentVersions: readonly Entries[];
}

/** Applies the user's changes to the stored entries (`now`). */
export function withChanges(now: Entries, { original, mine, sentVersions }: Changes): Entries {
  const known = new Map([...byContent(now), ...byContent(mine)]);
  const keys = (entries: Entries) => new Map([...byContent(entries).keys()].map((key) => [key, true]));
  const changed = mergeChanges(keys(now), {
    original: keys(original),
    mine: keys(mine),
    sentVersions: sentVersions.map(keys),
  });
  return [...changed.keys()].map((key) => known.get(key)!);
}

export function containsAll(all: Entries, some: Entries): boolean {
  const contents = byContent(all);
  return [...byContent(some).keys()].every((key) => contents.has(key));
}

export const haveSameContent = (one: Entries, other: Entries) => containsAll(one, other) && containsAll(other, one);

/** Uses the content as the key, because ids change with each save. A "+" keeps the keys of equal entries apart. */
function byContent(entries: Entries): Map<string, Maintenance> {
  const result = new Map<string, Maintenance>();
  for (const entry of entries) {
    let key = Object.values(toRequest(entry))
      .map((value) => `${value ?? ''}`.trim())
      .join('\n');
    while (result.has(key)) key += '+';
    result.set(key, entry);
  }
  return result;
}

/*
 * Combines the right to release patrols with two ways to the release page: directly, or with the
 * area from a scan. `releasing` calls `inject`, so it needs an injection context, such as a field
 * initializer.
 */
import { inject } from '@angular/core';
import { grantedRights } from '../../../core/account/rights';
import { NavService } from '../../../core/navigation/nav.service';
import { ReportScanService } from '../../../core/scan/report-scan.service';
import type { SchoolArea } from '../../../core/school/school-area';

export function releasing() {
  const nav = inject(NavService);
  const scanner = inject(ReportScanService);
  const rights = grantedRights(() => 'patrol', ['create']);

  const release = (area?: SchoolArea) => nav.push('PatrolReleasePage', { area });
  return {
    allowed: () => rights().has('create'),
    release: () => release(),
    async scan(): Promise<void> {
      const about = await scanner.scan('PATROL');
      // A scan without a result, or with one that has no area, opens nothing.
      if (about && 'area' in about) await release(about.area);
    },
  };
}

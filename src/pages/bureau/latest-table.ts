import { computed, inject, type Signal } from '@angular/core';
import { loaded } from '../../components/page/loaded';
import { whenChanged } from '../../core/requests/record-changes';
import { BureauService, type CheckLedger } from './bureau.service';

/** Returns the stored version of `opened`, the table with which the page was opened. Colleagues may have changed it. */
export function latestTable(opened: () => CheckLedger): Signal<CheckLedger> {
  const bureau = inject(BureauService);
  const table = loaded(
    () => opened().id,
    (id) => bureau.readTable(id),
  );
  whenChanged(
    () => 'bureau',
    () => void table.reload(),
  );
  return computed(() => table.data() ?? opened());
}

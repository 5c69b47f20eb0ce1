/*
 * Ties the leave on a detail page to the events that make it stale: a tapped notification and a
 * change under `leaveApro` both reload the `Loaded` object that the caller receives.
 */
import { inject } from '@angular/core';
import { closeWhenRefused, loaded, type Loaded } from '../../components/page/loaded';
import { whenNotificationTapped } from '../../core/navigation/page';
import { whenChanged } from '../../core/requests/record-changes';
import { LeaveService, type LeaveDetail } from './leave.service';

/** Loads the leave of a detail page, and reloads it after changes. */
export function openedLeave(id: () => string): Loaded<LeaveDetail> {
  // Call this function in an injection context, such as a field initializer, since `inject` throws
  // elsewhere.
  const service = inject(LeaveService);
  const opened = loaded(id, (one) => service.read(one));
  closeWhenRefused(opened);
  whenNotificationTapped(() => void opened.reload());
  whenChanged(
    () => 'leaveApro',
    () => void opened.reload(),
  );
  return opened;
}

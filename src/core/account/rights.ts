import { effect, inject, linkedSignal, signal, type Signal } from '@angular/core';
import { idle } from '../device/idle';
import { ProfileService } from '../profile.service';
import { AccountService } from './account.service';

/**
 * Returns the actions that the user may take on a module's records:
 * `rights = grantedRights(() => 'danger', ['create'])`, then `rights().has('create')`. Asks the platform again whenever
 * another relation is selected.
 */
export function grantedRights<A extends string>(
  module: () => string,
  actions: readonly A[] | (() => readonly A[]),
): Signal<ReadonlySet<A>> {
  const account = inject(AccountService);
  const profile = inject(ProfileService);
  const granted = signal<ReadonlySet<A>>(new Set());
  effect(() => {
    const relation = profile.currentRet();
    const name = module();
    const wanted = typeof actions === 'function' ? actions() : actions;
    granted.set(new Set());
    // The page renders first, because requests would delay it on a slow phone.
    void idle(200).then(() => {
      for (const action of wanted) {
        void account.validatePermission(`${name}:${action}`).then((yes) => {
          if (yes && relation === profile.currentRet()) granted.update((held) => new Set([...held, action]));
        });
      }
    });
  });
  return granted.asReadonly();
}

/**
 * Whether the user has one of the permissions in `codes`. True if `codes` returns undefined. Until the platform
 * replies, the value comes from the permissions that are already loaded, because some pages need it for their first
 * view.
 */
export function hasAnyRight(codes: () => readonly string[] | undefined): Signal<boolean> {
  const account = inject(AccountService);
  const profile = inject(ProfileService);
  const hasRight = linkedSignal(() => codes()?.some((code) => profile.checkPermission(code)) ?? true);
  effect(() => {
    const relation = profile.currentRet();
    const wanted = codes();
    if (!wanted) return;
    void account.validatePermission(wanted.join()).then((yes) => {
      if (relation === profile.currentRet()) hasRight.set(yes);
    });
  });
  return hasRight.asReadonly();
}

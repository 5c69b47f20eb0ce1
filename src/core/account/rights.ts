import { effect, inject, linkedSignal, signal, type Signal } from '@angular/core';
import { idle } from '../device/idle';
import { ProfileService } from '../profile.service';
import { AccountService } from './account.service';

/**
 * What the user may do with the records of a module, as the platform answers: `rights = grantedRights(() => 'danger',
 * ['create'])`, then `rights().has('create')`. Asked again whenever another relation becomes current.
 */
export function grantedRights<A extends string>(
  module: () => string,
  actions: readonly A[] | (() => readonly A[]),
): Signal<ReadonlySet<A>> {
  const account = inject(AccountService);
  const profile = inject(ProfileService);
  const granted = signal<ReadonlySet<A>>(new Set());
  effect(() => {
    const [relation, name] = [profile.currentRet(), module()];
    const wanted = typeof actions === 'function' ? actions() : actions;
    granted.set(new Set());
    // The page is drawn first: on a slow phone each request holds it up.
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
 * Whether the user holds one of several rights, or none is asked for. It decides what a page shows first, so what the
 * sign-in has told counts until the platform answers.
 */
export function holdsOneOf(codes: () => readonly string[] | undefined): Signal<boolean> {
  const account = inject(AccountService);
  const profile = inject(ProfileService);
  const holds = linkedSignal(() => codes()?.some((code) => profile.checkPermission(code)) ?? true);
  effect(() => {
    const [relation, wanted] = [profile.currentRet(), codes()];
    if (!wanted) return;
    void account.validatePermission(wanted.join()).then((yes) => {
      if (relation === profile.currentRet()) holds.set(yes);
    });
  });
  return holds.asReadonly();
}

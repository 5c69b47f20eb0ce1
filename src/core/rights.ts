import { effect, inject, signal, type Signal } from '@angular/core';
import { AccountService } from './account.service';
import { idle } from './idle';
import { ProfileService } from './profile.service';

/**
 * What the user may do with the records of a module, as the platform answers: `rights = grantedRights(() => 'danger',
 * ['create'])`, then `rights().has('create')`. Asked again whenever another relation becomes current.
 */
export function grantedRights<A extends string>(module: () => string, actions: readonly A[]): Signal<ReadonlySet<A>> {
  const account = inject(AccountService);
  const profile = inject(ProfileService);
  const granted = signal<ReadonlySet<A>>(new Set());
  effect(() => {
    const [relation, name] = [profile.currentRet(), module()];
    granted.set(new Set());
    // The page is drawn first: on a slow phone each request holds it up.
    void idle(200).then(() => {
      for (const action of actions) {
        void account.validatePermission(`${name}:${action}`).then((yes) => {
          if (yes && relation === profile.currentRet()) granted.update((held) => new Set([...held, action]));
        });
      }
    });
  });
  return granted.asReadonly();
}

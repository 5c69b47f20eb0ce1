import { Injectable, effect, inject, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { NavService } from './nav.service';

type Part = () => Promise<unknown>;
type Names = readonly (string | null | undefined)[];

/** What nearly every page is made of, or asks with. */
const PARTS: readonly Part[] = [
  () => import('../dialogs/dialog-controllers'),
  () => import('@ionic/core/components/ion-modal.js'),
  () => import('@ionic/core/components/ion-action-sheet.js'),
  () => import('@ionic/core/components/ion-alert.js'),
];

/**
 * Loads what will probably be opened next, one piece after the other while the phone has nothing else to do: after a
 * tap the page only has to be drawn.
 */
@Injectable({ providedIn: 'root' })
export class LoadAhead {
  private readonly nav = inject(NavService);
  private readonly loaded = new Set<Part>();
  private wanted: readonly Part[] = [];
  private working = false;

  /** The likeliest page first. Names that aren't built are passed over. */
  expect(names: Names): void {
    if (!names.length) return;
    const pages = names.flatMap((name) => (name && this.nav.loaderOf(name)) || []);
    this.wanted = [...PARTS, ...pages, ...this.wanted];
    if (!this.working) void this.work();
  }

  private async work(): Promise<void> {
    this.working = true;
    // What has just been opened slides in first.
    await new Promise((resolve) => setTimeout(resolve, 400));
    for (let next; (next = this.wanted.find((part) => !this.loaded.has(part)));) {
      await idle();
      this.loaded.add(next);
      // What is lost here is asked for again when it is opened.
      await next().catch(() => undefined);
    }
    this.wanted = [];
    this.working = false;
  }
}

/** Tells which pages can be opened from here, as soon as that is known. */
export function leadsTo(names: () => Names): void {
  const ahead = inject(LoadAhead);
  effect(() => {
    const known = names();
    untracked(() => ahead.expect(known));
  });
}

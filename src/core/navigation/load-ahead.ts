import { Injectable, effect, inject, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { NavService } from './nav.service';

type Part = () => Promise<unknown>;
type Names = readonly (string | null | undefined)[];

/** Modules that most pages need. */
const PARTS: readonly Part[] = [
  () => import('../dialogs/dialog-controllers'),
  () => import('@ionic/core/components/ion-modal.js'),
  () => import('@ionic/core/components/ion-action-sheet.js'),
  () => import('@ionic/core/components/ion-alert.js'),
];

/**
 * Preloads the pages that the user will probably open next, one after the other while the phone is idle. After a tap,
 * such a page only has to be rendered.
 */
@Injectable({ providedIn: 'root' })
export class LoadAhead {
  private readonly nav = inject(NavService);
  private readonly loaded = new Set<Part>();
  private wanted: readonly Part[] = [];
  private working = false;

  /** Preloads these pages, the likeliest first. Ignores unknown names. */
  preload(names: Names): void {
    if (!names.length) return;
    const pages = names.flatMap((name) => (name && this.nav.loaderOf(name)) || []);
    this.wanted = [...PARTS, ...pages, ...this.wanted];
    if (!this.working) void this.work();
  }

  private async work(): Promise<void> {
    this.working = true;
    // Waits until a page that was just opened has slid in.
    await new Promise((resolve) => setTimeout(resolve, 400));
    for (let next; (next = this.wanted.find((part) => !this.loaded.has(part)));) {
      await idle();
      this.loaded.add(next);
      // A failure here is harmless: opening the page loads the module again.
      await next().catch(() => undefined);
    }
    this.wanted = [];
    this.working = false;
  }
}

/** Preloads the pages that can be opened from this page or component. Repeats this whenever `names` changes. */
export function preloadPages(names: () => Names): void {
  const ahead = inject(LoadAhead);
  effect(() => {
    const known = names();
    untracked(() => ahead.preload(known));
  });
}

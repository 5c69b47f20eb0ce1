import { Injectable, effect, inject, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { NavService } from './nav.service';

type Loader = () => Promise<unknown>;
type Names = readonly (string | null | undefined)[];

const COMMON_MODULES: readonly Loader[] = [
  () => import('../dialogs/dialog-controllers'),
  () => import('@ionic/core/components/ion-modal.js'),
  () => import('@ionic/core/components/ion-action-sheet.js'),
  () => import('@ionic/core/components/ion-alert.js'),
];

/** Loads the code of the pages that the user will probably open next, while the phone is idle. */
@Injectable({ providedIn: 'root' })
export class LoadAhead {
  private readonly nav = inject(NavService);
  private readonly loaded = new Set<Loader>();
  private queue: readonly Loader[] = [];
  private isLoading = false;

  /** Ignores unknown names. */
  preload(names: Names): void {
    if (!names.length) return;
    const pages = names.flatMap((name) => (name && this.nav.loaderOf(name)) || []);
    this.queue = [...COMMON_MODULES, ...pages, ...this.queue];
    if (!this.isLoading) void this.loadQueue();
  }

  private async loadQueue(): Promise<void> {
    this.isLoading = true;
    // Waits until a page that was just opened has slid in.
    await new Promise((resolve) => setTimeout(resolve, 400));
    for (let next; (next = this.queue.find((load) => !this.loaded.has(load)));) {
      await idle();
      this.loaded.add(next);
      // A failure here is harmless: opening the page loads the module again.
      await next().catch(() => undefined);
    }
    this.queue = [];
    this.isLoading = false;
  }
}

/** Preloads these pages, also when `names` changes. */
export function preloadPages(names: () => Names): void {
  const ahead = inject(LoadAhead);
  effect(() => {
    const current = names();
    untracked(() => ahead.preload(current));
  });
}

import {
  DestroyRef,
  Injector,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
  type Signal,
  type WritableSignal,
} from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import type { Uploader } from '../../core/files/storage';
import { Page, beforeSending } from '../../core/navigation/page';

/** Uploads that requests of the page must wait for. */
export interface PendingUploads {
  running(): boolean;
  failed(): boolean;
}

/** One file of a form, stored or to be uploaded. */
export class Upload<T> implements PendingUploads {
  readonly running = signal(false);
  readonly failed = signal(false);
  /** Progress in percent. */
  readonly progress = signal(0);
  /** The stored file, such as its URL; undefined until it is uploaded. */
  readonly uploaded: Signal<T | undefined>;
  /** Uploads the file, or tries again after a failure. Returns false if nothing was stored. */
  readonly send: () => Promise<boolean>;
  readonly stop: () => void;

  constructor(
    from: { uploaded: T } | Uploader<T>,
    /** The local file, for the preview. */
    readonly file?: File,
  ) {
    const uploaded = signal(typeof from === 'function' ? undefined : from.uploaded);
    this.uploaded = uploaded;
    const stopped = new AbortController();
    this.stop = () => stopped.abort();
    this.send = async () => {
      if (this.running() || typeof from !== 'function') return false;
      this.running.set(true);
      this.failed.set(false);
      try {
        // At most 99%, because the file isn't stored yet.
        uploaded.set(await from((share) => this.progress.set(Math.floor(share * 99)), stopped.signal));
      } catch (error) {
        console.debug('upload:', error);
        this.failed.set(true);
      }
      this.running.set(false);
      return !this.failed();
    };
  }
}

export type Uploads<T> = WritableSignal<readonly Upload<T>[]>;

export function uploadedValues<T>(uploads: readonly Upload<T>[]): T[] {
  return uploads.flatMap((one) => one.uploaded() ?? []);
}

/**
 * Returns the uploads of a form field. Finished uploads are added to the field's value. Requests of the page wait for
 * the others.
 */
export function uploadsFor<T>(value: () => readonly T[], change: (value: readonly T[]) => void): Uploads<T> {
  const haveSameItems = (one: readonly T[], other: readonly T[]) =>
    one.length === other.length && one.every((each, index) => each === other[index]);
  const uploads = linkedSignal<readonly T[], readonly Upload<T>[]>({
    source: value,
    computation: (values, previous) =>
      untracked(() => {
        const held = previous?.value ?? [];
        if (haveSameItems(values, uploadedValues(held))) return held;
        return [
          ...values.map((uploaded) => new Upload({ uploaded })),
          ...held.filter(({ uploaded }) => uploaded() === undefined),
        ];
      }),
  });
  const publish = () => {
    const values = uploadedValues(uploads());
    if (!haveSameItems(values, untracked(value))) change(values);
  };
  effect(publish);
  waitForUploads(uploads);
  beforeSending(async () => {
    publish();
    return true;
  });
  return uploads;
}

/**
 * Makes each `action` with a cover wait for these uploads. If an upload has failed, nothing is sent, and `showFailed`
 * receives the upload.
 */
export function waitForUploads<S extends PendingUploads>(
  all: () => readonly S[],
  showFailed?: (failed: S) => void,
): void {
  const util = inject(UtilService);
  const injector = inject(Injector);
  const destroyed = inject(DestroyRef);
  const page = inject(Page, { optional: true });
  const running = () => all().some((one) => one.running());
  // Chosen files and recordings count as input, too.
  effect(() => {
    if (all().some((one) => one.running() || one.failed())) page?.hasInput.set(true);
  });

  beforeSending(async () => {
    if (running()) {
      const uncover = util.presentLoading('上传中');
      await new Promise<void>((resolve) => {
        destroyed.onDestroy(resolve);
        const watch = effect(
          () => {
            if (running()) return;
            watch.destroy();
            resolve();
          },
          { injector },
        );
      });
      uncover();
    }
    const failed = all().find((one) => one.failed());
    if (!failed) return true;
    util.presentToast('有附件未上传成功，请重试或删除');
    showFailed?.(failed);
    return false;
  });
}

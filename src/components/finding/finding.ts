import { computed, signal } from '@angular/core';
import type { Place } from '../../core/equipment.service';
import { Upload, arrivedOf, type Sending, type Uploads } from '../uploads';
import type { VoiceNote } from '../voice/audio-record.component';

/** What a finding says, as far as it has arrived. */
export interface Found {
  text: string;
  images: readonly string[];
  voice?: VoiceNote;
  area?: Place;
}

/** What `app-finding` asks for, beside a text and pictures. */
export interface FindingForm {
  /** What becomes of the finding. */
  record?: '安全隐患' | '设备报修';
  placeholder: string;
  voice?: boolean;
  area?: boolean;
}

/**
 * What was found at one item, or remarked on it. It lives with its item, so that a photo goes on uploading when the
 * item is folded, left or searched away; `sendAfter` lets whoever sends findings wait for them.
 */
export class Finding implements Sending {
  readonly text = signal('');
  readonly photos: Uploads<string> = signal([]);
  readonly voice: Uploads<VoiceNote> = signal([]);
  readonly area = signal<Place | undefined>(undefined);
  readonly running = computed(() => this.uploads().some(({ running }) => running()));
  readonly failed = computed(() => this.uploads().some(({ failed }) => failed()));
  /** Set to true, it brings itself into sight. */
  readonly wanted = signal(false);

  constructor({ text = '', images = [], voice, area }: Partial<Found> = {}) {
    this.text.set(text);
    this.photos.set(images.map((arrived) => new Upload({ arrived })));
    if (voice) this.voice.set([new Upload({ arrived: voice })]);
    this.area.set(area);
  }

  found(): Found {
    const [voice] = arrivedOf(this.voice());
    return { text: this.text(), images: arrivedOf(this.photos()), voice, area: this.area() };
  }

  /** Another one with the same content. What is on its way arrives in both. */
  copy(): Finding {
    const copy = new Finding({ text: this.text(), area: this.area() });
    copy.photos.set(this.photos());
    copy.voice.set(this.voice());
    return copy;
  }

  private uploads(): readonly Upload<unknown>[] {
    return [...this.photos(), ...this.voice()];
  }
}

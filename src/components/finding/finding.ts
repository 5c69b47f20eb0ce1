import { signal, type WritableSignal } from '@angular/core';
import type { Place } from '../../core/school/equipment.service';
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
  /** What is said when there is no text; without it a finding needs none. */
  missing?: string;
  voice?: boolean;
  area?: boolean;
}

/**
 * What was found at one item, or remarked on it. It lives with its item, so that a photo goes on uploading when the
 * item is folded, left or searched away; `sendAfter` lets whoever sends findings wait for them.
 */
export class Finding implements Sending {
  readonly text: WritableSignal<string>;
  readonly photos: Uploads<string>;
  readonly voice: Uploads<VoiceNote>;
  readonly area: WritableSignal<Place | undefined>;
  /** Set, it brings itself into sight: "new" quietly, true as one that lacks something. */
  readonly wanted = signal<boolean | 'new'>(false);

  constructor({ text = '', images = [], voice, area }: Partial<Found> = {}) {
    this.text = signal(text);
    this.photos = signal(images.map((arrived) => new Upload({ arrived })));
    this.voice = signal(voice ? [new Upload({ arrived: voice })] : []);
    this.area = signal(area);
  }

  running(): boolean {
    return this.uploads().some(({ running }) => running());
  }

  failed(): boolean {
    return this.uploads().some(({ failed }) => failed());
  }

  /** Nothing was entered. */
  empty(): boolean {
    return !this.text() && !this.uploads().length && !this.area();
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

/** What a finding still needs before it can be sent. */
export function lackOf(finding: Finding | undefined, { missing, area }: FindingForm): string | undefined {
  if (missing && !finding?.text()) return missing;
  return area && !finding?.area() ? '请选择隐患区域' : undefined;
}

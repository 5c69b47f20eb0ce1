import { signal, type WritableSignal } from '@angular/core';
import type { Place } from '../../core/school/equipment.service';
import { Upload, uploadedValues, type PendingUploads, type Uploads } from '../uploads';
import type { VoiceNote } from '../voice/audio-record.component';

/** The content of a finding, without unfinished uploads. */
export interface FindingContent {
  text: string;
  images: readonly string[];
  voice?: VoiceNote;
  area?: Place;
}

/** The settings of an `app-finding`. `voice` and `area` each add a field. */
export interface FindingForm {
  /** The kind of record that is created from the finding. */
  record?: '安全隐患' | '设备报修';
  placeholder: string;
  /** The message if the text is missing. Without a message, the text is optional. */
  missing?: string;
  voice?: boolean;
  area?: boolean;
}

/**
 * A problem or a remark from a patrol or an inspection. Uploads continue while `app-finding` isn't rendered, so the
 * page must call `waitForUploads`.
 */
export class Finding implements PendingUploads {
  readonly text: WritableSignal<string>;
  readonly photos: Uploads<string>;
  readonly voice: Uploads<VoiceNote>;
  readonly area: WritableSignal<Place | undefined>;
  /** Set this to scroll the finding into view. With true, the finding is also highlighted. */
  readonly scrollRequest = signal<boolean | 'new'>(false);

  constructor({ text = '', images = [], voice, area }: Partial<FindingContent> = {}) {
    this.text = signal(text);
    this.photos = signal(images.map((uploaded) => new Upload({ uploaded })));
    this.voice = signal(voice ? [new Upload({ uploaded: voice })] : []);
    this.area = signal(area);
  }

  running(): boolean {
    return this.uploads().some(({ running }) => running());
  }

  failed(): boolean {
    return this.uploads().some(({ failed }) => failed());
  }

  empty(): boolean {
    return !this.text() && !this.uploads().length && !this.area();
  }

  content(): FindingContent {
    const [voice] = uploadedValues(this.voice());
    return { text: this.text(), images: uploadedValues(this.photos()), voice, area: this.area() };
  }

  /** The copy shares all uploads, even unfinished ones. */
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

export function missingInput(finding: Finding | undefined, { missing, area }: FindingForm): string | undefined {
  if (missing && !finding?.text()) return missing;
  return area && !finding?.area() ? '请选择隐患区域' : undefined;
}

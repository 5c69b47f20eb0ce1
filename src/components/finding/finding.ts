import { signal, type WritableSignal } from '@angular/core';
import { mergeChanges } from '../../core/requests/merge-changes';
import type { Place } from '../../core/school/equipment.service';
import { Upload, uploadedValues, type PendingUploads, type Uploads } from '../media/uploads';
import type { VoiceNote } from '../voice/audio-record.component';

/** The content of a finding, without unfinished uploads. */
export interface FindingContent {
  text: string;
  images: readonly string[];
  voice?: VoiceNote;
  area?: Place;
}

const textParts = (text = '') => text.split('；').flatMap((part) => part.trim() || []);
/** Returns everything that a finding contains, to find out what is new. */
const partsOf = ({ text, images = [], voice, area }: Partial<FindingContent>) =>
  [...textParts(text), ...images, voice?.url, area?.id].filter((part) => part !== undefined);

/**
 * Merges the texts of two people with `mergeChanges`, part by part. "；" separates the parts. `now` is the stored text,
 * and `original` the text that the user last read.
 */
export function mergeTexts(now: string, { original = '', mine }: { original?: string; mine: string }): string {
  if (now.trim() === original.trim()) return mine;
  if (mine.trim() === original.trim()) return now;
  const entries = (text: string) => new Map(textParts(text).map((part) => [part, part]));
  return [...mergeChanges(entries(now), { original: entries(original), mine: entries(mine) }).keys()].join('；');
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

  /** Whether this finding of a colleague contains anything that the user hasn't read in `original`. */
  hasNews(original: Partial<FindingContent>): boolean {
    const read = partsOf(original);
    return partsOf(this.content()).some((part) => !read.includes(part));
  }

  /**
   * Adds what a colleague has stored since the user read `original`. The text may become longer than the form allows. If
   * both have recorded a voice note or selected an area, only the user's own is kept.
   */
  merge(stored: Finding, original: Partial<FindingContent>): void {
    const mine = this.content();
    const theirs = stored.content();
    const read = partsOf(original);
    const own = partsOf(mine);
    const isNew = (part = '') => !!part && !read.includes(part) && !own.includes(part);
    const hasOwnVoice = this.voice().some(({ uploaded }) => !read.includes(uploaded()?.url ?? ''));
    this.text.set(mergeTexts(theirs.text, { original: original.text, mine: mine.text }));
    this.photos.update((photos) => [...photos, ...stored.photos().filter(({ uploaded }) => isNew(uploaded()))]);
    if (isNew(theirs.voice?.url) && !hasOwnVoice) this.voice.set(stored.voice());
    if (isNew(theirs.area?.id) && (!mine.area || read.includes(mine.area.id))) this.area.set(theirs.area);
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

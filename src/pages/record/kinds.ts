import { DANGER } from './danger';
import type { RecordKind } from './record-kind';
import { REPAIR } from './repair';

const KINDS = { danger: DANGER, repair: REPAIR };

/** Each page serves every kind; the list of pages says which one a name stands for. */
export function kindOf(name: keyof typeof KINDS): RecordKind {
  return KINDS[name];
}

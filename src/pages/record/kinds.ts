import { DANGER } from './danger';
import { DISPUTE } from './dispute';
import type { RecordKind } from './record-kind';
import { REPAIR } from './repair';

const KINDS = { danger: DANGER, repair: REPAIR, dispute: DISPUTE };

/** Each page serves every kind; the list of pages says which one a name stands for. */
export function kindOf(name: keyof typeof KINDS): RecordKind {
  return KINDS[name];
}

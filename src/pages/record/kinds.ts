/*
 * Maps the kind names that pages receive as inputs to their settings, through `kindOf`.
 */
import { DANGER } from './danger';
import { DISPUTE } from './dispute';
import type { RecordKind } from './record-kind';
import { REPAIR } from './repair';

const KINDS = { danger: DANGER, repair: REPAIR, dispute: DISPUTE };

export function kindOf(name: keyof typeof KINDS): RecordKind {
  return KINDS[name];
}

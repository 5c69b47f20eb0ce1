/*
 * Turns the short name of a record kind into its full description; a new kind has to be added to
 * `KINDS`.
 */
import { DRILL } from './drill';
import { MEETING } from './meeting';
import type { SafetyKind } from './safety-kind';
import { TRAINING } from './training';
import { WORK } from './work';

const KINDS = { meeting: MEETING, work: WORK, training: TRAINING, drill: DRILL };

export type KindName = keyof typeof KINDS;

export function kindOf(name: KindName): SafetyKind {
  return KINDS[name];
}

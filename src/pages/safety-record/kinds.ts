import { DRILL } from './drill';
import { MEETING } from './meeting';
import type { SafetyKind } from './safety-kind';
import { TRAINING } from './training';
import { WORK } from './work';

const KINDS = { meeting: MEETING, work: WORK, training: TRAINING, drill: DRILL };

export type KindName = keyof typeof KINDS;

/** Each page serves every kind; the list of pages says which one a name stands for. */
export function kindOf(name: KindName): SafetyKind {
  return KINDS[name];
}

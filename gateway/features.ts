import { account } from './account.ts';
import { danger } from './danger.ts';
import { equipment } from './equipment.ts';
import { places } from './places.ts';
import { platform } from './platform.ts';
import type { Feature } from './router.ts';
import { storage } from './storage.ts';

/** One line a feature; the order doesn't matter. */
export const features: readonly Feature[] = [
  account, //
  danger,
  equipment,
  platform,
  places,
  storage,
];

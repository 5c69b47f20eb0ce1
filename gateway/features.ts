import { account } from './account.ts';
import { places } from './places.ts';
import { platform } from './platform.ts';
import type { Feature } from './router.ts';
import { storage } from './storage.ts';

/** One line a feature; the order doesn't matter. */
export const features: readonly Feature[] = [
  account, //
  platform,
  places,
  storage,
];

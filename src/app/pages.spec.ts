/*
 * Checks types at compile time: the assertions do nothing when run, so a violation appears as a
 * type error.
 */
import type { PageName, ParamsOf } from '../core/navigation/nav.service';
import type { PAGES } from './pages';

it('ParamsOf contains the inputs of a page with their types', () => {
  expectTypeOf({ id: '3' }).toExtend<ParamsOf<'LeaveDetailPage'>>();
  expectTypeOf({ id: 3 }).not.toExtend<ParamsOf<'LeaveDetailPage'>>();
});

/** The keys of a page's `preset` that aren't inputs of the page. */
type UnknownPresets<K extends PageName> = (typeof PAGES)[K] extends { preset: infer P }
  ? Exclude<keyof P, keyof ParamsOf<K>>
  : never;

it('presets set only inputs of their pages', () => {
  // Indexing by all page names gives the union of the stray keys, so one in any page breaks
  // `never`.
  expectTypeOf<{ [K in PageName]: UnknownPresets<K> }[PageName]>().toBeNever();
});

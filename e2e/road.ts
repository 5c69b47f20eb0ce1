import type { Person, Phone } from './app.ts';

/**
 * The main road of a feature that sends something, from its list to the button that sends. Each feature keeps its own
 * in a file of `roads`, and `lost.e2e.ts` walks them while answers get lost.
 */
export interface Road {
  person: Person;
  /** Opens the list, the form above it, and fills that in. Nothing of it may depend on who walked here before. */
  begin(phone: Phone): Promise<void>;
  /** Taps the button that sends, and says yes to its question, should it have one. */
  send(phone: Phone): Promise<void>;
  /** The path of the request whose answer gets lost. */
  path: string;
  /** What the user is told once it has arrived. */
  said: string;
  /** No list can tell whether it has arrived: `said` is the question before it is sent again, and the user says no. */
  asks?: true;
  /** The button goes with what it has changed: there is nothing more to tap. */
  once?: true;
  /** The page looks by itself whether it has arrived: the user hears of no failure. */
  looks?: true;
  /** What the page below shows, once it is done: fails if it doesn't tell the truth. */
  truth(phone: Phone): Promise<void>;
}

export type Roads = Record<string, Road>;

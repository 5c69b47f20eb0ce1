import type { Person, Phone } from './app.ts';

/**
 * A request that changes something, with the steps before and after it. Each feature has its own in a file of
 * `submissions`. `lost-replies.e2e.ts` runs all of them with lost replies.
 */
export interface Submission {
  person: Person;
  /** Opens the list and the form and fills the form in. Must also work a second time in the same journey. */
  begin(phone: Phone): Promise<void>;
  /** Taps the button that sends the request, and confirms its question, if there is one. */
  send(phone: Phone): Promise<void>;
  /** The path of the request. */
  path: string;
  /** The message after a successful request. */
  message: string;
  /** Whether the app asks `message` before it sends the request again, because it can't find out whether it has arrived. */
  asksFirst?: true;
  /** Whether the journey sends the request only once: its button disappears, or `expectResult` taps it again. */
  sentOnce?: true;
  /** Whether the page finds out by itself that the request has arrived, and shows no error. */
  checksItself?: true;
  /** Expects the result of the request on the page below the form. */
  expectResult(phone: Phone): Promise<void>;
}

export type Submissions = Record<string, Submission>;

import type { Person, Phone } from './app.ts';

/**
 * A request that changes data, with the steps around it. `lost-replies.e2e.ts` runs all submissions in the folder
 * `submissions` with lost replies.
 */
export interface Submission {
  person: Person;
  /** Opens the page that sends the request, and fills in its form, if any. */
  begin(phone: Phone): Promise<void>;
  /** Taps the button that sends the request, and confirms if the app asks. */
  send(phone: Phone): Promise<void>;
  path: string;
  /**
   * The text after a success or, with `asksBeforeResending`, the question before resending. Not checked if `sentOnce`
   * is set without `recoversFromLostReply`.
   */
  message: string;
  /** Whether the app asks before resending, because it can't check for success. */
  asksBeforeResending?: true;
  /** Whether the test calls `send` only once, because its button disappears or `expectResult` does the second tap. */
  sentOnce?: true;
  /** Whether the page notices the success despite the lost reply, and shows `message`. */
  recoversFromLostReply?: true;
  /** Expects that the request took effect once. */
  expectResult(phone: Phone): Promise<void>;
}

export type Submissions = Record<string, Submission>;

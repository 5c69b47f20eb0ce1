import type { Person, Phone } from './app.ts';

/**
 * A request that changes data at a service, with the steps before and after it. The submissions of all features are in
 * the folder `submissions`. `lost-replies.e2e.ts` runs them with lost replies.
 */
export interface Submission {
  person: Person;
  /** Opens the page from which the request is sent, and fills in its form, if there is one. */
  begin(phone: Phone): Promise<void>;
  /** Taps the button that sends the request, and answers the app's question, if there is one. */
  send(phone: Phone): Promise<void>;
  path: string;
  /**
   * The text that confirms the success. With `asksBeforeResending`, the question before the request is sent again.
   * Unused if `sentOnce` is set without `recoversFromLostReply`.
   */
  message: string;
  /** Whether the app can't find out if the request succeeded, and therefore asks before it sends the request again. */
  asksBeforeResending?: true;
  /** Whether the journey calls `send` only once, because the button disappears or `expectResult` taps it. */
  sentOnce?: true;
  /** Whether the page finds out by itself that the request succeeded, and shows `message` instead of an error. */
  recoversFromLostReply?: true;
  /** Expects that the request took effect once. */
  expectResult(phone: Phone): Promise<void>;
}

export type Submissions = Record<string, Submission>;

/**
 * Maps the page name to a dynamic import, which loads its code on demand.
 */
export const SAFETY_TOPIC_PAGES = {
  SafetyTopicSelectPage: () => import('./safety-topic-select.page').then((m) => m.SafetyTopicSelectPage),
};

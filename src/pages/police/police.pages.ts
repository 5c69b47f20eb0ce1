/** The patrols of school police: signed in, logged and signed off, and what is reported of them each month. */
export const POLICE_PAGES = {};

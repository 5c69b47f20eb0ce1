/** The three precautions of a school: its people, its equipment, its technical systems. */
export const PRECAUTION_PAGES = {};

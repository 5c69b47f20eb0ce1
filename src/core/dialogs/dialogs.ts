type Dialog = HTMLElement & { dismiss(data?: unknown, role?: string): Promise<boolean> };

const DIALOGS = 'ion-alert, ion-action-sheet';

/** What lies open over the pages, the uppermost last. */
function opened(kinds: string): Dialog[] {
  return [...document.querySelectorAll<Dialog>(kinds)]
    .filter((dialog) => !dialog.classList.contains('overlay-hidden'))
    .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex));
}

/** An alert or a sheet that nothing lies over. Modal pages are pages: they can refuse to be left. */
export function dialogInFront(): Dialog | undefined {
  const front = opened(`${DIALOGS}, ion-modal, ion-popover`).at(-1);
  return front?.matches(DIALOGS) ? front : undefined;
}

/** The class of dialogs and modal pages about the app itself: they outlast the page below. */
export const LASTING = 'lasting';

/** What was asked about a page is taken back when another comes to the front. */
export async function closeDialogs(): Promise<void> {
  const passing = opened(DIALOGS).filter(({ classList }) => !classList.contains(LASTING));
  await Promise.all(passing.map((dialog) => dialog.dismiss(undefined, 'cancel')));
}

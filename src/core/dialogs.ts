type Dialog = HTMLElement & { dismiss(data?: unknown, role?: string): Promise<boolean> };

/** Open alerts, sheets and the like, the uppermost last. Modal pages are pages: they can refuse to be left. */
export function openDialogs(): Dialog[] {
  return [...document.querySelectorAll<Dialog>('ion-alert, ion-action-sheet, ion-picker-legacy, ion-select-modal')]
    .filter((dialog) => !dialog.classList.contains('overlay-hidden'))
    .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex));
}

/** The class of dialogs and modal pages about the app itself: they outlast the page below. */
export const LASTING = 'lasting';

/** What was asked about a page is taken back when another comes to the front. */
export async function closeDialogs(): Promise<void> {
  const passing = openDialogs().filter(({ classList }) => !classList.contains(LASTING));
  await Promise.all(passing.map((dialog) => dialog.dismiss(undefined, 'cancel')));
}

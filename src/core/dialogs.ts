type Dialog = HTMLElement & { dismiss(data?: unknown, role?: string): Promise<boolean> };

/** Open alerts, sheets and the like, the uppermost last. Modal pages are pages: they can refuse to be left. */
export function openDialogs(): Dialog[] {
  return [...document.querySelectorAll<Dialog>('ion-alert, ion-action-sheet, ion-picker-legacy, ion-select-modal')]
    .filter((dialog) => !dialog.classList.contains('overlay-hidden'))
    .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex));
}

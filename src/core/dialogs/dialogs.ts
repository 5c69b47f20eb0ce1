type Dialog = HTMLElement & {
  /** Whether the dialog is open. False once it starts to close. */
  presented: boolean;
  dismiss(data?: unknown, role?: string): Promise<boolean>;
};

const DIALOGS = 'ion-alert, ion-action-sheet';

/** Returns the open dialogs that match a selector, the topmost last. */
function openDialogs(selector: string): Dialog[] {
  return [...document.querySelectorAll<Dialog>(selector)]
    .filter(({ presented }) => presented)
    .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex));
}

/** Returns the topmost alert or action sheet, unless a modal page or a popover is above it. */
export function dialogInFront(): Dialog | undefined {
  const front = openDialogs(`${DIALOGS}, ion-modal, ion-popover`).at(-1);
  return front?.matches(DIALOGS) ? front : undefined;
}

/** CSS class of dialogs and modal pages that `closeDialogs` and `NavService.setRoot` leave open. */
export const LASTING = 'lasting';

export async function closeDialogs(): Promise<void> {
  const temporary = openDialogs(DIALOGS).filter(({ classList }) => !classList.contains(LASTING));
  await Promise.all(temporary.map((dialog) => dialog.dismiss(undefined, 'cancel')));
}

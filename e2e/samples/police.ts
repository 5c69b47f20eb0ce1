/** An officer's patrols: one that is under way, and one that is over. */
export const police: Record<string, object> = {
  PoliceSigninPage: {},
  PoliceSigninAddPage: { id: 'police-sign-1' },
};

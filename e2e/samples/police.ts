/** An officer's patrols, and one that is under way. */
export const police: Record<string, object> = {
  PoliceSigninPage: {},
  PoliceSigninAddPage: { id: 'police-sign-1' },
};

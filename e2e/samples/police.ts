/**
 * Gives sample parameters for signing in as police.
 */
export const police: Record<string, object> = {
  PoliceSigninPage: {},
  PoliceSigninAddPage: { id: 'police-sign-1' },
};

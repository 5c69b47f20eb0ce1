/**
 * Gives sample parameters for the police sign-in and working record pages. `sign` has a sign-in
 * date but no sign-out yet, and its log and files are empty.
 */
const sign = {
  id: 'police-sign-1',
  signPositionId: 'primary-gate',
  signPositionName: '南大门',
  firstRecord: true,
  signDate: '2026-12-31 07:21:40',
  signoutStatus: false,
  log: [],
  files: [],
};

export const police: Record<string, object> = {
  PoliceSigninDetailPage: { id: 'police-sign-2' },
  PoliceSigninQrscanPage: { signData: sign },
  PoliceSigninRecordPage: {},
  PoliceWorkingRecordPage: {},
  PoliceWorkingAddPage: {},
  PoliceWorkingDetailPage: { id: 'primary-police-report-1' },
  PoliceWorkingEditPage: { id: 'primary-police-report-1' },
};

/**
 * Maps account pages to sample parameters, with the page name as the key.
 */
export const account: Record<string, object> = {
  AuthVcodePage: { phone: '13800000002' },
  FindAuthVcodePage: { phone: '13800000002' },
  FindAuthKeyPage: { data: { phone: '13800000002', code: '123456' } },
  ModifyInfoPage: { type: 'nickName' },
  AuthWechatPage: { data: { unionid: 'sample' } },
};

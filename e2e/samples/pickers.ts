/**
 * Gives sample parameters for selecting users and sharing a link.
 */
export const pickers: Record<string, object> = {
  UserSelectPage: { type: 1 },
  ShareModalPage: { params: { title: '隐患排查', abstracts: '消防通道堆放杂物', url: 'http://127.0.0.1:8101/' } },
};

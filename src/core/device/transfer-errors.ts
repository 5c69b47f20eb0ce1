/**
 * Turns the codes of failed transfers and HTTP statuses into messages for the user. Codes that
 * aren't listed, or are missing, share one general message.
 */
const UNKNOWN = '未知错误';

export const TRANSFER_CODE = { noData: 1, badAddress: 2, noConnection: 3, cancelled: 4 } as const;

const TRANSFER_ERRORS: Readonly<Record<string, string>> = {
  1: '获取数据失败，请重试',
  2: '无效的地址',
  3: '连接失败',
  4: '服务暂停',
  5: '目录只读',
};

const HTTP_ERRORS: Readonly<Record<string, string>> = {
  400: '错误的请求',
  401: '未经授权',
  402: '付费请求',
  403: '禁止访问',
  404: '没有找到',
  405: '方法不允许',
  406: '不可接受',
  407: '需要代理身份验证',
  408: '请求超时',
  409: '指令冲突',
  410: '文档永久地离开了指定的位置',
  411: '需要Content-Length头请求',
  412: '前提条件失败',
  413: '请求实体太大',
  414: '请求URI太长',
  415: '不支持的媒体类型',
  416: '请求的范围不可满足',
  417: '期望失败',
  500: '内部服务器错误',
  501: '未实现',
  502: '错误的网关',
  503: '服务不可用',
  504: '网关超时',
  505: 'HTTP版本不支持',
};

/** A failed download. `message` can be shown to the user. */
export class TransferError extends Error {
  /**
   * Parameters are evaluated from left to right, so the default message can use `code`: `new
   * TransferError(3)` gets '连接失败'.
   */
  constructor(
    readonly code?: number,
    message = errCode({ code }),
  ) {
    super(message);
  }
}

export function errCode(err: { code?: number | string } | null | undefined): string {
  // The template makes 1 and '1' the same key. A missing error or code becomes the key
  // "undefined", which isn't listed.
  return TRANSFER_ERRORS[`${err?.code}`] ?? UNKNOWN;
}

/** Not used yet. */
export function httpCode(status: number | string | null | undefined): string {
  return HTTP_ERRORS[`${status}`] ?? UNKNOWN;
}

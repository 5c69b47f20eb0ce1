import { mToMs } from '../../core/texts/times';
import type { Side, VisitOrder } from './visit.service';

interface Status {
  /** Shown on the detail page. */
  label: string;
  /** Shown in lists and above the QR code. */
  badge: string;
  colour: '' | 'orange' | 'green' | 'red' | 'grey';
}

/** The states of a visit, by `visitorStatus`. */
export const STATUSES: Readonly<Record<number | string, Status>> = {
  0: { label: '待回复', badge: '尚未回复', colour: 'orange' },
  1: { label: '未到访', badge: '未到访', colour: 'green' },
  2: { label: '访问中', badge: '已到访', colour: '' },
  3: { label: '已到访', badge: '已到访', colour: '' },
  4: { label: '拒绝来访', badge: '预约失败', colour: 'red' },
  5: { label: '已过期', badge: '已过期', colour: 'grey' },
  6: { label: '已取消', badge: '已取消', colour: 'grey' },
};

/** The host and the visitor see different texts for a refused visit. */
export const badgeOf = ({ visitorStatus = '' }: VisitOrder, side: Side): string | undefined =>
  side === 'host' && `${visitorStatus}` === '4' ? '已拒绝' : STATUSES[visitorStatus]?.badge;

/** Returns the time when a visit expires, half an hour after `orderTime`. Without `orderTime`, returns NaN. */
export const validUntil = ({ orderTime }: VisitOrder): number => (mToMs(orderTime) || NaN) + 30 * 60_000;

import { formatDate } from '@angular/common';
import { mToMs } from '../../core/texts/times';

/** The state of a record. A returned record needs corrections. */
export interface State {
  label: string;
  /** The value in requests. An empty value requests records in all states. */
  state: string;
  colour: string;
}

export const STATES: readonly State[] = [
  { label: '全部', state: '', colour: '' },
  { label: '已提交', state: '1', colour: 'green' },
  { label: '已退回', state: '2', colour: 'red' },
  { label: '未提交', state: '0', colour: 'orange' },
];

export const stateOf = (record: { state?: number | string }): State | undefined =>
  STATES.find(({ state }) => state === `${record.state}`);

export const dayOf = ({ startTime }: { startTime?: number }): string =>
  startTime ? formatDate(mToMs(startTime), 'yyyy年MM月dd日', 'en') : '';

import { Injectable, inject, signal } from '@angular/core';
import { io, type Socket } from 'socket.io-client';
import { UtilService } from '../dialogs/util.service';
import { SettingService } from '../setting.service';

/** An alarm for the whole school. `title` and `message` are empty unless `type` is 5. */
export interface Alarm {
  type: number;
  title: string;
  message: string;
}

const CONFIRM_TIMEOUT_MS = 5000;

/**
 * The connection to the server that relays alarms. A confirmation doesn't name its alarm, so it counts for the oldest
 * unconfirmed alarm. A toast shows whether an alarm was confirmed, even if the user has opened another page.
 */
@Injectable({ providedIn: 'root' })
export class SocketService {
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private socket?: Socket;
  readonly online = signal(false);
  /** One timer for each unconfirmed alarm. */
  private readonly confirmTimers: ReturnType<typeof setTimeout>[] = [];

  /** Sends the user's member id each time the connection is established. */
  connetct(member?: string): void {
    this.disconnet();
    const socket = io(this.setting.alarmUrl, { transports: ['websocket'], forceNew: true });
    this.socket = socket;
    const updateOnline = () => this.online.set(!!this.socket?.connected);
    updateOnline();
    socket
      .on('connect', () => socket.emit('join', member))
      .on('connect', updateOnline)
      .on('disconnect', updateOnline)
      .on('sendToClient', (answer: { success?: boolean } | null) => answer?.success === true && this.confirm());
  }

  sendMessage(alarm: Alarm): void {
    this.util.dismissToast();
    this.socket?.emit('sentToServer', alarm);
    this.confirmTimers.push(
      setTimeout(() => {
        this.confirmTimers.shift();
        // The warning replaces even the toast `SIGNED_ELSEWHERE`. It stays longer than usual, because people in danger
        // may not look at the phone immediately.
        this.util.toast.set('');
        this.util.presentToast('警报可能没有送达，请重试或直接拨打电话', 5000);
      }, CONFIRM_TIMEOUT_MS),
    );
  }

  private confirm(): void {
    clearTimeout(this.confirmTimers.shift());
    this.util.presentToast('发送成功');
  }

  /** Closes the connection, after a delay if an alarm is still unconfirmed. */
  disconnet(): void {
    const { socket } = this;
    setTimeout(() => socket?.disconnect(), this.confirmTimers.length ? CONFIRM_TIMEOUT_MS : 0);
  }
}

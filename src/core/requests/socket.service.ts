import { Injectable, inject, signal } from '@angular/core';
import { io, type Socket } from 'socket.io-client';
import { UtilService } from '../dialogs/util.service';
import { SettingService } from '../setting.service';

/** What the relay tells the school. The title and the message are only for what its type doesn't say. */
export interface Alarm {
  type: number;
  title: string;
  message: string;
}

/** How long the relay may take to confirm an alarm, in milliseconds. */
const PATIENCE = 5000;

/**
 * The channel to the alarm relay. How an alarm has ended is told wherever the user is by then. The relay doesn't say
 * which alarm it confirms: it is taken for the oldest that still waits.
 */
@Injectable({ providedIn: 'root' })
export class SocketService {
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private socket?: Socket;
  /** Whether an alarm that is raised now would arrive. */
  readonly online = signal(false);
  /** One timer for each alarm that isn't confirmed yet. */
  private readonly waiting: ReturnType<typeof setTimeout>[] = [];

  /** Connects anew, and joins as this member whenever the connection is there again. */
  connetct(member?: string): void {
    this.disconnet();
    const socket = io(this.setting.alarmUrl, { transports: ['websocket'], forceNew: true });
    this.socket = socket;
    const look = () => this.online.set(!!this.socket?.connected);
    look();
    socket
      .on('connect', () => socket.emit('join', member))
      .on('connect', look)
      .on('disconnect', look)
      .on('sendToClient', (answer: { success?: boolean } | null) => answer?.success === true && this.confirm());
  }

  sendMessage(alarm: Alarm): void {
    this.util.dismissToast();
    this.socket?.emit('sentToServer', alarm);
    this.waiting.push(
      setTimeout(() => {
        this.waiting.shift();
        // Even the end of a sign-in makes way for it, and in danger nobody reads at once.
        this.util.toast.set('');
        this.util.presentToast('警报可能没有送达，请重试或直接拨打电话', 5000);
      }, PATIENCE),
    );
  }

  private confirm(): void {
    clearTimeout(this.waiting.shift());
    this.util.presentToast('发送成功');
  }

  /** The connection stays as long as an alarm may still be confirmed. */
  disconnet(): void {
    const { socket } = this;
    setTimeout(() => socket?.disconnect(), this.waiting.length ? PATIENCE : 0);
  }
}

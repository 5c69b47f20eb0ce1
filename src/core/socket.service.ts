import { Injectable, inject, signal } from '@angular/core';
import { io, type Socket } from 'socket.io-client';
import { SettingService } from './setting.service';

/** The channel to the alarm relay, one connection at a time. */
@Injectable({ providedIn: 'root' })
export class SocketService {
  private readonly setting = inject(SettingService);
  private socket?: Socket;
  /** Whether something that is sent now would arrive. */
  readonly online = signal(false);

  /** Connects, and tells of every change of the connection and of every answer. */
  connetct<T>(listener: { online(up: boolean): void; answered(answer: T): void }): void {
    this.disconnet();
    const change = (up: boolean) => {
      this.online.set(up);
      listener.online(up);
    };
    this.socket = io(this.setting.alarmUrl, { transports: ['websocket'], forceNew: true })
      .on('connect', () => change(true))
      .on('disconnect', () => change(false))
      .on('sendToClient', (answer: T) => listener.answered(answer));
  }

  sendMessage(key: 'join' | 'sentToServer', message: unknown): void {
    this.socket?.emit(key, message);
  }

  disconnet(): void {
    this.socket?.disconnect();
    this.socket = undefined;
  }
}

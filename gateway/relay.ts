import type { Server } from 'node:http';
import { Server as Relay } from 'socket.io';

interface Alarm {
  /** 1 to 4 are fixed kinds of alarms without a text. 5 is an alarm with a title and a message. */
  type: number;
  title: string;
  message: string;
}

/** Receives alarms, and replies whether they are valid. Returns a function that stops the relay. */
export function relayAlarms(server: Server): () => Promise<void> {
  const relay = new Relay(server, { cors: { origin: '*' } });
  relay.on('connection', (socket) => {
    let memberId = '';
    socket.on('join', (id: string) => (memberId = id));
    socket.on('sentToServer', ({ type, title, message }: Alarm) => {
      const isFixed = type >= 1 && type <= 4 && !title && !message;
      const isCustom = type === 5 && !!title && !!message;
      socket.emit('sendToClient', { success: memberId !== '' && (isFixed || isCustom) });
    });
  });
  return () => relay.close();
}

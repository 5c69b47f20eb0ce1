import type { Server } from 'node:http';
import { Server as Relay } from 'socket.io';

/** The alarm relay: tells the sender that an alarm went out. */
export function relayAlarms(server: Server): () => Promise<void> {
  const relay = new Relay(server, { cors: { origin: '*' } });
  relay.on('connection', (socket) => {
    let member = '';
    socket.on('join', (id: string) => (member = id));
    socket.on('sentToServer', () => socket.emit('sendToClient', { success: member !== '' }));
  });
  return () => relay.close();
}

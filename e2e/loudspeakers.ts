import type { Phone } from './app.ts';

interface Broadcast {
  url: string;
  terminals: string[];
  volume?: string;
  stopped: boolean;
}

export async function broadcastsOf(phone: Phone, school = 'primary'): Promise<Broadcast[]> {
  return (await (await fetch(`${phone.gateway.url}/broadcast-server/${school}/played`)).json()).data;
}

/** Opens the list of zones, and selects zones or terminals by name. */
export async function chooseTerminals(phone: Phone, ...names: string[]): Promise<void> {
  await phone.open('BroadcastRegionPage');
  for (const name of names) await phone.front.getByRole('checkbox', { name, exact: true }).check();
}

import type { Phone } from './app.ts';

interface Played {
  url: string;
  terminals: string[];
  volume?: string;
  stopped: boolean;
}

/** What was played in a school, and on which terminals. */
export async function heard(phone: Phone, school = 'primary'): Promise<Played[]> {
  return (await (await fetch(`${phone.gateway.url}/broadcast-server/${school}/played`)).json()).data;
}

/** Adds zones or terminals to those that were chosen, in the school of the page in front. */
export async function choose(phone: Phone, ...names: string[]): Promise<void> {
  await phone.open('BroadcastRegionPage');
  for (const name of names) await phone.front.getByRole('checkbox', { name, exact: true }).check();
}

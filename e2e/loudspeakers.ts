import type { Phone } from './app.ts';

interface Played {
  url: string;
  terminals: string[];
  volume?: string;
  stopped: boolean;
}

/** Returns the broadcasts of a school. */
export async function heard(phone: Phone, school = 'primary'): Promise<Played[]> {
  return (await (await fetch(`${phone.gateway.url}/broadcast-server/${school}/played`)).json()).data;
}

/** Selects more zones or terminals, in the school of the front page. */
export async function choose(phone: Phone, ...names: string[]): Promise<void> {
  await phone.open('BroadcastRegionPage');
  for (const name of names) await phone.front.getByRole('checkbox', { name, exact: true }).check();
}

import { deviceService } from './device';

export interface Clipboard {
  write(text: string): Promise<void>;
}

export const CLIPBOARD = deviceService<Clipboard>(
  'clipboard',
  async () => {
    const { Clipboard } = await import('@capacitor/clipboard');
    return { write: (string) => Clipboard.write({ string }) };
  },
  async () => ({ write: async (text) => navigator.clipboard.writeText(text) }),
);

import { DES } from 'des.js';

const bytesOf = (text: string) => new TextEncoder().encode(text);

/** Applies DES in ECB mode. Uses only the first eight bytes of `key`. */
function cipher(type: 'encrypt' | 'decrypt', key: string, input: Uint8Array): Uint8Array {
  const des = DES.create({ type, key: bytesOf(key).slice(0, 8) });
  return Uint8Array.from([...des.update(input), ...des.final()]);
}

/** Encrypts the JSON text of `data` and returns it in Base64. */
export function encryptDES(data: unknown, key: string): string {
  return btoa(String.fromCharCode(...cipher('encrypt', key, bytesOf(JSON.stringify(data)))));
}

export function decryptDES(text: string, key: string): string {
  const input = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
  return new TextDecoder().decode(cipher('decrypt', key, input));
}

/**
 * Types `des.js` as `cipher` uses it: `update`, then `final`.
 */
declare module 'des.js' {
  export const DES: {
    create(options: { type: 'encrypt' | 'decrypt'; key: Uint8Array }): {
      update(data: Uint8Array): number[];
      final(): number[];
    };
  };
}

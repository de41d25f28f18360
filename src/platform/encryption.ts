// String encryption under a key that the operating system keeps for this user.

export interface Encryption {
  isAvailable(): boolean;
  encrypt(text: string): Buffer;
  /** Throws when the bytes were changed, or were encrypted for someone else. */
  decrypt(bytes: Buffer): string;
}

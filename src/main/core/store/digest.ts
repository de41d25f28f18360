// Fingerprints of content.
import { createHash, timingSafeEqual } from 'node:crypto';

export function sha256Hex(content: string | Uint8Array): string {
  return createHash('sha256').update(content).digest('hex');
}

/** The start of the SHA-1: enough to name a file or to notice a change, and never a secret's guard. */
export function shortHash(text: string, digits = 16): string {
  return sha1Hex(text).slice(0, digits);
}

/** To notice a change, where the whole digest is stored. */
export function sha1Hex(text: string): string {
  return createHash('sha1').update(text).digest('hex');
}

/** Compares a secret with what was presented for it, and takes the same time wherever they differ. */
export function isSameSecret(secret: string, presented: string): boolean {
  return timingSafeEqual(Buffer.from(sha256Hex(presented)), Buffer.from(sha256Hex(secret)));
}

/** What a sign-in in the browser is told of the verifier that will collect it. */
export function pkceChallenge(verifier: string): string {
  return createHash('sha256').update(verifier).digest('base64url');
}

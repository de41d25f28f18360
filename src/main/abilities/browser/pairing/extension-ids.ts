// Extension ids: where they come from, and which of them are ours.
import { createHash } from 'node:crypto';
import { isExtensionId } from '../../../../shared/browser/browsers.ts';

const EXTENSION_ORIGIN = /^chrome-extension:\/\/([a-p]{32})\/?$/;
const ID_LENGTH = 32;

/** As the browsers do it: the start of the public key's digest, with the letters a to p for digits. */
export function extensionIdFromKey(key: string): string {
  const digest = createHash('sha256').update(key.replace(/\s/g, ''), 'base64').digest('hex');
  return digest.slice(0, ID_LENGTH).replace(/./g, (digit) => 'abcdefghijklmnop'.charAt(parseInt(digit, 16)));
}

export function extensionIdFromOrigin(origin: string): string | null {
  return EXTENSION_ORIGIN.exec(origin.trim())?.[1] ?? null;
}

export function isOurExtension(origin: string, allowed: readonly string[]): boolean {
  const id = extensionIdFromOrigin(origin);
  return id !== null && allowed.includes(id);
}

export function parseIdList(text = ''): string[] {
  return text.split(/[\s,]+/).filter(isExtensionId);
}

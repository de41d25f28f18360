// A quick hash of a text that is the same on every machine. It is no protection against anyone.

const FNV_PRIME = 0x01000193;
export const EMPTY_HASH = 0x811c9dc5 | 0;

/** The hash, as a signed number, of a text that is one unit longer. */
export function extendHash(hash: number, codeUnit: number): number {
  return Math.imul(hash ^ codeUnit, FNV_PRIME);
}

/** 32-bit FNV-1a over the text's UTF-16 units. */
export function fnv1a(text: string, start = EMPTY_HASH): number {
  let hash = start;
  for (let at = 0; at < text.length; at++) hash = extendHash(hash, text.charCodeAt(at));
  return hash >>> 0;
}

/** The same as eight hexadecimal digits. */
export function fnv1aHex(text: string, start?: number): string {
  return fnv1a(text, start).toString(16).padStart(8, '0');
}

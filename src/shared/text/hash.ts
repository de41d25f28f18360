// A quick hash of a text that is the same on every machine. It is no protection against anyone.

const FNV_OFFSET_BASIS = 0x811c9dc5;
const FNV_PRIME = 0x01000193;

/** 32-bit FNV-1a over the text's UTF-16 units. */
export function fnv1a(text: string): number {
  let value = FNV_OFFSET_BASIS;
  for (let at = 0; at < text.length; at++) value = Math.imul(value ^ text.charCodeAt(at), FNV_PRIME);
  return value >>> 0;
}

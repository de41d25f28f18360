// Undoes UTF-8 text that was decoded as Windows-1252 or Latin-1: "naÃ¯ve" becomes "naïve".

/** What Windows-1252 places at the bytes from 0x80 on. Its five gaps hold their Latin-1 characters. */
const WINDOWS_1252 = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008DŽ\u008F\u0090‘’“”•–—˜™š›œ\u009DžŸ';
const NO_BYTE = -1;

const TRAIL = String.raw`[\u0080-\u00BF${WINDOWS_1252}]`;
const UTF8_SEQUENCE = new RegExp(
  String.raw`[\u00C2-\u00DF]${TRAIL}|[\u00E0-\u00EF]${TRAIL}{2}|[\u00F0-\u00F4]${TRAIL}{3}`,
);

function looksMojibake(text: string): boolean {
  return UTF8_SEQUENCE.test(text);
}

function byteOf(character: string): number {
  const code = character.charCodeAt(0);
  if (code <= 0xff) return code;
  const place = WINDOWS_1252.indexOf(character);
  return place < 0 ? NO_BYTE : 0x80 + place;
}

/** The repaired text, or the input when any part of it cannot have come from UTF-8 bytes. */
export function repairMojibake(text: string): string {
  if (!looksMojibake(text)) return text;
  const bytes = Array.from(text, byteOf);
  if (bytes.includes(NO_BYTE)) return text;
  try {
    // Text can be decoded wrongly more than once.
    return repairMojibake(new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(bytes)));
  } catch {
    return text;
  }
}

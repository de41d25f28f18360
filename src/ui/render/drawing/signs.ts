// Leaves out signs that no font of this computer has: an empty box would stand in their place.

/** Emoji, arrows, stars and the like. Letters of any script are words, which must not go. */
const SIGN = /\p{RGI_Emoji}|\p{Extended_Pictographic}\uFE0F?|\p{So}/gv;
/** It will never be a character, so every font draws the box for it. */
const MISSING = '\u{1FFFE}';
const SIZE = 24;

const drawable = new Map<string, boolean>();

function pictureOf(text: string, family: string): string {
  const canvas = new OffscreenCanvas(2 * SIZE, 2 * SIZE);
  const drawing = canvas.getContext('2d', { willReadFrequently: true });
  if (!drawing) return text;
  drawing.font = `${SIZE}px ${family}`;
  drawing.fillText(text, 4, 1.4 * SIZE);
  return drawing.getImageData(0, 0, canvas.width, canvas.height).data.join();
}

function canDraw(sign: string, family: string): boolean {
  const key = `${sign} ${family}`;
  const known = drawable.get(key) ?? pictureOf(sign, family) !== pictureOf(MISSING, family);
  drawable.set(key, known);
  return known;
}

/** `families` are the font stacks that the text may be set in. */
export function withoutMissingSigns(text: string, families: readonly string[]): string {
  const shown = text.replace(SIGN, (sign) => (families.every((family) => canDraw(sign, family)) ? sign : ''));
  return shown === text ? text : shown.replace(/ {2,}/g, ' ').trim();
}

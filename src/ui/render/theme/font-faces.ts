// The typefaces that the scenes are set in. fonts.css declares the same faces.

export interface FontFace {
  script: 'arabic' | 'latin';
  weight: number;
  italic?: true;
}

const latin = (...weights: number[]): FontFace[] => weights.map((weight) => ({ script: 'latin', weight }));
const arabic = (...weights: number[]): FontFace[] => weights.map((weight) => ({ script: 'arabic', weight }));
const italic = (faces: FontFace[]): FontFace[] => faces.map((face) => ({ ...face, italic: true }));

export const FONT_FACES: Readonly<Record<string, readonly FontFace[]>> = {
  Amiri: [...arabic(400), ...italic(arabic(400)), ...arabic(700), ...italic(arabic(700))],
  Cairo: arabic(500, 700, 800),
  'Cormorant Garamond': [...italic(latin(500, 600)), ...latin(700)],
  Fraunces: [...italic(latin(500, 700)), ...latin(700)],
  'IBM Plex Sans Arabic': arabic(400, 500, 600, 700),
  'IBM Plex Sans': latin(400, 500, 600, 700),
  'IBM Plex Serif': italic(latin(500, 600)),
  Inter: latin(400, 500, 600, 700),
  'JetBrains Mono': latin(600, 700),
  'Readex Pro': [...arabic(400, 500, 700), ...latin(400, 500, 700)],
  'Space Grotesk': latin(500, 700),
};

const SERIF = ['Cormorant Garamond', 'Fraunces', 'IBM Plex Serif', 'Amiri'];
const MONOSPACE = ['JetBrains Mono'];

function genericFamily(family: string): string {
  if (SERIF.includes(family)) return 'serif';
  return MONOSPACE.includes(family) ? 'monospace' : 'sans-serif';
}

/** Latin letters come from the first family, and Arabic ones from the second. */
export function fontStack(family: string, arabicFamily: string): string {
  const names = new Set([family, arabicFamily]);
  return [...Array.from(names, (name) => `"${name}"`), genericFamily(family)].join(', ');
}

/** The families of a stack that the page has faces of. */
export function knownFamilies(stack: string): string[] {
  return stack
    .split(',')
    .map((name) => name.trim().replace(/^(['"])(.*)\1$/, '$2'))
    .filter((name) => Object.hasOwn(FONT_FACES, name));
}

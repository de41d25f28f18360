// pdf.js turns Arabic round letter by letter, and with it letters that are drawn as one, such as a lam-alef: «سلام» becomes
// «سالم», and in some fonts «في» becomes «يف». What the page draws, glyph by glyph, tells which letters are one.
import type { PdfTextItem } from './lines.ts';

const LETTER = /(?=\p{L})\p{Script=Arabic}/gu;
const lettersOf = (text: string) => (text.match(LETTER) ?? []).join('');

export const mayBeTurned = (runs: readonly PdfTextItem[]) =>
  runs.some(({ str }) => lettersOf(str).length > 1);

/** `glyphs` are the letters of each that the page draws. Both come in the order in which it draws them. */
export function withLigatures(runs: readonly PdfTextItem[], glyphs: readonly string[]): PdfTextItem[] {
  const fromRight = glyphs.map(lettersOf).filter(Boolean).reverse();
  const right = fromRight.join('');
  const turned = fromRight.map((glyph) => [...glyph].reverse().join('')).join('');
  let end = turned.length;
  return runs.map((run) => {
    const letters = lettersOf(run.str);
    // A run of one glyph is not turned round.
    let at = Math.max(...[turned, right].map((all) => all.lastIndexOf(letters, end - letters.length)));
    if (at < 0) return run;
    end = at;
    return { ...run, str: run.str.replace(LETTER, () => right.charAt(at++)) };
  });
}

// Cuts the runs of letters in alphabets that the user does not dictate in. Latin is never cut.
import { closeGaps, cutMatches, type Stripped } from './stripped.ts';

const SCRIPT_RANGES = {
  Arabic: String.raw`\u0600-\u06FF\u0750-\u077F\uFB50-\uFDFF\uFE70-\uFEFF`,
  Cyrillic: String.raw`\u0400-\u04FF`,
  Han: String.raw`\u4E00-\u9FFF\u3400-\u4DBF`,
  Hiragana: String.raw`\u3040-\u309F`,
  Katakana: String.raw`\u30A0-\u30FF`,
  Hangul: String.raw`\uAC00-\uD7AF\u1100-\u11FF`,
  Devanagari: String.raw`\u0900-\u097F`,
  Thai: String.raw`\u0E00-\u0E7F`,
  Hebrew: String.raw`\u0590-\u05FF`,
  Greek: String.raw`\u0370-\u03FF`,
};

/** Blanks and punctuation inside a run go with it; those around it stay. */
const RUNS = Object.entries(SCRIPT_RANGES).map(([script, range]) => ({
  script,
  run: new RegExp(String.raw`[${range}](?:[\s\p{P}]*[${range}])*`, 'gu'),
}));

export function stripForeignScripts(
  transcript: string | null | undefined,
  allowed: ReadonlySet<string>,
): Stripped {
  const removed: string[] = [];
  let text = transcript ?? '';
  for (const { script, run } of RUNS) {
    if (!allowed.has(script)) text = cutMatches(text, run, removed);
  }
  if (removed.length === 0) return { text: transcript ?? '', removed };
  // The full stop of a sentence that is gone is no text.
  return { text: /[^\s\p{P}]/u.test(text) ? closeGaps(text).trim() : '', removed };
}

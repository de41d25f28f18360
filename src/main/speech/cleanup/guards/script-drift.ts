// Tells a translation from a clean-up by the alphabets of the two texts.

const MAX_SHARE_CHANGE = 0.4;
/** A script with this share of the letters is a real part of a text, not a stray name. */
const REAL_PART_SHARE = 0.15;
const LEAST_LETTERS = { fromNothing: 2, newCjk: 2, newScript: 3, lostScript: 4 };

const SCRIPTS = Object.entries({
  Latin: /\p{Script=Latin}/u,
  Arabic: /\p{Script=Arabic}/u,
  CJK: /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u,
  Cyrillic: /\p{Script=Cyrillic}/u,
  Devanagari: /\p{Script=Devanagari}/u,
  Greek: /\p{Script=Greek}/u,
  Hebrew: /\p{Script=Hebrew}/u,
  Thai: /\p{Script=Thai}/u,
});

interface Letters {
  total: number;
  /** In the order of each script's first letter. */
  byScript: Map<string, number>;
}

function countLetters(text: string): Letters {
  const letters = text.match(/\p{L}/gu) ?? [];
  const byScript = new Map<string, number>();
  for (const letter of letters) {
    const [script] = SCRIPTS.find(([, test]) => test.test(letter)) ?? [];
    if (script) byScript.set(script, (byScript.get(script) ?? 0) + 1);
  }
  return { total: letters.length, byScript };
}

const shareOf = (script: string, { total, byScript }: Letters) => (byScript.get(script) ?? 0) / total;
const percentOf = (script: string, letters: Letters) => Math.round(shareOf(script, letters) * 100);

function leastNewLetters(script: string, answer: Letters): number {
  if (script === 'CJK') return LEAST_LETTERS.newCjk;
  return Math.max(LEAST_LETTERS.newScript, Math.ceil(REAL_PART_SHARE * answer.total));
}

/** Why the answer reads as a translation, or null when it keeps the scripts of what was said. */
export function scriptDrift(saidText: string, answerText: string): string | null {
  const said = countLetters(saidText);
  const answer = countLetters(answerText);
  if (answer.total === 0) return null;
  if (said.total === 0) {
    return answer.total >= LEAST_LETTERS.fromNothing
      ? `wrote ${answer.total} letter(s) where only punctuation was said`
      : null;
  }

  const growth = (script: string) => shareOf(script, answer) - shareOf(script, said);
  const shifted = (script: string) =>
    `${script} went from ${percentOf(script, said)}% of what was said to ${percentOf(script, answer)}% of the answer — translated, not cleaned`;

  for (const [script, count] of answer.byScript) {
    const isNew = !said.byScript.has(script);
    if (isNew && count >= leastNewLetters(script, answer))
      return `the answer is in ${script} and nothing that was said was`;
    if (!isNew && growth(script) > MAX_SHARE_CHANGE) return shifted(script);
  }
  for (const [script, count] of said.byScript) {
    if (-growth(script) > MAX_SHARE_CHANGE) return shifted(script);
    const wasRealPart = count >= LEAST_LETTERS.lostScript && shareOf(script, said) >= REAL_PART_SHARE;
    if (wasRealPart && !answer.byScript.has(script)) {
      return `the ${script} part of what was said (${percentOf(script, said)}%) is not in the answer — translated, not cleaned`;
    }
  }
  return null;
}

// What the words of a sentence say of the mark at its end, in either language.

/**
 * From the surest question to the surest statement. A recogniser hears the voice, which the words cannot tell, so its mark
 * is changed only where they are sure.
 */
export type Reading = 'asks' | 'may ask' | 'unknown' | 'tells';

/**
 * The last clause that says something decides. Where an earlier one asks and that one tells, nothing is known: "Can you
 * come, I hope so".
 */
export function readSentence(sentence: string, readClause: (clause: string) => Reading): Reading {
  const readings = sentence
    .split(/[,،;؛:–—]\s+/)
    .filter((clause) => clause.trim())
    .map(readClause)
    .filter((reading) => reading !== 'unknown');
  const last = readings.at(-1) ?? 'unknown';
  return last === 'tells' && readings.includes('asks') ? 'unknown' : last;
}

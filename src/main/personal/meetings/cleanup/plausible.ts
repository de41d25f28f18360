// Whether a model's text can be a correction of what was heard, and not another statement.
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { collapseSpaces, countMatches } from '../../../../shared/text/strings.ts';

/** The share of a turn that a correction may change. */
const DRIFT = 0.45;
/** Words say little about a shorter text, so its characters are compared. */
const SHORT_CHARS = 40;
const MIN_WORD_CHARS = 3;

const NEGATIONS = /(?<!\S)(?:no|not|never|none|nothing|nobody|cannot|wont|dont|neither|nor|without)(?!\S)/g;

function words(text: string): string {
  return collapseSpaces(text.toLowerCase().replace(/[^\p{L}\p{N}\s]/gu, ' '));
}

function negations(text: string): number {
  return countMatches(words(text.toLowerCase().replace(/n['’]t(?![\p{L}\p{N}])/gu, ' not')), NEGATIONS);
}

function tellingWords(text: string): Set<string> {
  return new Set(
    words(text)
      .split(' ')
      .filter((word) => word.length >= MIN_WORD_CHARS),
  );
}

export function plausible(before: string, after: string): boolean {
  if (!before.trim() || !after.trim()) return false;
  const longer = Math.max(before.length, after.length);
  if (Math.abs(before.length - after.length) > DRIFT * longer || negations(before) !== negations(after))
    return false;
  if (longer < SHORT_CHARS) return editDistance(before.toLowerCase(), after.toLowerCase()) <= DRIFT * longer;
  const [said, written] = [tellingWords(before), tellingWords(after)];
  const kept = [...said].filter((word) => written.has(word)).length;
  return kept >= (1 - DRIFT) * said.size;
}

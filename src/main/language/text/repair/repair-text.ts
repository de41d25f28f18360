// Repairs the words of a transcript without a model: cuts invented gibberish, restores known names and corrects
// misspelt words.
import type { LexiconState } from '../../../../shared/data/lexicon.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { NON_LATIN_LETTER } from '../../../../shared/language/scripts.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { isOtherLatinLanguage } from '../language/other-latin.ts';
import { isCommonWord } from '../words/common-words.ts';
import { correctWord, type WordSuggestion } from '../words/spelling/corrections.ts';
import { isFrequentWord, isOftenWritten } from '../words/frequency.ts';
import { isName } from '../words/names.ts';
import { normalizeToken } from '../words/normalize.ts';
import { completeWord, splitRunTogether } from '../words/spelling/unknown-words.ts';
import { canonical, isKnownVocab, MAX_VOCAB_WORDS } from '../words/vocabulary.ts';
import { closeSeams, removeBursts } from './bursts.ts';
import { endsClause } from './clause.ts';
import { mendGrammar } from './grammar.ts';
import { knownPeople, resolvePerson, withoutDoubles } from './people.ts';
import { knownTerms, settleConfusion, TERMS } from './terms.ts';
import {
  followsSentenceEnd,
  formOf,
  isClipped,
  isStructured,
  render,
  runsOn,
  splitTokens,
  startsWithCapital,
  type RepairToken,
} from './tokens.ts';

export interface TextChange {
  from: string;
  /** Empty for a cut. */
  to: string;
  reason: 'hallucination' | 'term' | 'confusion' | 'person' | 'spelling' | 'completed' | 'separated';
}

export interface RepairOptions {
  lexicon?: LexiconState | null;
  /** False leaves only the cutting of gibberish. */
  corrections?: boolean;
  /** True also puts the grammar right. Marks that were said have to be written first. */
  grammar?: boolean;
  enabled?: boolean;
  /** The dictation's language, when known. Spanish, French and German would be cut as gibberish, and are left. */
  language?: string;
}

/** So long a first word is more likely two run together than a name. */
const LONGEST_NAME = 7;

interface Repair {
  /** The user's own words, normalised. They win over every rule. */
  known: ReadonlySet<string>;
  people: readonly string[];
  changes: TextChange[];
}

type Replacement = Omit<TextChange, 'from'>;

const REASONS: Record<WordSuggestion['reason'], TextChange['reason']> = {
  completion: 'completed',
  'run-together': 'separated',
  'sounds-the-same': 'spelling',
  'one-edit': 'spelling',
};

function matchCase(original: string, replacement: string): string {
  if (/^\p{Lu}{2,}$/u.test(original)) return replacement.toUpperCase();
  return /^\p{Lu}/u.test(original) ? upperFirst(replacement) : replacement;
}

/** How the vocabulary writes these words, unless they are more likely meant as they stand. */
function vocabularyForm(heard: string, opensSentence: boolean, { known }: Repair): string | undefined {
  const term = canonical(heard);
  if (!term) return undefined;
  const form = normalizeToken(heard);
  const soundsLike = form !== normalizeToken(term);
  // No fuzzy match may cost "Jax's" its ending.
  if (soundsLike && /['’]s$/.test(heard)) return undefined;
  if (soundsLike && (known.has(form) || isFrequentWord(form) || isName(form))) return undefined;
  // "Delete the row" names no fashion house.
  if (/^(?:[Tt]he|[Aa]) \p{Ll}/u.test(heard)) return undefined;
  return opensSentence && term === term.toLowerCase() ? matchCase(heard.charAt(0), term) : term;
}

function longestTerm(ahead: readonly RepairToken[], opensSentence: boolean, repair: Repair) {
  const phraseEnd = ahead.findIndex((token) => !runsOn(token));
  for (let length = phraseEnd < 0 ? ahead.length : phraseEnd + 1; length > 0; length--) {
    const heard = ahead
      .slice(0, length)
      .map(({ text }) => text)
      .join(' ');
    const written = vocabularyForm(heard, opensSentence, repair);
    if (written && written !== heard) return { heard, written, length };
  }
  return undefined;
}

function restoreVocabulary(tokens: readonly RepairToken[], repair: Repair): RepairToken[] {
  const restored: RepairToken[] = [];
  let covered = 0;
  for (const [at, token] of tokens.entries()) {
    if (at < covered) continue;
    const ahead = tokens.slice(at, at + MAX_VOCAB_WORDS);
    const isLeft = token.inPath || isClipped(token);
    const term = isLeft ? undefined : longestTerm(ahead, followsSentenceEnd(tokens[at - 1]), repair);
    if (!term) {
      restored.push(token);
      continue;
    }
    repair.changes.push({ from: term.heard, to: term.written, reason: 'term' });
    restored.push({ ...token, text: term.written, after: ahead[term.length - 1]?.after ?? '' });
    covered = at + term.length;
  }
  return restored;
}

function isUnknown(token: RepairToken): boolean {
  const word = formOf(token);
  if (!/^[A-Za-z][a-z]+$/.test(token.text) || isCommonWord(word) || isKnownVocab(word)) return false;
  return !isOftenWritten(word) && !isName(word);
}

function correctSpelling(
  previous: RepairToken | undefined,
  token: RepairToken,
  next: RepairToken | undefined,
): Replacement | undefined {
  const word = formOf(token);
  if (!isUnknown(token)) return undefined;
  // Between Arabic words, an English one that no list knows is a name: "كلمت beatriz امبارح".
  if ([previous, next].some((near) => NON_LATIN_LETTER.test(near?.text ?? ''))) return undefined;
  // Beside another such word it is of another language: "ci vediamo domani".
  if ([previous, next].some((near) => near && isUnknown(near))) return undefined;
  // A first word that no list knows is a name too: "Johansen called", "Atwell is out". But "Ofcourse" is none.
  const opens = startsWithCapital(token);
  if (opens && (startsWithCapital(next) || word.length <= LONGEST_NAME)) return undefined;
  const corrected = correctWord(word, { before: previous?.text, after: next?.text });
  // "Adress" lacks a letter, and not a space.
  const isDoubling = corrected && withoutDoubles(corrected.word) === withoutDoubles(word);
  const separated = isDoubling ? undefined : splitRunTogether(word);
  const suggestion = opens ? separated : (separated ?? corrected ?? completeWord(word));
  if (!suggestion) return undefined;
  return { to: matchCase(token.text, suggestion.word), reason: REASONS[suggestion.reason] };
}

function repairWord(
  [earlier, previous]: readonly (RepairToken | undefined)[],
  token: RepairToken,
  next: RepairToken | undefined,
  { known, people }: Repair,
): Replacement | undefined {
  const word = formOf(token);
  if (isStructured(token) || isClipped(token) || /^[A-Z]{2,6}$/.test(token.text)) return undefined;
  if (!word || known.has(word)) return undefined;
  const term = TERMS.get(word);
  if (term) return { to: term, reason: 'term' };

  const wordBefore = previous && !endsClause(previous) ? formOf(previous) : '';
  const meant = settleConfusion(word, wordBefore, endsClause(token) ? '' : formOf(next), formOf(earlier));
  if (meant) return { to: matchCase(token.text, meant), reason: 'confusion' };

  if (hasArabic(word) || (startsWithCapital(token) && !followsSentenceEnd(previous))) {
    const person = resolvePerson(token.text, people);
    return person ? { to: person, reason: 'person' } : undefined;
  }
  return correctSpelling(previous, token, next);
}

function repairWords(tokens: readonly RepairToken[], repair: Repair): void {
  for (const [at, token] of tokens.entries()) {
    const replacement = repairWord([tokens[at - 2], tokens[at - 1]], token, tokens[at + 1], repair);
    if (!replacement || replacement.to === token.text) continue;
    repair.changes.push({ from: token.text, ...replacement });
    token.text = replacement.to;
  }
}

/** The text is blank when all of it was gibberish; callers then keep what they had. */
export function repairText(
  text: string,
  options: RepairOptions = {},
): { text: string; changes: TextChange[] } {
  if (options.enabled === false || isOtherLatinLanguage(options.language)) return { text, changes: [] };
  const known = knownTerms(options.lexicon);
  const { lead, tokens: heard } = splitTokens(text);
  const { kept, cut } = removeBursts(heard, known);
  const changes = cut.map((from): TextChange => ({ from, to: '', reason: 'hallucination' }));

  let tokens = kept;
  if (options.corrections !== false) {
    const repair = { known, people: knownPeople(options.lexicon), changes };
    tokens = restoreVocabulary(tokens, repair);
    repairWords(tokens, repair);
  }
  const repaired = lead + render(tokens);
  const closed = cut.length > 0 ? closeSeams(repaired) : repaired;
  return { text: options.grammar ? mendGrammar(closed, known).text : closed, changes };
}

/** The changes as one line for the log, without the words. */
export function describeRepairs(changes: readonly TextChange[]): string {
  return changes
    .map(({ from, to, reason }) => (to ? `put right (${reason})` : `cut ${from.length} chars (${reason})`))
    .join(', ');
}

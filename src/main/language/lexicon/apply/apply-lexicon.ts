// The dictionary pass: rewrites heard forms into the user's spellings, and strengthens the dictionary as it goes.
import {
  isAddressKind,
  isOwnCorrection,
  type LexiconEntry,
  type LexiconKind,
  type LexiconObservation,
  type LexiconResult,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { wordBefore } from '../../../../shared/text/spacing.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { tokenize } from '../../text/words/normalize.ts';
import { entryById, isHandle, vouchedByUser } from '../records/entries.ts';
import { DEFAULT_OPTIONS, type LexiconOptions } from '../records/options.ts';
import { isPlausibleMishearing, recordRule } from '../records/rules.ts';
import { nowIso } from '../records/stamps.ts';
import { indexOf } from './lookup-index.ts';
import { chooseMatch, type Match, type SoundAlike } from './matching.ts';
import { protectedRanges, spansFrom, type Range, type Span } from './spans.ts';

const FUZZY_MIN_CONFIDENCE = 0.62;

const OPENING_MARKS = /^[^\p{L}\p{N}]*/u;
const INITIALS = /^(?:\p{L}\.)+\p{L}$/u;
/** As in "the U.S. economy", where it ends no sentence. */
const STOP_OF_INITIALS = /^\.(?=[,;:?!]|\s+\p{Ll})/u;
const CLOSING_MARKS = /(?<=[\p{L}\p{N}])[^\p{L}\p{N}]*$/u;

interface Replacement {
  spelling: string;
  reason: 'rule' | 'variant' | 'phonetic' | 'typo';
  confidence: number;
  entry: LexiconEntry | undefined;
}

interface Pass {
  state: LexiconState;
  threshold: number;
  observations: LexiconObservation[];
}

function matchCase(spelling: string, heard: string, kind: LexiconKind): string {
  if (isAddressKind(kind)) return spelling;
  const letters = heard.replace(/\P{L}/gu, '');
  if (/^\p{Lu}{2,}$/u.test(letters)) return spelling.toUpperCase();
  const keepsItsCase = /^\p{Ll}\p{Lu}/u.test(spelling); // iPhone
  return /^\p{Lu}/u.test(heard) && !keepsItsCase ? upperFirst(spelling) : spelling;
}

function noteSighting(entry: LexiconEntry): void {
  entry.hits++;
  entry.lastSeenAt = nowIso();
}

/** A sound-alike of a word that the user vouched for acts at once; any other has to be heard often enough. */
function weighSoundAlike(
  { state, threshold, observations }: Pass,
  { entry, key, score }: SoundAlike,
  heard: string,
): Replacement | undefined {
  const vouched = vouchedByUser(entry);
  const rule =
    vouched || entry.autoFix
      ? recordRule(state, key, entry.canonical, { source: 'learned', entryId: entry.id, threshold })
      : undefined;
  const trusted = entry.autoFix && (vouched || (rule?.hits ?? 1) >= threshold);
  if (!trusted || score.confidence < FUZZY_MIN_CONFIDENCE) {
    if (rule) observations.push({ heard, suggestion: entry.canonical, hits: rule.hits });
    return undefined;
  }
  if (isPlausibleMishearing(key, entry.canonical) && !entry.variants.includes(key)) entry.variants.push(key);
  return {
    spelling: entry.canonical,
    reason: score.sameSound ? 'phonetic' : 'typo',
    confidence: score.confidence,
    entry,
  };
}

function replacementFor(pass: Pass, match: Match): Replacement | undefined {
  if (match.by === 'sound') return weighSoundAlike(pass, match, match.span.text);
  if (match.by === 'rule') {
    const { rule } = match;
    rule.applied++;
    rule.lastSeenAt = nowIso();
    return { spelling: rule.to, reason: 'rule', confidence: 1, entry: entryById(pass.state, rule.entryId) };
  }
  if (match.by === 'spelling') noteSighting(match.entry);
  return { spelling: match.entry.canonical, reason: 'variant', confidence: 1, entry: match.entry };
}

/** A token holds no outer marks. Those of the spelling that the text has already are replaced too, or "@nadia" would double its sign. */
function withOwnMarks(text: string, { start, end }: Span, spelling: string): Range {
  const opening = OPENING_MARKS.exec(spelling)?.[0] ?? '';
  const rest = text.slice(end);
  const isCutShort = INITIALS.test(text.slice(start, end)) && STOP_OF_INITIALS.test(rest);
  const closing = isCutShort ? '.' : (CLOSING_MARKS.exec(spelling)?.[0] ?? '');
  return {
    start: text.endsWith(opening, start) ? start - opening.length : start,
    end: rest.startsWith(closing) ? end + closing.length : end,
  };
}

/** Counts what it met and fixed in `state`, which the caller saves. Code between backticks is never touched. */
export function applyLexicon(
  text: string,
  state: LexiconState,
  options: LexiconOptions = DEFAULT_OPTIONS,
): LexiconResult {
  const result: LexiconResult = { text, fixes: [], observations: [] };
  if (!text.trim() || state.entries.length + state.rules.length === 0) return result;

  const pass: Pass = { state, threshold: options.threshold, observations: result.observations };
  const index = indexOf(state);
  const closed = protectedRanges(text);
  const tokens = tokenize(text);
  let written = '';
  let copied = 0;
  for (let cursor = 0; cursor < tokens.length;) {
    const spans = spansFrom(text, tokens.slice(cursor, cursor + index.maxWords), closed);
    const match = chooseMatch(index, state, spans, options.fuzzy);
    cursor += match?.span.size ?? 1;
    const replacement = match && replacementFor(pass, match);
    if (!replacement) continue;

    const { spelling, reason, confidence, entry } = replacement;
    const isMention = text.charAt(match.span.start - 1) === '@' && !isHandle(spelling);
    // "The eleven labs in the building"
    const isThing =
      match.by === 'rule' &&
      !isOwnCorrection(match.rule) &&
      /^(?:an?|the)$/.test(wordBefore(text, match.span.start)) &&
      isOrdinaryPhrase(match.span.text);
    const { start, end } = withOwnMarks(text, match.span, spelling);
    const from = text.slice(start, end);
    const to = matchCase(spelling, from, entry?.kind ?? 'term');
    const isWritten = to === from || (options.keepsCase && to.toLowerCase() === from.toLowerCase());
    if (isWritten || isMention || isThing) continue;

    written += text.slice(copied, start) + to;
    copied = end;
    result.fixes.push({ from, to, reason, confidence });
    state.stats.fixesApplied++;
    if (entry) {
      entry.fixes++;
      noteSighting(entry);
    }
  }
  return { ...result, text: written + text.slice(copied) };
}

// Corrects one misspelt word to the frequent word that is one or two edits away, when that leaves little doubt.
import { setKeepingLast } from '../../../../../shared/basics/bounded-map.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { isCommonWord } from '../common-words.ts';
import { englishWords } from '../english-list.ts';
import { frequencyRank, isFrequentWord, UNRANKED } from '../frequency.ts';
import { isModernWord } from '../modern-words.ts';
import { normalizeToken } from '../normalize.ts';
import { soundKey } from '../phonetics.ts';
import { MAX_EDIT, symspellReady, symspellSuggest } from './symspell.ts';
import { isClosedClass, slotVerdict, type SlotVerdict } from '../word-classes.ts';

export interface WordSuggestion {
  word: string;
  reason: 'sounds-the-same' | 'one-edit' | 'completion' | 'run-together';
}

/** The words written right before and after the one being corrected. */
export interface SlotContext {
  before?: string;
  after?: string;
}

interface Candidate {
  word: string;
  sameSound: boolean;
  sameInitial: boolean;
  rank: number;
  verdict: SlotVerdict;
}

/** A shorter word has too many neighbours. One that no list knows is a name or a foreign word: "hola", "actus". */
const SHORT_WORD = 6;
const UNWRITTEN_RANK = 5000;
/** What is corrected to a rare word is as likely a new one: "shoutout" is no shootout. */
const CORRECTION_RANK = 15_000;
/** How many times rarer every rival must be before a correction that sounds different stands. */
const DOMINANT = 10;
/** Nothing longer is near a listed word, and its neighbours would be costly to make. */
const LONGEST_WORD = 32;
const ALPHABET = 'abcdefghijklmnopqrstuvwxyz';

/** The ranking of last resort, for when the frequency file cannot be read. */
const FREQUENT = splitWords(`
  the be to of and a in that have i it for not on with he as you do at this but his by from they we say her she or an
  will my one all would there their what so up out if about who get which go me when make can like time no just him
  know take people into year your good some could them see other than then now look only come its over think also
  back after use two how our work first well way even new want because any these give day most us is are was were
  been has had did does said am being those through where why here how much many more very such own same few both
  each own while before between under again own too own mode mood text word words list lists line lines file files
  email code note notes name names message please thanks thank yes okay right left open close start stop send delete
  remove add edit fix change today tomorrow yesterday morning evening night week month meeting call project client
  team task tasks`);

function rankOf(word: string): number {
  const rank = frequencyRank(word);
  return rank === UNRANKED && FREQUENT.includes(word) ? FREQUENT.indexOf(word) : rank;
}

function hasFrequencies(): boolean {
  return isFrequentWord('the');
}

/** The strings one edit away that `accept` takes. Their order decides ties. */
function edits1(word: string, accept: (edit: string) => boolean): string[] {
  const edits = new Set<string>();
  const offer = (edit: string) => {
    if (edit !== word && accept(edit)) edits.add(edit);
  };
  for (let at = 0; at <= word.length; at++) {
    const head = word.slice(0, at);
    const tail = word.slice(at);
    const rest = tail.slice(1);
    if (tail) offer(head + rest);
    if (rest) offer(head + rest.charAt(0) + tail.charAt(0) + rest.slice(1));
    for (const letter of ALPHABET) {
      if (tail) offer(head + letter + rest);
      offer(head + letter + tail);
    }
  }
  return [...edits];
}

type NearWord = Omit<Candidate, 'verdict'>;

/** A dictation, its preview and its repair meet the same unknown words again and again. */
const lastNear = new Map<string, readonly NearWord[]>();
const MOST_KEPT = 200;

/** The English words in use that are one edit away and keep the word's sound or its first letter. */
function wordsNear(word: string): readonly NearWord[] {
  const kept = lastNear.get(word);
  if (kept) return kept;
  const english = englishWords();
  const ranked = hasFrequencies();
  const key = soundKey(word);
  const near = edits1(word, (edit) => (!ranked || isFrequentWord(edit)) && english.has(edit))
    .map((edit) => ({
      word: edit,
      sameSound: soundKey(edit) === key,
      sameInitial: edit[0] === word[0],
      rank: rankOf(edit),
    }))
    .filter(({ sameSound, sameInitial }) => sameSound || sameInitial);
  setKeepingLast(lastNear, word, near, MOST_KEPT);
  return near;
}

function neighbours(word: string, { before = '', after = '' }: SlotContext): Candidate[] {
  return wordsNear(word).map((near) => ({ ...near, verdict: slotVerdict(near.word, before, after) }));
}

function suggest({ word, sameSound }: Candidate): WordSuggestion {
  return { word, reason: sameSound ? 'sounds-the-same' : 'one-edit' };
}

/** A dictionary word that nobody uses stands for its frequent neighbour, when it has exactly one. */
function knownButUnwritten(word: string): WordSuggestion | undefined {
  if (word.length < SHORT_WORD || !hasFrequencies() || isFrequentWord(word)) return undefined;
  const [only, rival] = neighbours(word, {}).filter(({ rank }) => rank < UNWRITTEN_RANK);
  return only && !rival ? suggest(only) : undefined;
}

function byPreference(first: Candidate, second: Candidate): number {
  return (
    Number(second.sameSound) - Number(first.sameSound) ||
    Number(second.verdict === 'fits') - Number(first.verdict === 'fits') ||
    first.rank - second.rank ||
    Number(second.sameInitial) - Number(first.sameInitial)
  );
}

function withinOneEdit(word: string, context: SlotContext): WordSuggestion | undefined {
  if (word.length < SHORT_WORD) return undefined;
  const all = neighbours(word, context);
  // An ending is too weak a guide to rule out a word that sounds right: "receive" is no adjective.
  const possible = all.filter(
    (near) => near.verdict !== 'unfit' || (near.sameSound && !isClosedClass(near.word)),
  );
  const [best, ...rivals] = (possible.length > 0 ? possible : all).toSorted(byPreference);
  if (!best || best.rank >= CORRECTION_RANK) return undefined;
  const aloneFits = best.verdict === 'fits' && rivals.every(({ verdict }) => verdict !== 'fits');
  const dominates = rivals.every(({ rank }) => rank >= best.rank * DOMINANT);
  return best.sameSound || aloneFits || dominates ? suggest(best) : undefined;
}

function withinTwoEdits(word: string, { before = '', after = '' }: SlotContext): WordSuggestion | undefined {
  if (word.length < SHORT_WORD || !symspellReady()) return undefined;
  const key = soundKey(word);
  const found = symspellSuggest(word).find(
    (near) =>
      near.distance === MAX_EDIT &&
      near.word.startsWith(word.slice(0, 2)) &&
      rankOf(near.word) < CORRECTION_RANK &&
      soundKey(near.word) === key &&
      slotVerdict(near.word, before, after) !== 'unfit',
  );
  return found && { word: found.word, reason: 'sounds-the-same' };
}

export function correctWord(word: string, context: SlotContext = {}): WordSuggestion | undefined {
  const form = normalizeToken(word);
  if (form.length < 4 || form.length > LONGEST_WORD || /\d/.test(form) || isModernWord(form))
    return undefined;
  if (isCommonWord(form)) return knownButUnwritten(form);
  return withinOneEdit(form, context) ?? withinTwoEdits(form, context);
}

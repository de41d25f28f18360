// Finds a spoken "send it" at the end of a dictation, however often it was said and whatever was heard after it.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { withMarksInPlace } from '../../../language/text/format/said-marks.ts';
import { callsSomebody, continuesSentence } from '../../../language/text/cues/last-request.ts';
import {
  ARABIC_ECHO,
  HALLUCINATION,
  SEND_RANK,
  SEND_TOKENS,
  type SendStrength,
  type SendToken,
} from '../tables/send-tokens.ts';
import { asksSomething, endsInIntention, runsOnFromIntention } from './prepare.ts';

/** A stretch of the utterance between punctuation. */
interface Piece {
  start: number;
  body: string;
  /** The punctuation that ended it. */
  end: string;
}

interface Word {
  text: string;
  /** Where its token begins in the piece. */
  at: number;
}

type Reading =
  | { kind: 'none' }
  /** Adds nothing, but the tail may go on before it. */
  | { kind: 'weak' }
  | { kind: 'send'; strength: SendStrength; count: number }
  /** Send words at the end of ordinary ones. */
  | { kind: 'bare'; count: number; at: number };

interface Tail {
  strength: SendStrength | null;
  count: number;
  /** Where it begins in the utterance. */
  start: number;
  before: Piece | undefined;
}

const PIECE_END = /(?<![.!?,;:،؟؛…])[.!?,;:،؟؛…]+(?=\s|$)|[\r\n]+/g;
const SENTENCE_END = /[.!…\r\n]/;
const QUESTION_END = /[?؟]/;
const SEND_HEAD_END = new RegExp(
  String.raw`(?:[.,;:،؛]+|(?:^|\s)${either('and then|and now|then|and|و')})$`,
  'i',
);

/** "Press enter" can be the next step of "type your password", and "send it" is none of "hold the lift". */
const NAMES_A_KEY = /\b(?:enter|return)\b|[اإ]نتر/i;
/** "Print it, sign it, and send it" */
const JOINED_ON = /^\s*(?:and|then)\b(?:\s+then\b)?/i;
const SEND_LEADS = wordSet('and then so now ok okay please just و يلا خلاص طيب تمام بقي');
const ECHO_JUNK = wordSet('of a the to uh um');
/** After these, "send it" belongs to the sentence. */
const BARE_GUARD = new RegExp(
  String.raw`\b${either(
    'to|i|we|they|he|she|you|me|us|him|her|them|did|do|does|not',
    "will|shall|can|could|should|would|must|may|might|gonna|wanna|let'?s|i'?d|i'?ve|we'?ve",
  )}\s*$`,
  'i',
);

function piecesOf(utterance: string): Piece[] {
  const pieces: Piece[] = [];
  let start = 0;
  for (const { 0: end, index } of utterance.matchAll(PIECE_END)) {
    pieces.push({ start, body: utterance.slice(start, index), end });
    start = index + end.length;
  }
  pieces.push({ start, body: utterance.slice(start), end: '' });
  return pieces.filter(({ body }) => body.trim());
}

function wordsOf(body: string): Word[] {
  return [...body.matchAll(/\S+/g)].flatMap(({ 0: token, index }) =>
    splitWords(normalizeForMatch(token)).map((text) => ({ text, at: index })),
  );
}

/** The send tokens that the words end in, earliest first, and the words before them. */
function closingTokens(words: readonly Word[]): { tokens: SendToken[]; before: Word[] } {
  const tokens: SendToken[] = [];
  let end = words.length;
  const endsHere = (token: SendToken) =>
    token.words.every((word, index) => words[end - token.words.length + index]?.text === word);
  for (let token = SEND_TOKENS().find(endsHere); token; token = SEND_TOKENS().find(endsHere)) {
    tokens.unshift(token);
    end -= token.words.length;
  }
  return { tokens, before: words.slice(0, end) };
}

function stronger(first: SendStrength | null, second: SendStrength): SendStrength {
  return first && SEND_RANK[first] >= SEND_RANK[second] ? first : second;
}

function readPiece({ body }: Piece): Reading {
  const words = wordsOf(body);
  const { tokens, before } = closingTokens(words);
  const [earliest] = tokens;
  if (!earliest) {
    const said = words.map(({ text }) => text).join(' ');
    return { kind: said === 'it' || ARABIC_ECHO(said) ? 'weak' : 'none' };
  }
  const strengths = tokens.flatMap(({ strength }) => (strength === 'enter' ? [] : [strength]));
  const strength = strengths.reduce<SendStrength | null>(stronger, null);
  const count = strengths.length;

  if (before.every(({ text }) => SEND_LEADS.has(text))) {
    if (!strength) return { kind: 'weak' };
    return strength === 'sent' && before.length > 0 ? { kind: 'none' } : { kind: 'send', strength, count };
  }
  if (before.length === 1 && ECHO_JUNK.has(before[0]?.text ?? '') && strength !== 'sent')
    return { kind: 'weak' };

  const at = words[before.length]?.at ?? 0;
  const head = body.slice(0, at);
  const isPlainRequest = earliest.strength === 'canon' && earliest.words.length >= 2;
  const isPartOfSentence = runsOnFromIntention(head) || BARE_GUARD.test(head) || asksSomething(body);
  return isPlainRequest && !isPartOfSentence ? { kind: 'bare', count, at } : { kind: 'none' };
}

function readTail(pieces: readonly Piece[]): Tail {
  const tail: Tail = { strength: null, count: 0, start: 0, before: undefined };
  for (const piece of pieces.toReversed()) {
    const reading: Reading = QUESTION_END.test(piece.end) ? { kind: 'none' } : readPiece(piece);
    if (reading.kind === 'none') return { ...tail, before: piece };
    if (reading.kind === 'bare') {
      return {
        ...tail,
        strength: 'canon',
        count: tail.count + reading.count,
        start: piece.start + reading.at,
      };
    }
    tail.start = piece.start;
    if (reading.kind === 'send') {
      tail.count += reading.count;
      tail.strength = stronger(tail.strength, reading.strength);
    }
  }
  return tail;
}

/** The less sure the words are, the clearer the break before them must be. */
function standsApart({ strength, before }: Tail): boolean {
  if (!before || SENTENCE_END.test(before.end) || strength === 'fuzzy') return true;
  // "Did you get the photo? Sent it."
  if (QUESTION_END.test(before.end)) return strength !== 'sent';
  return strength === 'canon' && !endsInIntention(`${before.body} `);
}

/** The text to type before sending. Null for an utterance that does not end in a send. */
export function sendTail(said: string): string | null {
  const utterance = withMarksInPlace(said);
  const pieces = piecesOf(utterance);
  const spoken = pieces.findLastIndex(({ body }) => !HALLUCINATION(normalizeForMatch(body))) + 1;
  const tail = readTail(pieces.slice(0, spoken));
  if (!tail.strength || !standsApart(tail)) return null;
  // Said twice, it is meant. "To send it, press enter" is one sentence.
  const lastStart = pieces[spoken - 1]?.start ?? 0;
  const asksFor = NAMES_A_KEY.test(utterance.slice(tail.start)) ? 'key' : 'sending';
  const isPart = [tail.start, lastStart].some((start) => {
    const [joined = ''] = JOINED_ON.exec(utterance.slice(start)) ?? [];
    return continuesSentence(utterance.slice(0, start) + joined, asksFor);
  });
  if (tail.count === 1 && (isPart || callsSomebody(utterance.slice(0, tail.start)))) return null;

  return said.slice(0, tail.start).trim().replace(SEND_HEAD_END, '').trim();
}

// The order of a letter: whoever writes and whom they write to, the date and the subject, the greeting. And room to sign.
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { textOf } from '../text/spans.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { isGreeting } from './kinds.ts';

/** Addresses, a date and the subject may stand before the greeting. */
const BLOCKS_AT_HEAD = 10;
const LONGEST_LINE_AT_HEAD = 60;
const MOST_WORDS_OF_NAME = 3;

const SUBJECT = new RegExp(
  `^${anyOf('subject, re, betreff, objet, asunto, oggetto, konu, الموضوع')}\\s*:`,
  'iu',
);

const linesOf = (block: MarkdownBlock | undefined) =>
  block?.type === 'p' ? textOf(block.c).split('\n') : [];
const greets = (block: MarkdownBlock | undefined) => isGreeting(linesOf(block)[0] ?? '');

/** A writer may have put it over the greeting, as a line in bold. */
const isSubject = (block: MarkdownBlock | undefined) =>
  block?.type === 'p' &&
  (SUBJECT.test(textOf(block.c)) || (block.c.length === 1 && block.c[0]?.t === 'strong'));

/** A name ends with a full stop as in "Lauf e.V.", and a sentence with more words before it. */
const isSentence = (line: string) =>
  line.length > LONGEST_LINE_AT_HEAD ||
  (/[.!?؟]\s*$/.test(line) && (line.match(/\S+/g) ?? []).length > MOST_WORDS_OF_NAME);

/** Where a letter begins to talk, after short lines such as an address. */
function textAt(blocks: readonly MarkdownBlock[], from: number): number {
  const at = blocks.findIndex(
    (block, index) =>
      index >= from && !isSubject(block) && (block.type !== 'p' || linesOf(block).some(isSentence)),
  );
  return at < 0 ? blocks.length : at;
}

/**
 * Where the greeting stands, or else where the text begins. Of greetings the last one counts: «سعادة العميد» may name whom the
 * letter is for, and «السلام عليكم» follow. One in any other language is a line that ends with a comma.
 */
function greetingAt(blocks: readonly MarkdownBlock[]): number {
  const known = blocks.slice(0, BLOCKS_AT_HEAD).findIndex(greets);
  if (known >= 0) return blocks.slice(0, Math.max(known + 1, textAt(blocks, known))).findLastIndex(greets);
  const text = textAt(blocks, 0);
  const own = blocks.slice(0, Math.min(text, BLOCKS_AT_HEAD)).findLastIndex((block) => {
    const [line = '', ...more] = linesOf(block);
    return more.length === 0 && /[,،]\s*$/.test(line);
  });
  if (own >= 0) return own;
  return text > BLOCKS_AT_HEAD || text === blocks.length ? 0 : text;
}

/**
 * Whether a line speaks to somebody, so that it belongs to the greeting below it, as in «السيدة نادية شوقي،» and «تحية طيبة
 * وبعد،». Without a comma it may also be the address, unless both addresses stand above it.
 */
function opensGreeting(blocks: readonly MarkdownBlock[], at: number): boolean {
  const [line = '', ...more] = linesOf(blocks[at]);
  return more.length === 0 && (/،\s*$/.test(line) || (at >= 2 && isGreeting(line)));
}

/** Where the date belongs: above the subject. */
export function headAt(blocks: readonly MarkdownBlock[]): number {
  const last = greetingAt(blocks);
  const greeting = greets(blocks[last]) && opensGreeting(blocks, last - 1) ? last - 1 : last;
  return isSubject(blocks[greeting - 1]) ? greeting - 1 : greeting;
}

/** Whether its own text says what it is about. */
export const hasSubject = (blocks: readonly MarkdownBlock[]) => isSubject(blocks[headAt(blocks)]);

const LONGEST_CLOSING = 60;
const CLOSING = new RegExp(
  `${WORD_START}(?:${anyOf(
    [
      'regards, sincerely, faithfully, truly, wishes, respectfully, cordially, yours',
      'Grüße, Grüßen, Gruß, Gruss, Grüsse, hochachtungsvoll',
      'cordialement, salutations, atentamente, saludos, saluti, atenciosamente, cumprimentos, groet, groeten',
      'saygılarımla, saygılarımızla, poważaniem',
    ].join(),
  )}|(?:و|ال)*(?:احترام|تقدير|تحيات|تحية)\\p{L}*)${WORD_END}`,
  'iu',
);
const ROOM: readonly InlineRun[] = [{ t: 'br' }, { t: 'br' }, { t: 'br' }];

const wordsIn = (text: string) => text.match(/[\p{L}\p{M}]+/gu) ?? [];

/**
 * Where more than one person signs, a line of the letter's head names them together, as "Robert and Anna Whitlock". Each has
 * room of their own. A firm stands in a line of its own there, and below the name of the one who signs for it.
 */
function withRoomForOthers(blocks: readonly MarkdownBlock[], closing: number): MarkdownBlock[] {
  const senders = blocks
    .slice(0, greetingAt(blocks))
    .flatMap(linesOf)
    .map((line) => new Set(wordsIn(line)));
  const areSenders = (words: readonly string[]) =>
    senders.some((together) => words.every((word) => together.has(word)));
  let last: string[] = [];
  const signsToo = (line: string) => {
    const words: string[] = wordsIn(line);
    const isName = words.length > 1 && !/\d/.test(line) && areSenders(words);
    const isOther = isName && last.length > 0 && !last.every((word) => words.includes(word));
    const isTogether = isOther && areSenders([...last, ...words]);
    if (isName) last = words;
    return isTogether;
  };
  return blocks.map((block, at) => {
    if (at < closing || block.type !== 'p') return block;
    const lines = textOf(block.c).split('\n').map(signsToo);
    let line = 0;
    const runs = block.c.flatMap((run) => (run.t === 'br' && lines[++line] ? [run, ...ROOM] : [run]));
    return { type: 'p', c: lines[0] ? [...ROOM.slice(1), ...runs] : runs };
  });
}

const isClosing = (line: string) =>
  line.length <= LONGEST_CLOSING && CLOSING.test(line) && !/[.?؟:]\s*$/.test(line);

/** "Signature: ____", or a line with nothing before it. */
const LINE_TO_SIGN = new RegExp(
  `(?:^|\\n)\\s*_{4,}|${anyOf('signature, signed, sign, unterschrift, firma, imza, podpis, التوقيع, توقيع')}\\s*:?\\s*_{3,}`,
  'iu',
);

/** Without a closing, a letter is signed above the name of its sender, if it ends with that. */
function withRoomAboveName(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const head = new Set(blocks.slice(0, greetingAt(blocks)).flatMap(linesOf));
  const at = blocks.findLastIndex((block) => linesOf(block).some((line) => line.trim()));
  const name = blocks[at];
  const isName = at > greetingAt(blocks) && name?.type === 'p' && head.has(linesOf(name)[0] ?? '');
  return isName ? blocks.with(at, { type: 'p', c: [...ROOM, ...name.c] }) : [...blocks];
}

/** A letter ends with a closing, and the name below it. Between them it is signed. */
export function withRoomToSign(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const at = blocks.findLastIndex(
    (block) => block.type === 'p' && textOf(block.c).split('\n').some(isClosing),
  );
  const closing = blocks[at];
  if (blocks.slice(Math.max(0, at)).some((block) => LINE_TO_SIGN.test(linesOf(block).join('\n'))))
    return [...blocks];
  if (at <= greetingAt(blocks) || closing?.type !== 'p') return withRoomAboveName(blocks);
  const lines = textOf(closing.c).split('\n');
  const line = lines.findIndex(isClosing);
  const isLastLine = line === lines.length - 1;
  const hasRoom = lines[line + 1] === '' || (isLastLine && at === blocks.length - 1);
  if (hasRoom) return [...blocks];
  const breaks = closing.c.flatMap((run, index) => (run.t === 'br' ? [index] : []));
  const end = isLastLine ? closing.c.length : (breaks[line] ?? closing.c.length);
  const signed = blocks.with(at, {
    type: 'p',
    c: [...closing.c.slice(0, end), ...ROOM, ...closing.c.slice(end)],
  });
  return withRoomForOthers(signed, at);
}

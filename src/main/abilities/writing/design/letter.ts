// The order of a letter: whoever writes and whom they write to, the date and the subject, the greeting. And room to sign.
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { textOf } from '../text/spans.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { isGreeting } from './kinds.ts';

/** Addresses and a date may stand before it. */
const BLOCKS_BEFORE_GREETING = 10;

/** Where the greeting stands, or 0 where there is none. */
function greetingAt(blocks: readonly MarkdownBlock[]): number {
  return Math.max(
    0,
    blocks
      .slice(0, BLOCKS_BEFORE_GREETING)
      .findIndex((block) => block.type === 'p' && isGreeting(textOf(block.c).split('\n')[0] ?? '')),
  );
}

const SUBJECT = new RegExp(
  `^${anyOf('subject, re, betreff, objet, asunto, oggetto, konu, الموضوع')}\\s*:`,
  'iu',
);

/** Where the date belongs: above the subject, which a writer may have put over the greeting as a line in bold. */
export function headAt(blocks: readonly MarkdownBlock[]): number {
  const greeting = greetingAt(blocks);
  const above = blocks[greeting - 1];
  if (above?.type !== 'p') return greeting;
  const isSubject = SUBJECT.test(textOf(above.c)) || (above.c.length === 1 && above.c[0]?.t === 'strong');
  return isSubject ? greeting - 1 : greeting;
}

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

/** Where more than one person signs, all their names stand in the letter's head too. Each has room of their own. */
function withRoomForOthers(blocks: readonly MarkdownBlock[], closing: number): MarkdownBlock[] {
  const head = blocks.slice(0, greetingAt(blocks));
  const senders = new Set(head.flatMap((block) => (block.type === 'p' ? wordsIn(textOf(block.c)) : [])));
  let last = '';
  /** Whether a line is the name of one more. A firm that is called after its owner is none. */
  const signsToo = (line: string) => {
    const words = wordsIn(line);
    const isName = words.length > 1 && !/\d/.test(line) && words.every((word) => senders.has(word));
    const isOther = isName && last !== '' && !line.includes(last);
    if (isName) last = line.trim();
    return isOther;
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

/** A letter ends with a closing, and the name below it. Between them it is signed. */
export function withRoomToSign(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const at = blocks.findLastIndex(
    (block) => block.type === 'p' && textOf(block.c).split('\n').some(isClosing),
  );
  const closing = blocks[at];
  if (at <= greetingAt(blocks) || closing?.type !== 'p') return [...blocks];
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

// Lays a dictation out as a list or in paragraphs, without a model.
import type { FormatMode, ListMode } from '../../../../shared/text/format-mode.ts';
import { trimEndOf, trimStartOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { readSpokenList, type SpokenList } from '../cues/spoken-list.ts';

const LISTS: Record<ListMode, { marker: RegExp; prefix: (position: number) => string }> = {
  bullets: { marker: /^\s*[-*•]\s/, prefix: () => '- ' },
  numbered: { marker: /^\s*\d+[.)]\s/, prefix: (position) => `${position}. ` },
  checklist: { marker: /^\s*[-*]\s*\[[ xX]\]\s/, prefix: () => '- [ ] ' },
};

const ONE_TO_TEN = '(?:one|two|three|four|five|six|seven|eight|nine|ten)';
const SEQUENCE_WORD = [
  'after (?:that|which|this)',
  'first of all',
  `number ${ONE_TO_TEN}`,
  `${ONE_TO_TEN} is`,
  'firstly|secondly|thirdly|fourthly|fifthly',
  'first|second|third|fourth|fifth|sixth|seventh|eighth|ninth|tenth',
  'afterwards|finally|lastly|eventually',
  'then|next|also|additionally|plus|furthermore|moreover',
  'another (?:thing|one|point|item)',
  'last but not least',
].join('|');
/** Matched on text whose white space is already collapsed. */
const SEQUENCE_BREAK = new RegExp(
  String.raw`(?:^|[,;.!?] ?| )(?:and )?(?:${SEQUENCE_WORD})[,:]? (?=[\p{L}\p{N}\u0002])`,
  'iu',
);
/** Not after "Mr." or an initial. */
const SENTENCE_BREAK = /(?<=[.!?])(?<!\b(?:Mrs?|Ms|Dr|Prof|St|No|vs|\p{Lu})\.)\s+(?=[\p{Lu}\d])/u;

const FEWEST_SENTENCES_TO_BREAK = 5;
/** "It was late. It was cold." goes on in one paragraph for longer. */
const FEWEST_WORDS_TO_BREAK = 20;
const SENTENCES_PER_PARAGRAPH = 3;

function cleanItems(pieces: readonly string[]): string[] {
  return pieces
    .map((piece) => collapseSpaces(trimEndOf(trimStartOf(piece, /[\s,;:.—-]/), /[\s,;]/)))
    .filter(Boolean);
}

/** From the surest sign of a list to the weakest. */
const SPLITS: readonly ((text: string) => string[])[] = [
  (text) => text.split(/[\n;]+/),
  (text) => collapseSpaces(text).split(SEQUENCE_BREAK),
  (text) => text.split(SENTENCE_BREAK),
];

function splitSpokenItems(text: string): string[] {
  for (const split of SPLITS) {
    const items = cleanItems(split(text));
    if (items.length > 1 && items.every((item) => item.length > 1)) return items;
  }
  return [];
}

const NO_LIST: SpokenList = { lead: '', items: [] };

function toList(text: string, mode: ListMode, isAskedFor: boolean): string {
  const trimmed = text.trim();
  const { marker, prefix } = LISTS[mode];
  const lines = trimmed.split('\n').filter((line) => line.trim());
  if (lines.length >= 2 && lines.every((line) => marker.test(line))) return trimmed;
  const split = splitSpokenItems(trimmed);
  const { lead, items } =
    split.length > 0 ? { lead: '', items: split } : (readSpokenList(trimmed, isAskedFor) ?? NO_LIST);
  if (items.length === 0) return trimmed;
  const listed = items.map((item, index) => prefix(index + 1) + upperFirst(item));
  return [...(lead ? [`${lead}:`] : []), ...listed].join('\n');
}

/** Breaks one long line into paragraphs. A text that has line breaks of its own is left as it is. */
function paragraphs(text: string): string {
  const trimmed = text.trim();
  const sentences = trimmed.split(SENTENCE_BREAK);
  const isShort =
    sentences.length < FEWEST_SENTENCES_TO_BREAK || splitWords(trimmed).length < FEWEST_WORDS_TO_BREAK;
  if (trimmed.includes('\n') || isShort) return trimmed;
  const groups = Map.groupBy(sentences, (_, index) => Math.floor(index / SENTENCES_PER_PARAGRAPH));
  return Array.from(groups.values(), (group) => group.join(' ')).join('\n\n');
}

/** `isAskedFor` says that the person asked for this layout with the words themselves. */
export function formatInstant(text: string, formatMode: FormatMode, isAskedFor = false): string {
  if (formatMode === 'prose') return paragraphs(text);
  const isList = formatMode === 'bullets' || formatMode === 'numbered' || formatMode === 'checklist';
  return isList ? toList(text, formatMode, isAskedFor) : text;
}

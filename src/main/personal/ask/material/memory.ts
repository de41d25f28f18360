// The user's memory on the page of material.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import type { MemoryIndexEntry } from '../../../agent/memory/sections/index-entries.ts';
import { logger } from '../../../core/log/logger.ts';
import type { AskSources, MemoryPassage } from './ask-sources.ts';
import type { PageWriter } from './page-writer.ts';

const KEY_CHARS = 80;
export const QUOTE_CHARS = 280;
const ITEM_CHARS = 1200;
const MAX_ITEMS = 8;

const ABOUT_USER = wholeWords(
  'about me|who am i|know about me|what (?:am i|do i) (?:working on|work on|do)',
  'my (?:work|job|projects?|business|company|preferences|life|profile|goals|team|clients)',
);
const ABOUT_USER_AR = /(?:^| )(?:عني|انا مين|شغلي|مشاريعي|مشروعي|تفضيلاتي)(?= |$)/;

export function aboutTheUser(question: string): boolean {
  return ABOUT_USER.test(question) || ABOUT_USER_AR.test(normalizeForMatch(question));
}

export function memoryKey(id: string): string {
  return `mem:${id.replace(/[^\p{L}\p{N}_.:-]+/gu, '-').slice(0, KEY_CHARS)}`;
}

function citationOf({ id, title, text }: MemoryPassage): AskCitation {
  return {
    key: memoryKey(id),
    kind: 'memory',
    meetingId: null,
    noteId: null,
    atMs: 0,
    quote: cutText(text.trim(), QUOTE_CHARS),
    label: title || 'Memory',
  };
}

export function appendMemory(items: readonly MemoryPassage[], page: PageWriter, maxChars = ITEM_CHARS): void {
  const entries = items
    .filter(({ id, text }) => id && text.trim())
    .map((item) => ({ item, citation: citationOf(item) }))
    .filter(({ citation }) => !page.passages.has(citation.key))
    .map(({ item, citation }) => ({
      line: `[${citation.key}] ${item.title}: ${cutText(item.text.trim(), maxChars)}`,
      citation,
    }));
  page.section("What the user's memory says (facts they saved or confirmed):", entries);
}

/** The first passages for a query; none when the memory cannot be read. */
export function recalled({ memory }: AskSources, query: string, max = MAX_ITEMS): MemoryPassage[] {
  try {
    return memory?.(query).slice(0, max) ?? [];
  } catch (error) {
    logger('meet:ask').warn('memory could not be read — answering without it:', error);
    return [];
  }
}

const CATEGORY_ORDER: readonly MemoryCategory[] = [
  'profile',
  'projects',
  'business',
  'people',
  'preferences',
  'tools',
  'personal',
];

type Candidate = Pick<MemoryIndexEntry, 'section' | 'category' | 'facts' | 'file' | 'offset'>;

/** Further sections that say most about the user, for a question whose words find few. */
export function memoryTopUp<Entry extends Candidate>(
  entries: readonly Entry[],
  shown: ReadonlySet<string>,
  limit: number,
): Entry[] {
  const rank = ({ category }: Entry) => {
    const place = CATEGORY_ORDER.indexOf(category);
    return place < 0 ? CATEGORY_ORDER.length : place;
  };
  return entries
    .filter(({ section }) => !shown.has(section))
    .toSorted(
      (one, other) =>
        rank(one) - rank(other) ||
        other.facts - one.facts ||
        one.file.localeCompare(other.file) ||
        one.offset - other.offset,
    )
    .slice(0, Math.max(0, limit));
}

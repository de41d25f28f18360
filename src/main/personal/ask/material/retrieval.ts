// A finished page of material, and the sections that are added to either kind of page.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import { SERVICE_LABELS } from '../../../../shared/ask/services.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { type DateRange, parseDateRange } from '../../index/question/date-range.ts';
import { intentsOf, type QuestionIntents } from '../../index/question/intents.ts';
import type { AppPassage } from '../apps/passages.ts';
import type { FollowUp } from '../answer/history.ts';
import type { AskMaterial, AskSources } from './ask-sources.ts';
import { startOf } from './meetings-on-page.ts';
import { aboutTheUser, appendMemory, QUOTE_CHARS, recalled } from './memory.ts';
import { PageWriter } from './page-writer.ts';

const APP_LABEL_CHARS = 120;
const EXTRA_BUDGET = 5000;
const EXTRA_ITEM_CHARS = 600;
const STUDY_BUDGET = 4000;
const STUDY_ITEM_CHARS = 500;
const STUDY_ITEMS = 4;

export interface AskRetrieval {
  page: string;
  /** All that the page lets an answer cite, by key. */
  passages: ReadonlyMap<string, AskCitation>;
  range: DateRange | null;
  /** How many meetings were read, or candidates ranked. */
  scanned: number;
  /** The ids of the meetings that the page lists. */
  listed: string[];
}

/** What both ways of making a page start from. */
export interface RetrievalQuestion extends FollowUp {
  question: string;
  now: Date;
  /** What was read in the connected apps. */
  external: readonly AppPassage[];
}

/** At most so many meetings are read. */
export const MAX_SCAN = 60;

export function isWithin(at: number, range: DateRange | null): boolean {
  return !range || (at >= range.from && at <= range.to);
}

/** The oldest first. */
export function meetingsWithin(range: DateRange | null, sources: AskSources): Meeting[] {
  return sources
    .meetings()
    .filter((meeting) => isWithin(startOf(meeting), range))
    .toSorted((one, other) => startOf(one) - startOf(other));
}

export function intentsFor({ question, context, carry }: RetrievalQuestion): QuestionIntents {
  return intentsOf(carry ? `${context} ${question}` : question);
}

function saidPeriod({ question, context, carry, now }: RetrievalQuestion): DateRange | null {
  return parseDateRange(question, now) ?? (carry ? parseDateRange(context, now) : null);
}

/** "Do I have a meeting on Friday?" */
export function isAhead(asked: RetrievalQuestion): boolean {
  return (saidPeriod(asked)?.from ?? 0) > asked.now.getTime();
}

/** In which the records lie. Days to come have none, and are told of in those of any day. */
export function periodOf(asked: RetrievalQuestion): DateRange | null {
  return isAhead(asked) ? null : saidPeriod(asked);
}

function appCitation({ key, service, title, text, url }: AppPassage): AskCitation {
  return {
    key,
    kind: 'source',
    meetingId: null,
    noteId: null,
    atMs: 0,
    quote: cutText(text, QUOTE_CHARS),
    label: cutText(`${SERVICE_LABELS[service]} · ${title}`, APP_LABEL_CHARS),
    service,
    url,
  };
}

export function appendExternal(items: readonly AppPassage[], page: PageWriter, maxChars = Infinity): void {
  for (const [service, found] of Map.groupBy(items, (item) => item.service)) {
    const entries = found.map((item) => ({
      line: `[${item.key}] ${cutText(item.text.replace(/\s*\n\s*/g, ' — '), maxChars)}`,
      citation: appCitation(item),
    }));
    page.section(`From ${SERVICE_LABELS[service]} (read just now, read-only):`, entries);
  }
}

/** The index's own page, with memory and what the apps gave. */
export function retrieveFromGraph(
  material: AskMaterial,
  sources: AskSources,
  asked: RetrievalQuestion,
): AskRetrieval {
  const extra = new PageWriter(EXTRA_BUDGET, material.passages);
  if (aboutTheUser(asked.question)) appendMemory(recalled(sources, asked.question), extra, EXTRA_ITEM_CHARS);
  appendExternal(asked.external, extra, EXTRA_ITEM_CHARS);
  return {
    page: `${material.page}\n\n${extra.text}`.trim(),
    passages: extra.passages,
    range: periodOf(asked),
    scanned: material.scanned,
    listed: [],
  };
}

/** With what the memory says of the learner. */
export function withStudyMemory(
  retrieval: AskRetrieval,
  sources: AskSources,
  question: string,
): AskRetrieval {
  const query = `Learner's study goals, relevant background, preferred explanations and communication style for: ${question}`;
  const extra = new PageWriter(STUDY_BUDGET, retrieval.passages);
  appendMemory(recalled(sources, query, STUDY_ITEMS), extra, STUDY_ITEM_CHARS);
  if (!extra.text) return retrieval;
  return { ...retrieval, page: `${retrieval.page}\n\n${extra.text}`, passages: extra.passages };
}

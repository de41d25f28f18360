// The page of material for a question that the index cannot answer, or that is about one meeting: read from the
// meetings, notes and memory themselves.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { selfIdOf, speakerLabel } from '../../../../shared/meetings/own-words.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { countWords, rankCounted } from '../../index/question/bm25.ts';
import type { DateRange } from '../../index/question/date-range.ts';
import { namedPeople } from '../../index/question/named-people.ts';
import { tokenize, wordsToFind } from '../../index/question/tokenize.ts';
import type { AskSources } from './ask-sources.ts';
import { choosePassages } from './choose-passages.ts';
import { momentCitation, passagesOf } from './meeting-passages.ts';
import { blockOf, type MeetingBlock, sizeOf, startOf, writeBlock, writeList } from './meetings-on-page.ts';
import { appendMemory, QUOTE_CHARS, recalled } from './memory.ts';
import { PageWriter } from './page-writer.ts';
import {
  appendExternal,
  type AskRetrieval,
  intentsFor,
  isWithin,
  MAX_SCAN,
  meetingsWithin,
  periodOf,
  type RetrievalQuestion,
} from './retrieval.ts';

const PAGE_BUDGET = { oneMeeting: 42_000, everything: 20_000 };
const NOTE_CHARS = 1200;
const MAX_NOTES = 5;
/** Notes, and as many moments of meetings. */
const FROM_OTHER_DAYS = 4;

export interface RecordsQuestion extends RetrievalQuestion {
  /** Answer from that meeting alone. */
  scope?: string;
  /** Further words of the extra look. */
  extraQuery?: string;
  /** A meeting that the extra look reads whole. */
  extraMeetingId?: string;
}

/** The oldest first. */
async function readWraps(sources: AskSources, ids: ReadonlySet<string>): Promise<Wrap[]> {
  const pace = pacer();
  const wraps: Wrap[] = [];
  for (const id of ids) {
    const wrap = sources.wrap(id);
    if (wrap) wraps.push(wrap);
    await pace();
  }
  return wraps.sort((one, other) => startOf(one) - startOf(other));
}

/** What is told of each meeting. `wholeMeeting` is the one that was asked about. */
async function blocksOf(
  wraps: readonly Wrap[],
  asked: RetrievalQuestion,
  wanted: ReadonlySet<string>,
  wholeMeeting: string | undefined,
): Promise<MeetingBlock[]> {
  const intents = intentsFor(asked);
  const passages = await passagesOf(wraps, wanted);
  const names = wraps.flatMap(({ participants, segments }) => [
    ...participants.map(({ name }) => name),
    ...new Set(segments.map(({ speaker }) => speaker)),
  ]);
  const chosen = choosePassages({
    passages,
    intents,
    people: namedPeople(`${asked.context} ${asked.question}`, names),
    wholeMeeting,
    newestMeetings: wraps.map(({ meetingId }) => meetingId).toReversed(),
  });
  const byWrap = Map.groupBy(passages, ({ wrap }) => wrap);
  return wraps
    .map((wrap) => {
      const isAskedAbout = wrap.meetingId === wholeMeeting;
      return blockOf(wrap, { intents, isAskedAbout, passages: byWrap.get(wrap) ?? [], chosen });
    })
    .filter(({ lines }) => lines.length > 0);
}

/** Where there is no room for all, the oldest give way, but never the one that was asked about. */
function latestThatFit(
  blocks: readonly MeetingBlock[],
  room: number,
  wholeMeeting: string | undefined,
): MeetingBlock[] {
  const kept = [...blocks];
  while (kept.length > 1 && sum(kept.map(sizeOf)) > room)
    kept.splice(
      kept.findIndex(({ wrap }) => wrap.meetingId !== wholeMeeting),
      1,
    );
  return kept;
}

function noteEntry(note: Note): { line: string; citation: AskCitation } {
  const { id, text, title, createdAt, links } = note;
  const citation: AskCitation = {
    key: `note:${id}`,
    kind: 'note',
    meetingId: links.find(({ kind }) => kind === 'meeting')?.id ?? null,
    noteId: id,
    atMs: 0,
    quote: cutText(text, QUOTE_CHARS),
    label: title || 'A note',
  };
  const day = new Date(createdAt).toDateString();
  return { line: `[note:${id}] ${day}: ${cutText(text.trim(), NOTE_CHARS)}`, citation };
}

async function bestNotes(
  notes: readonly Note[],
  wanted: ReadonlySet<string>,
  count: number,
): Promise<Note[]> {
  const pace = pacer();
  const counted = [];
  for (const { title, text } of notes) {
    counted.push(countWords(tokenize(`${title} ${text}`), wanted));
    await pace();
  }
  return rankCounted(counted)
    .slice(0, count)
    .flatMap(({ index }) => notes[index] ?? []);
}

/** "The dinner on Thursday" may have been told of on any other day. */
async function toldOnOtherDays(
  sources: AskSources,
  wanted: ReadonlySet<string>,
  range: DateRange | null,
): Promise<{ line: string; citation: AskCitation }[]> {
  if (!range) return [];
  const isOther = (at: number) => !isWithin(at, range);
  const notes = current(sources.notes()).filter(({ createdAt }) => isOther(createdAt));
  const meetings = sources
    .meetings()
    .filter((meeting) => isOther(startOf(meeting)))
    .toSorted((one, other) => startOf(other) - startOf(one))
    .slice(0, MAX_SCAN);
  const passages = await passagesOf(await readWraps(sources, new Set(meetings.map(({ id }) => id))), wanted);
  const said = rankCounted(passages.map(({ words }) => words))
    .slice(0, FROM_OTHER_DAYS)
    .flatMap(({ index }) => passages[index] ?? [])
    .map(({ wrap, segment }) => {
      const citation = momentCitation(wrap, segment);
      const day = new Date(startOf(wrap)).toDateString();
      const speaker = speakerLabel(segment, selfIdOf(wrap));
      return { line: `[${citation.key}] ${day}, ${speaker}: ${segment.text.trim()}`, citation };
    });
  return [...(await bestNotes(notes, wanted, FROM_OTHER_DAYS)).map(noteEntry), ...said];
}

const current = (notes: readonly Note[]) => notes.filter(({ archived }) => !archived);

async function chooseNotes(
  notes: readonly Note[],
  wanted: ReadonlySet<string>,
  scope: string | undefined,
  range: DateRange | null,
): Promise<Note[]> {
  const isOfMeeting = ({ links }: Note) => links.some(({ kind, id }) => kind === 'meeting' && id === scope);
  if (scope) return current(notes).filter(isOfMeeting);
  const inRange = current(notes).filter(({ createdAt }) => isWithin(createdAt, range));
  return bestNotes(inRange, wanted, MAX_NOTES);
}

export async function retrieve(sources: AskSources, asked: RecordsQuestion): Promise<AskRetrieval> {
  const { question, context, scope, extraQuery = '', extraMeetingId, external } = asked;
  const wholeMeeting = scope ?? extraMeetingId;
  const { first: wantsFirst } = intentsFor(asked);
  const range = scope ? null : periodOf(asked);
  const meetings = meetingsWithin(range, sources);
  const scanned = (wantsFirst ? meetings : meetings.toReversed()).slice(0, MAX_SCAN).map(({ id }) => id);
  const ids = scope ? [scope] : [...scanned, ...(extraMeetingId ? [extraMeetingId] : [])];
  const wraps = await readWraps(sources, new Set(ids));

  const query = [question, extraQuery, context].filter(Boolean).join(' ');
  const wanted = wordsToFind(query);
  const blocks = await blocksOf(wraps, asked, wanted, wholeMeeting);

  const page = new PageWriter(scope ? PAGE_BUDGET.oneMeeting : PAGE_BUDGET.everything);
  const listed = scope ? [] : writeList(page, meetings, range, wraps);
  for (const block of wantsFirst ? blocks : latestThatFit(blocks, page.left, wholeMeeting))
    if (!writeBlock(page, block)) break;
  const notes = await chooseNotes(sources.notes(), wanted, scope, range);
  page.section('Notes the user wrote:', notes.map(noteEntry));
  page.section('From other days, where it fits the question:', await toldOnOtherDays(sources, wanted, range));
  if (!scope) {
    appendMemory(recalled(sources, query), page);
    appendExternal(external, page);
  }
  return { page: page.text, passages: page.passages, range, scanned: wraps.length, listed };
}

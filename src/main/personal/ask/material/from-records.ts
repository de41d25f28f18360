// The page of material for a question that the index cannot answer, or that is about one meeting: read from the
// meetings, notes and memory themselves.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { selfIdOf, speakerLabel } from '../../../../shared/meetings/own-words.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { countWords, rankCounted } from '../../index/question/bm25.ts';
import type { DateRange } from '../../index/question/date-range.ts';
import { intentsOf, type QuestionIntents } from '../../index/question/intents.ts';
import { namedPeople } from '../../index/question/named-people.ts';
import { tokenize } from '../../index/question/tokenize.ts';
import { namedKinds } from '../../index/retrieval/plan-words.ts';
import { formatDay, formatWhen } from '../../index/retrieval/describe.ts';
import type { AskSources } from './ask-sources.ts';
import { choosePassages } from './choose-passages.ts';
import { citeKey, type MeetingPassage, momentCitation, passagesOf } from './meeting-passages.ts';
import { appendMemory, QUOTE_CHARS, recalled } from './memory.ts';
import { PageWriter } from './page-writer.ts';
import { appendExternal, type AskRetrieval, periodOf, type RetrievalQuestion } from './retrieval.ts';

const MAX_SCAN = 60;
const LISTED = { first: 10, latest: 30 };
const MAX_LISTED = LISTED.first + LISTED.latest;
const PAGE_BUDGET = 42_000;
const ASK_PAGE_BUDGET = 20_000;
const MEETINGS_BUDGET = 6000;
const LIST_BUDGET = 6000;
/** So many of the moments that the index found are shown with what was said around them. */
const MAX_FOUND = 8;
const SUMMARY_CHARS = 4000;
const THOUGHTS_CHARS = 3000;
const NOTE_CHARS = 1200;
const MAX_NOTES = 5;

export interface RecordsQuestion extends RetrievalQuestion {
  /** Answer from that meeting alone. */
  scope?: string;
  /** Further words of the extra look. */
  extraQuery?: string;
  /** A meeting that the extra look reads whole. */
  extraMeetingId?: string;
}

const startOf = ({ startedAt }: { startedAt: string }) => Date.parse(startedAt) || 0;
const byStart = (one: { startedAt: string }, other: { startedAt: string }) => startOf(one) - startOf(other);

function isWithin(at: number, range: DateRange | null): boolean {
  return !range || (at >= range.from && at <= range.to);
}

async function readWraps(sources: AskSources, ids: readonly string[]): Promise<Wrap[]> {
  const pace = pacer();
  const wraps: Wrap[] = [];
  for (const id of ids) {
    const wrap = sources.wrap(id);
    if (wrap) wraps.push(wrap);
    await pace();
  }
  return wraps.sort(byStart);
}

function writeList(
  page: PageWriter,
  meetings: readonly Meeting[],
  range: DateRange | null,
  wraps: readonly Wrap[],
) {
  const isCut = meetings.length > MAX_LISTED;
  const cut = isCut ? `, showing the first ${LISTED.first} and the latest ${LISTED.latest}` : '';
  const heading = range
    ? `Meetings ${range.label} (${meetings.length}):`
    : `All meetings (${meetings.length}${cut}):`;
  const shown = isCut ? [...meetings.slice(0, LISTED.first), ...meetings.slice(-LISTED.latest)] : meetings;

  page.push(heading);
  for (const meeting of shown) {
    const { id, title, durationSec, participantNames, taskCount } = meeting;
    const wrap = wraps.find(({ meetingId }) => meetingId === id);
    const first = wrap?.segments.find(({ text }) => text.trim());
    const minutes = Math.max(1, Math.round((durationSec * SECOND_MS) / MINUTE_MS));
    const line =
      `- id ${id} — "${title}" — ${formatWhen(startOf(meeting))} — ${minutes} min — ` +
      `with ${participantNames.join(', ') || 'nobody named'} — ${taskCount} task(s)`;
    if (wrap && first)
      page.cite(`${line} — opens at [${citeKey(id, first.start)}]`, momentCitation(wrap, first));
    else page.push(line);
  }
  if (meetings.length === 0) page.push('- none');
  page.push('');
  return shown.map(({ id }) => id);
}

interface Line {
  line: string;
  citation?: AskCitation;
}

function taskLine({ title, ownerName, mine, duePhrase, due }: WrapTask): string {
  const when = duePhrase ? `, ${duePhrase}` : due ? `, due ${due}` : '';
  return `- ${title} — ${ownerName}${mine ? ' (You)' : ''}${when}`;
}

/** `isAskedAbout`: the one meeting of the question, of which all is told. */
function wrapLines(
  wrap: Wrap,
  intents: QuestionIntents,
  isAskedAbout: boolean,
  chosen: ReadonlySet<MeetingPassage>,
  own: readonly MeetingPassage[],
): Line[] {
  /** With the key of the moment that it came from. */
  const sourced = (line: string, segmentId: string | null): Line => {
    const segment = wrap.segments.find(({ id }) => id === segmentId);
    const citation = segment && momentCitation(wrap, segment);
    return citation ? { line: `${line} [${citation.key}]`, citation } : { line };
  };
  const section = (heading: string, isWanted: boolean, lines: Line[]) =>
    isWanted && lines.length > 0 ? [{ line: heading }, ...lines] : [];

  const summary = cutText(wrap.summary?.markdown.trim() ?? '', SUMMARY_CHARS);
  const thoughts = cutText(wrap.thoughts?.trim() ?? '', THOUGHTS_CHARS);
  const tasks = wrap.tasks.filter(({ status }) => status !== 'dismissed');
  return [
    ...section(
      'Summary (written after the meeting, not quotable):',
      isAskedAbout,
      summary ? [{ line: summary }] : [],
    ),
    ...section("The user's own notes:", isAskedAbout, thoughts ? [{ line: thoughts }] : []),
    ...section(
      'Tasks:',
      isAskedAbout || intents.tasks,
      tasks.map((task) => sourced(taskLine(task), task.sourceSegmentId)),
    ),
    ...section(
      'Decided:',
      isAskedAbout || intents.decisions,
      (wrap.decisions ?? []).map(({ text, by, segmentId }) =>
        sourced(`- ${text}${by ? ` (${by})` : ''}`, segmentId),
      ),
    ),
    ...section(
      'Left open:',
      isAskedAbout,
      (wrap.openQuestions ?? []).map(({ text, segmentId }) => sourced(`- ${text}`, segmentId)),
    ),
    ...section('Transcript passages:', true, transcriptLines(wrap, chosen, own)),
  ];
}

/** Each chosen passage stands between its neighbours. */
function transcriptLines(
  wrap: Wrap,
  chosen: ReadonlySet<MeetingPassage>,
  own: readonly MeetingPassage[],
): Line[] {
  const isShown = (passage: MeetingPassage | undefined) => passage !== undefined && chosen.has(passage);
  const shown = own.filter((passage, at) => [own[at - 1], passage, own[at + 1]].some(isShown));
  const selfId = selfIdOf(wrap);
  return shown.flatMap(({ segment, at }, place) => {
    const before = shown[place - 1];
    const citation = momentCitation(wrap, segment);
    const speaker = speakerLabel(segment, selfId);
    return [
      ...(before && before.at + 1 !== at ? [{ line: '…' }] : []),
      { line: `[${citation.key}] ${speaker}: ${segment.text.trim()}`, citation },
    ];
  });
}

function headingOf(wrap: Wrap): string {
  const names = wrap.participants.map(({ name }) => name).join(', ') || 'nobody named';
  return `## "${wrap.title}" — id ${wrap.meetingId} — ${formatDay(startOf(wrap))} — with ${names}`;
}

/** False when not even its heading fits. */
function writeWrap(page: PageWriter, wrap: Wrap, lines: readonly Line[]): boolean {
  if (!page.push(headingOf(wrap))) return false;
  for (const { line, citation } of lines)
    if (!(citation ? page.cite(line, citation) : page.push(line))) break;
  page.push('');
  return true;
}

interface Block {
  wrap: Wrap;
  lines: Line[];
  isAskedAbout: boolean;
}

/** Where there is no room for all, the oldest give way, but never the one that was asked about. */
function latestThatFit(blocks: readonly Block[], room: number): Block[] {
  const kept = [...blocks];
  const size = ({ wrap, lines }: Block) =>
    sum([headingOf(wrap), ...lines.map(({ line }) => line), ''].map((line) => line.length + 1));
  while (kept.length > 1 && sum(kept.map(size)) > room)
    kept.splice(
      kept.findIndex(({ isAskedAbout }) => !isAskedAbout),
      1,
    );
  return kept;
}

function intentsFor({ question, context, carry }: RetrievalQuestion): QuestionIntents {
  return intentsOf(carry ? `${context} ${question}` : question);
}

/** All of a meeting that is short enough; of a longer one what fits the question best. */
async function linesOfWhole(wrap: Wrap, { question, context }: RetrievalQuestion, intents: QuestionIntents) {
  const { meetingId, participants } = wrap;
  const own = await passagesOf([wrap], new Set(tokenize(`${question} ${context}`)));
  const names = participants.map(({ name }) => name);
  const chosen = choosePassages({
    passages: own,
    intents,
    people: namedPeople(question, names),
    wholeMeeting: meetingId,
    newestMeetings: [meetingId],
  });
  return wrapLines(wrap, intents, true, chosen, own);
}

async function linesAround(shown: AskRetrieval['passages'], wrap: Wrap, intents: QuestionIntents) {
  const isShown = ({ start }: MeetSegment) => shown.has(citeKey(wrap.meetingId, start));
  const own = wrap.segments.some(isShown) ? await passagesOf([wrap], new Set()) : [];
  const chosen = own.filter(({ segment }) => isShown(segment));
  return wrapLines(wrap, intents, false, new Set(chosen), own);
}

/**
 * What was said around the moments that the index found: it finds single lines, and "Forty a month" has no word of "What
 * does the garage cost?". Nor has "Send the deck" one of "What did I promise?", so the decisions and tasks of those
 * meetings, and of the question's period, are told to who asks for them. `readWhole` is a meeting that the model asked for.
 */
export async function withMeetings(
  retrieval: AskRetrieval,
  sources: AskSources,
  asked: RetrievalQuestion,
  readWhole = '',
): Promise<AskRetrieval> {
  const { range, passages } = retrieval;
  const intents = intentsFor(asked);
  const found = [...passages.values()].flatMap(({ kind, meetingId }) =>
    kind === 'segment' && meetingId ? [meetingId] : [],
  );
  const ids = new Set([...(readWhole ? [readWhole] : []), ...found.slice(0, MAX_FOUND)]);
  const inRange = sources
    .meetings()
    .filter((meeting) => isWithin(startOf(meeting), range))
    .toSorted(byStart);
  if (range && (intents.tasks || intents.decisions))
    for (const { id } of inRange.toReversed().slice(0, MAX_SCAN)) ids.add(id);
  // "Which meetings did I have?" wants a list.
  const wantsList = namedKinds(asked.question).includes('meeting');
  const page = new PageWriter(
    readWhole ? PAGE_BUDGET : MEETINGS_BUDGET + (wantsList ? LIST_BUDGET : 0),
    passages,
  );
  if (wantsList) writeList(page, inRange, range, []);
  for (const id of ids) {
    const [wrap] = await readWraps(sources, [id]);
    if (!wrap) continue;
    const lines =
      id === readWhole
        ? await linesOfWhole(wrap, asked, intents)
        : await linesAround(passages, wrap, intents);
    if (lines.length > 0 && !writeWrap(page, wrap, lines)) break;
  }
  if (!page.text) return retrieval;
  return { ...retrieval, page: `${retrieval.page}\n\n${page.text}`.trimEnd(), passages: page.passages };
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

async function chooseNotes(
  notes: readonly Note[],
  wanted: ReadonlySet<string>,
  scope: string | undefined,
  range: DateRange | null,
): Promise<Note[]> {
  const current = notes.filter(({ archived }) => !archived);
  if (scope)
    return current.filter(({ links }) => links.some(({ kind, id }) => kind === 'meeting' && id === scope));
  const inRange = current.filter(({ createdAt }) => isWithin(createdAt, range));
  const pace = pacer();
  const counted = [];
  for (const { title, text } of inRange) {
    counted.push(countWords(tokenize(`${title} ${text}`), wanted));
    await pace();
  }
  return rankCounted(counted)
    .slice(0, MAX_NOTES)
    .flatMap(({ index }) => inRange[index] ?? []);
}

export async function retrieve(sources: AskSources, asked: RecordsQuestion): Promise<AskRetrieval> {
  const { question, context, scope, extraQuery = '', extraMeetingId, external } = asked;
  const all = sources.meetings().toSorted(byStart);
  const intents = intentsFor(asked);
  const range = scope ? null : periodOf(asked);
  const meetings = all.filter((meeting) =>
    scope ? meeting.id === scope : !range || (startOf(meeting) > 0 && isWithin(startOf(meeting), range)),
  );

  const scanned = (intents.first ? meetings : meetings.toReversed()).slice(0, MAX_SCAN).map(({ id }) => id);
  const extra = all.find(({ id }) => id === extraMeetingId)?.id;
  const wraps = await readWraps(sources, [...new Set([...scanned, ...(extra ? [extra] : [])])]);

  const query = [question, extraQuery, context].filter(Boolean).join(' ');
  const wanted = new Set(tokenize(query));
  const passages = await passagesOf(wraps, wanted);
  const names = wraps.flatMap(({ participants, segments }) => [
    ...participants.map(({ name }) => name),
    ...new Set(segments.map(({ speaker }) => speaker)),
  ]);
  const chosen = choosePassages({
    passages,
    intents,
    people: namedPeople(`${context} ${question}`, names),
    wholeMeeting: scope ?? extra,
    newestMeetings: wraps.map(({ meetingId }) => meetingId).toReversed(),
  });

  const page = new PageWriter(scope ? PAGE_BUDGET : ASK_PAGE_BUDGET);
  const listed = scope ? [] : writeList(page, meetings, range, wraps);
  const byWrap = Map.groupBy(passages, ({ wrap }) => wrap);
  const blocks = wraps.flatMap((wrap) => {
    const isAskedAbout = wrap.meetingId === scope || wrap.meetingId === extra;
    const lines = wrapLines(wrap, intents, isAskedAbout, chosen, byWrap.get(wrap) ?? []);
    return lines.length > 0 ? [{ wrap, lines, isAskedAbout }] : [];
  });
  for (const { wrap, lines } of intents.first ? blocks : latestThatFit(blocks, page.left))
    if (!writeWrap(page, wrap, lines)) break;
  const notes = await chooseNotes(sources.notes(), wanted, scope, range);
  page.section('Notes the user wrote:', notes.map(noteEntry));
  if (!scope) {
    appendMemory(recalled(sources, query), page);
    appendExternal(external, page);
  }
  return { page: page.text, passages: page.passages, range, scanned: wraps.length, listed };
}

// The agent's tool for what the user has written down, and for what was said and agreed in their recorded meetings.
import { orElse } from '../../../shared/basics/attempt.ts';
import { localDayKey } from '../../../shared/basics/time.ts';
import { searchFor, searchForm } from '../../../shared/language/search.ts';
import type { Meeting } from '../../../shared/meetings/records.ts';
import type { Wrap } from '../../../shared/meetings/wrap.ts';
import { type Note, noteMeetingId } from '../../../shared/notes/note.ts';
import { cutWithEllipsis } from '../../../shared/text/cut.ts';
import { tokenise } from '../../agent/memory/text/measures.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { str } from '../../agent/tools/arguments.ts';
import { succeeded } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { pacer } from '../../core/process/pacer.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { rankCounted } from '../index/question/bm25.ts';
import { intentsOf } from '../index/question/intents.ts';
import { wordsToFind } from '../index/question/tokenize.ts';
import { wrapFor } from '../meetings/session/open-wrap.ts';
import { listMeetings } from '../meetings/store/meetings.ts';
import { openTasks, taskLine } from '../meetings/wraps/task-lines.ts';
import { meetingAsNote } from '../notes/notebook/meeting-entry.ts';
import { searchNotes } from '../notes/search.ts';
import { listNotes } from '../notes/store/notes.ts';
import { passagesOf } from './material/meeting-passages.ts';
import { blockOf, startOf, writeBlock } from './material/meetings-on-page.ts';
import { PageWriter } from './material/page-writer.ts';

const SHOWN = 8;
const NOTE_CHARS = 1500;
const MEETING_CHARS = 8000;
/** The others are only named. */
const MEETINGS_TOLD = 2;
const PASSAGES = 6;

/** While its file cannot be read, a meeting is still known by its name. */
const wrapOf = (id: string): Wrap | null => orElse(() => wrapFor(id), null);

/** With every word of it, so that it is found like a note. */
function searchedAs(meeting: Meeting): Note {
  const wrap = wrapOf(meeting.id);
  const weekday = new Date(startOf(meeting)).toLocaleDateString('en', { weekday: 'long' });
  const text = wrap && [
    wrap.summary?.markdown,
    wrap.thoughts,
    ...openTasks(wrap).map(taskLine),
    ...(wrap.decisions ?? []).map((decision) => decision.text),
    ...wrap.segments.map((segment) => segment.text),
  ];
  return {
    ...meetingAsNote(meeting, null, null),
    text: text?.filter(Boolean).join('\n') ?? '',
    tags: ['meeting', weekday, ...meeting.participantNames],
  };
}

async function notesAndMeetings(): Promise<Note[]> {
  const pace = pacer();
  const meetings: Note[] = [];
  for (const meeting of listMeetings()) {
    meetings.push(searchedAs(meeting));
    await pace();
  }
  return [...listNotes(), ...meetings];
}

/** As Ask is told of it, without the marks by which an answer there cites its moments. */
async function tellMeeting(wrap: Wrap, query: string): Promise<string> {
  const passages = await passagesOf([wrap], wordsToFind(query));
  const best = rankCounted(passages.map(({ words }) => words))
    .slice(0, PASSAGES)
    .flatMap(({ index }) => passages[index] ?? []);
  const chosen = new Set(best.length > 0 || wrap.summary ? best : passages);
  const block = blockOf(wrap, { intents: intentsOf(query), isAskedAbout: true, passages, chosen });
  const page = new PageWriter(MEETING_CHARS);
  const lines = block.lines.map(({ line, citation }) => ({
    line: citation ? line.replace(`[${citation.key}]`, '').trim() : line,
  }));
  writeBlock(page, { wrap, lines });
  return page.text.trim();
}

async function tell(found: readonly Note[], query: string): Promise<string[]> {
  const whole = found.filter(noteMeetingId).slice(0, query ? MEETINGS_TOLD : 0);
  return Promise.all(
    found.map(async (note) => {
      const { title, text, updatedAt } = note;
      const day = localDayKey(new Date(updatedAt));
      const meetingId = noteMeetingId(note);
      if (!meetingId) return `${day}: ${cutWithEllipsis(text, NOTE_CHARS)}`;
      const wrap = whole.includes(note) ? wrapOf(meetingId) : null;
      return wrap ? tellMeeting(wrap, query) : `${day}: the meeting "${title}"`;
    }),
  );
}

export const findTool: Tool = {
  name: 'notes.find',
  summary: serverPrompt('tool.notes.find', 2),
  args: '{ "query"?: "chickpeas" }',
  step: 'look at your notes and meetings',
  answers: 'content',
  words: 'read',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const query = str(args.query).trim();
    const all = await notesAndMeetings();
    const newest = all.toSorted((one, other) => other.updatedAt - one.updatedAt);
    const found = query ? (await searchNotes(all, query)).map(({ note }) => note) : newest;
    if (found.length === 0) {
      const none = query
        ? `No note or meeting says anything of "${query}".`
        : 'There are no notes or meetings.';
      const latest = await tell(newest.filter(noteMeetingId).slice(0, SHOWN), '');
      return succeeded([none, ...(latest.length > 0 ? ['The latest meetings:', ...latest] : [])].join('\n'));
    }
    const more = found.length - SHOWN;
    const words = searchFor(tokenise(query).join(' '));
    const isWhole = found.some(({ title, tags, text }) =>
      words.isIn(searchForm([title, ...tags, text].join(' '))),
    );
    return succeeded(
      [
        ...(isWhole ? [] : [`Nothing says all of "${query}". The nearest:`]),
        ...(await tell(found.slice(0, SHOWN), query)),
        ...(more > 0 ? [`${more} more: add a word to find them.`] : []),
      ].join('\n\n'),
    );
  },
};

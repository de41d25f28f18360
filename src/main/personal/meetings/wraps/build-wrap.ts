// Writes up a meeting. Every pass of the model may come back empty; the Wrap is then made of what there is.
import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { TaskDestination } from '../../../../shared/meetings/records.ts';
import { isTaskDestination } from '../../../../shared/meetings/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap, WrapDecision, WrapOpenQuestion, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { cleanTranscript } from '../cleanup/clean-transcript.ts';
import { channelsNow, draftFollowUps } from '../follow-ups/draft.ts';
import type { WrapInput } from '../slots.ts';
import { groupTurns, type SpeakerTurn } from '../speakers/turns.ts';
import { listMeetings } from '../store/meetings.ts';
import { listGlossary, listPeople, listRules } from '../store/people.ts';
import { uniqueStatements } from '../texts/compare.ts';
import { findSpan } from '../texts/find-span.ts';
import { meetingTerms } from '../texts/known-terms.ts';
import { extract, type ExtractedStatement, type Extraction } from './extract.ts';
import { forgetAnswers, type GivenAnswers, givenAnswers, keepAnswers } from './given-answers.ts';
import { keyHighlights, memoryHighlights, taskHighlights } from './highlights.ts';
import { phraseQuestions, voiceQuestions } from './questions.ts';
import { meetingLanguage } from './meeting-language.ts';
import { draftRecap } from './recap.ts';
import { settle } from './settle.ts';
import { summarise } from './summary.ts';
import { makeTasks } from './tasks.ts';
import { type AskJson, WriteUpQuestions } from './write-up-questions.ts';

const log = logger('meet');

const MAX_PAST_MEETINGS = 40;

function defaultDestination(): TaskDestination {
  const chosen = getSettings().meet.defaultDestination;
  return isTaskDestination(chosen) ? chosen : 'none';
}

async function tidyUp({ segments, signal, progress }: WrapInput, ask: AskJson): Promise<MeetSegment[]> {
  if (getSettings().meet.cleanup === 'instant') return segments;
  try {
    return await cleanTranscript(segments, {
      ask,
      signal,
      known: meetingTerms(lexicon().entries, listPeople()),
      onProgress: (done, total, what) =>
        progress(said('{what} — {percent}%', { what, percent: Math.round((100 * done) / total) })),
    });
  } catch (error) {
    log.error('the cleanup pass failed — using the raw transcript:', error);
    return segments;
  }
}

function readTasks(
  extracted: Extraction,
  turns: readonly SpeakerTurn[],
  { roster, startedAt }: WrapInput,
): WrapTask[] {
  const me = roster.find(({ source }) => source === 'mic') ?? roster[0];
  const context = { turns, roster, me, startedAt, defaultDestination: defaultDestination() };
  return makeTasks(extracted.tasks, context);
}

/** With who said each, and in which line. */
function placed(statements: readonly ExtractedStatement[], turns: readonly SpeakerTurn[]) {
  return uniqueStatements(statements).map(({ turn, quote, text }) => ({
    id: randomUUID(),
    text,
    speaker: turns[turn]?.speaker ?? null,
    segmentId: findSpan(turns[turn]?.segments ?? [], quote)?.segmentId ?? null,
  }));
}

function assemble(
  input: WrapInput,
  segments: MeetSegment[],
  turns: readonly SpeakerTurn[],
  extracted: Extraction,
): Wrap {
  const { meetingId, title, platform, startedAt, durationSec, roster, language, thoughts, progress } = input;
  progress(said('Pulling out the tasks'));
  const tasks = readTasks(extracted, turns, input);
  progress(said('Marking up the transcript'));
  const glossary = listGlossary();
  const past = listMeetings()
    .filter(({ id }) => id !== meetingId)
    .slice(0, MAX_PAST_MEETINGS);
  progress(said('Working out what to ask'));
  const asked = phraseQuestions(extracted.unclear, turns, tasks, glossary);
  const decisions = placed(extracted.decisions, turns);
  const open = placed(extracted.open, turns);
  return {
    meetingId,
    title,
    platform,
    startedAt: startedAt.toISOString(),
    durationSec,
    participants: roster,
    segments,
    highlights: [
      ...keyHighlights(turns, extracted.key),
      ...taskHighlights(turns, tasks),
      ...memoryHighlights(turns, glossary, past),
      ...asked.highlights,
    ],
    questions: [...asked.questions, ...(FLAGS.meetRepair ? voiceQuestions(input.segments, tasks) : [])],
    tasks,
    rulesApplied: [...new Set(tasks.flatMap(({ rulesApplied }) => rulesApplied))],
    status: 'draft',
    recap: null,
    decisions: decisions.map(({ speaker, ...decision }): WrapDecision => ({ ...decision, by: speaker })),
    openQuestions: open.map(({ speaker, ...question }): WrapOpenQuestion => ({
      ...question,
      askedBy: speaker,
    })),
    language,
    ...(thoughts.trim() && { thoughts }),
  };
}

async function withSummary(wrap: Wrap, ask: AskJson): Promise<Wrap> {
  try {
    const summary = await summarise(wrap, 'general', ask);
    return summary ? { ...wrap, summary } : wrap;
  } catch (error) {
    log.error('the summary could not be written:', error);
    return wrap;
  }
}

/** What others will read. */
async function withDrafts(found: Wrap, { key }: Extraction, ask: AskJson): Promise<Wrap> {
  const toKnow = key.map(({ text }) => text).filter(Boolean);
  const wrap = { ...found, recap: await draftRecap(found, toKnow, ask) };
  return { ...wrap, followUps: draftFollowUps(wrap, listPeople(), channelsNow()) };
}

/** Keeps what was answered of a write-up with gaps, and says that it has some. */
function closed(wrap: Wrap, unread: Wrap['unread'], answers: GivenAnswers, why: Sayable | undefined): Wrap {
  const { meetingId } = wrap;
  if (unread && !isIncognito()) keepAnswers(meetingId, answers);
  else forgetAnswers(meetingId);
  return unread ? { ...wrap, unread, ...(why && { unreadWhy: why }) } : wrap;
}

export async function buildWrap(given: WrapInput): Promise<Wrap> {
  const { meetingId, startedAt, signal, roster } = given;
  const { byQuestion, tidied } = givenAnswers(meetingId);
  const questions = new WriteUpQuestions(given, byQuestion);
  const { ask, progress } = questions;
  const input = { ...given, progress };
  const isTidied = isDeepStrictEqual(tidied, given.segments);
  const segments = isTidied ? given.segments : await tidyUp(input, ask);
  questions.forgetProblem();

  const turns = groupTurns(segments);
  progress(said('Reading the transcript'));
  const language = meetingLanguage({ ...given, segments });
  const rules = listRules().filter(({ enabled }) => enabled);
  const extracted = await extract(turns, { ask, startedAt, language, rules, signal, progress });
  const people = roster.map(({ name }) => name);
  let settled: Extraction | null = null;
  // What the provider has not read may change all that was found, so the last word and the texts wait until it has.
  if (!questions.problem) {
    progress(said('Checking what still holds'));
    settled = await settle(extracted, { ask, startedAt, turns, people });
  }
  let wrap = assemble(input, segments, turns, settled ?? extracted);
  if (!questions.problem) {
    progress(said('Drafting the recap'));
    if (settled) wrap = await withDrafts(wrap, settled, ask);
    progress(said('Writing the summary'));
    wrap = await withSummary(wrap, ask);
  }
  const { tasks, highlights } = wrap;
  log.info(
    `wrap built: ${turns.length} turns, ${tasks.length} tasks, ${wrap.questions.length} question(s), ${highlights.length} highlights`,
  );
  const isUnread = turns.length > 0 && extracted.unanswered === extracted.windows;
  const hasGaps = extracted.unanswered > 0 || !settled || questions.problem;
  const unread = isUnread ? 'all' : hasGaps ? 'part' : undefined;
  return closed(wrap, unread, { byQuestion, tidied: segments }, questions.problem);
}

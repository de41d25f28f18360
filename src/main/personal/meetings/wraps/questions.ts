// What a Wrap asks the user: what a phrase meant, and who an unnamed voice was.
import { randomUUID } from 'node:crypto';
import type { GlossaryEntry } from '../../../../shared/meetings/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { WrapHighlight, WrapQuestion, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { speakerQuestionText, type SpeakerTurn, unnamedSpeakers } from '../speakers/turns.ts';
import { onOneMatter } from '../texts/compare.ts';
import { findSpan } from '../texts/find-span.ts';
import type { UnclearPhrase } from './extract.ts';

const MAX_PHRASES = 3;
const MAX_VOICES = 2;
const MIN_VOICE_WORDS = 20;

/** Only phrases that a task turns on. */
export function phraseQuestions(
  unclear: readonly UnclearPhrase[],
  turns: readonly SpeakerTurn[],
  tasks: readonly WrapTask[],
  glossary: readonly GlossaryEntry[],
): { questions: WrapQuestion[]; highlights: WrapHighlight[] } {
  const known = new Set(glossary.map(({ phrase }) => phrase.trim().toLowerCase()));
  const questions: WrapQuestion[] = [];
  const highlights: WrapHighlight[] = [];
  for (const { turn, phrase: written, question, taskTitle } of unclear) {
    if (questions.length === MAX_PHRASES) break;
    const phrase = written.toLowerCase();
    const affectsTaskIds = tasks.filter(({ title }) => onOneMatter(title, taskTitle)).map(({ id }) => id);
    if (!question || known.has(phrase) || affectsTaskIds.length === 0) continue;
    const id = randomUUID();
    questions.push({
      id,
      text: question,
      answer: null,
      affectsTaskIds,
      ...(phrase && { learns: { phrase, meaning: '' } }),
    });
    if (phrase) known.add(phrase);
    const span = findSpan(turns[turn]?.segments ?? [], written);
    if (span) highlights.push({ ...span, type: 'ask', questionId: id });
  }
  return { questions, highlights };
}

export function voiceQuestions(segments: readonly MeetSegment[], tasks: readonly WrapTask[]): WrapQuestion[] {
  const voices = unnamedSpeakers(segments)
    .filter(({ words }) => words >= MIN_VOICE_WORDS)
    .slice(0, MAX_VOICES);
  if (voices.length > 0)
    logger('meet').info(
      `asking about ${voices.length} unnamed voice(s): ${voices.map(({ label }) => label).join(', ')}`,
    );
  return voices.map((voice) => ({
    id: randomUUID(),
    text: speakerQuestionText(voice),
    answer: null,
    affectsTaskIds: tasks
      .filter(({ sourceSegmentId }) => voice.segmentIds.includes(sourceSegmentId ?? ''))
      .map(({ id }) => id),
  }));
}

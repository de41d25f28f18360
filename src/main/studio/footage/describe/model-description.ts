// What a model makes of a recording: a title, a summary, its topics, its chapters' titles and who speaks.
import { asList, asStrings } from '../../../../shared/basics/records.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { answerText, askFootage, type FootageAskOptions } from './ask-footage.ts';
import type { CodeDescription } from './code-description.ts';
import { numberedSegments } from './numbered-segments.ts';

export interface ModelDescription {
  title: string;
  summary: string;
  topics: string[];
  /** In the order of the chapters, which may be more. */
  chapterTitles: string[];
  speakers: string[];
}

function texts(value: unknown, most: number, longest: number): string[] {
  return asStrings(value)
    .map((text) => answerText(text, longest))
    .filter(Boolean)
    .slice(0, most);
}

/** Null when nothing is said, and when no answer can be used. */
export async function describeWithModel(
  segments: readonly FootageSegment[],
  { chapters }: CodeDescription,
  options: FootageAskOptions = {},
): Promise<ModelDescription | null> {
  if (segments.length === 0) return null;
  const { text, truncated } = numberedSegments(segments);
  const numbered = chapters.map(({ seg }, at) => `${at + 1}@${seg + 1}`).join(' ') || '1@1';
  const answer = await askFootage(
    {
      system: serverPrompt('footage-describe', 1),
      user: `CHAPTERS: ${numbered}\nTRANSCRIPT${truncated ? ' (start only)' : ''}:\n${text}`,
      label: 'footage.describe',
    },
    options,
  );
  return (
    answer && {
      title: answerText(answer.title, 80),
      summary: answerText(answer.summary, 400),
      topics: texts(answer.topics, 5, 40),
      // An empty one keeps its place, or the next would name the wrong chapter.
      chapterTitles: asList(answer.chapters)
        .slice(0, chapters.length)
        .map((title) => answerText(title, 60)),
      speakers: texts(answer.speakers, 6, 40),
    }
  );
}

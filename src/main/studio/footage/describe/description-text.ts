// What is in a recording, in a few lines for the agent.
import { stamp } from '../../media/transcript/clock.ts';
import type { CodeDescription } from './code-description.ts';
import type { ModelDescription } from './model-description.ts';

const MOST_NUMBERS = 8;
const LONGEST_NUMBER_LINE = 90;

export function chapterTitle(code: CodeDescription, model: ModelDescription | null, chapter: number): string {
  return model?.chapterTitles[chapter] || (code.chapters[chapter]?.title ?? '');
}

export function descriptionText(
  fileName: string,
  code: CodeDescription,
  model: ModelDescription | null,
): string {
  const share = (ms: number) => Math.round((100 * ms) / Math.max(1, code.durationMs));
  const numbers = code.moments.filter(({ kind }) => kind === 'number').slice(0, MOST_NUMBERS);
  const chapters = code.chapters.map(
    ({ startMs }, at) => `  ${stamp(startMs)} ${chapterTitle(code, model, at)}`,
  );
  const lines = [
    `${model?.title || fileName} — ${stamp(code.durationMs)}, ${code.lang}, ${code.wordCount} words (${code.wpm}/min), ` +
      `speech ${share(code.speechMs)}%, silence ${share(code.silenceMs)}%, ${code.fillers} filler words`,
    model?.summary,
    model?.topics.length && `Topics: ${model.topics.join(', ')}`,
    model?.speakers.length && `Speakers: ${model.speakers.join(', ')}`,
    ...(chapters.length > 1 ? ['Chapters:', ...chapters] : []),
    ...(numbers.length > 0 ? ['Numbers said:'] : []),
    ...numbers.map(({ ms, text }) => `  ${stamp(ms)} ${text.slice(0, LONGEST_NUMBER_LINE)}`),
  ];
  return lines.filter(Boolean).join('\n');
}

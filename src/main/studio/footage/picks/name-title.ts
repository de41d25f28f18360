// Whose name belongs in the lower third.
import { answerText, type FootageAskOptions } from '../describe/ask-footage.ts';
import type { NameTitle } from '../request/introduction.ts';
import { introduced } from '../request/parse-request.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { judge } from './judge.ts';

/** A person is introduced early. */
const SEGMENTS_READ = 40;

/** A name in the request needs no model. */
export async function pickLowerThird(
  segments: readonly FootageSegment[],
  request: string,
  options: FootageAskOptions = {},
): Promise<NameTitle | null> {
  const named = introduced(request)?.who ?? null;
  if (named || segments.length === 0) return named;
  const early = segments.slice(0, SEGMENTS_READ);
  const answer = await judge('lower_third', early, request, options);
  const [name, title] = [answerText(answer?.name, 28), answerText(answer?.title, 40)];
  return name ? { name, ...(title && { title }) } : null;
}

// The names and terms of a meeting that were misheard, found over the whole transcript before any of it is corrected.
import { asList, asRecord, asTrimmed, toText } from '../../../../shared/basics/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { AskJson } from '../wraps/write-up-questions.ts';

const BRIEF = serverPrompt('meet-glossary', 1);
const ANSWER_TOKENS = 1500;
const SAMPLE_CHARS = 24_000;
const SLICE_CHARS = 400;
const MAX_TERMS = 60;

const KNOWN_SPELLINGS =
  'Spellings the user has already confirmed — names from their dictionary and people they have met. When a mangled word in the transcript is plainly one of these, choose this spelling:';

export interface GlossaryTerm {
  correct: string;
  /** As the transcript has it. */
  heard: string[];
}

const wholeText = (segments: readonly MeetSegment[]) => segments.map(({ text }) => text).join('\n');

/** Of a long transcript, slices that are spread over all of it. */
function sample(text: string): string {
  if (text.length <= SAMPLE_CHARS) return text;
  const step = Math.ceil(text.length / SAMPLE_CHARS) * SLICE_CHARS;
  const slices: string[] = [];
  for (let at = 0; at < text.length; at += step) slices.push(text.slice(at, at + SLICE_CHARS));
  return cutText(slices.join('\n…\n'), SAMPLE_CHARS);
}

function glossaryBody(text: string, known: readonly string[]): string {
  const transcript = sample(text);
  return known.length > 0
    ? [KNOWN_SPELLINGS, known.join(', '), '', 'Transcript:', transcript].join('\n')
    : transcript;
}

/** Empty without an answer. */
export async function findTerms(
  segments: readonly MeetSegment[],
  known: readonly string[],
  ask: AskJson,
): Promise<GlossaryTerm[]> {
  const text = wholeText(segments);
  const options = { label: 'meet-glossary', maxTokens: ANSWER_TOKENS };
  const answer = await ask(BRIEF, glossaryBody(text, known), options);
  const said = text.toLowerCase();
  return asList(asRecord(answer).terms)
    .map((term) => {
      const { correct, heard } = asRecord(term);
      const forms = asList(heard).map((form) => toText(form).trim());
      return {
        correct: asTrimmed(correct),
        heard: forms.filter((form) => form && said.includes(form.toLowerCase())),
      };
    })
    .filter(({ correct, heard }) => correct && heard.length > 0)
    .slice(0, MAX_TERMS);
}

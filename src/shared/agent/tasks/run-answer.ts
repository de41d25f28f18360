// A run's answer is the model's, in the user's own language. Where Dorvane itself speaks in it, the run brings that as a text
// to translate. The model's own words are never looked up, or an answer such as "Tomorrow" would be.
import { isRtl } from '../../language/direction.ts';
import { localForm } from '../../language/local-times.ts';
import { fillPlaceholders, type Said, said, translatedValues } from '../../language/said.ts';
import { RUN_FAILURES } from './run-failures.ts';

export const NO_MODEL = said('The language model does not answer.');

interface EndedRun {
  task?: string;
  result?: string | null;
  error?: string | null;
  closing?: Said;
}

/** Whoever asks in Arabic is answered in it, also where the program's pages are in English. */
export function runAnswer(
  { task = '', result, error, closing }: EndedRun,
  t: (closing: Said) => string,
): string {
  if (!closing) return result || error || '';
  return isRtl(task) ? closingInArabic(closing) : t(closing);
}

/** What a run's card or row ends with, where nobody but Dorvane speaks. */
export function closedWith(closing: Said): { result: string; closing: Said } {
  return { result: fillPlaceholders(closing), closing };
}

export function failedWith(closing: Said): { error: string; closing: Said } {
  return { error: fillPlaceholders(closing), closing };
}

/** For what is written outside the program's pages. */
export function closingInArabic({ text, values }: Said): string {
  return fillPlaceholders(
    RUN_FAILURES[text] ?? localForm(text, 'ar') ?? text,
    values && translatedValues(values, closingInArabic),
  );
}

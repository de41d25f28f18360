// The summary of an import from other assistants, put into the user's language a sentence at a time.
import { takenApartBy } from '../../../shared/language/whole-sentences.ts';
import type { AssistantImportResult } from '../../../shared/memory/assistant-import.ts';
import OUTCOMES from './import-outcome.ar.ts';
import type { Translate } from './phrase.ts';

const takeApart = takenApartBy(OUTCOMES);

export function importOutcome(
  { summary, sources }: Pick<AssistantImportResult, 'summary'> & { sources: readonly { message: string }[] },
  t: Translate,
): string {
  return sources.reduce(
    (said, { message }) => said.replace(message, () => t(...takeApart(message))),
    t(summary),
  );
}

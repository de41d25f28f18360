// Puts what the main process says of meetings into the user's language.
import { useCallback } from 'react';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { RUN_FAILURES } from '../../../../shared/agent/tasks/run-failures.ts';
import { takenApartBy } from '../../../../shared/language/whole-sentences.ts';
import { shownBy } from '../../../kit/language/shown-sentences.ts';
import SPEECH_FAILURES from '../../../kit/language/speech-failures.ar.ts';
import ROWS from './sentences.ar.ts';

export const takeApart = takenApartBy(ROWS);

const show = shownBy({ ...ROWS, ...SPEECH_FAILURES, ...RUN_FAILURES });

export function useSentence(): (sentence: string) => string {
  const t = useTranslate();
  return useCallback((sentence) => show(sentence, t), [t]);
}

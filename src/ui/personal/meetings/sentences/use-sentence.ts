// Puts what the main process says of meetings into the user's language.
import { useCallback } from 'react';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { takenApartBy } from '../../../../shared/language/whole-sentences.ts';
import ROWS from './sentences.ar.ts';

export const takeApart = takenApartBy(ROWS);

export function useSentence(): (sentence: string) => string {
  const t = useTranslate();
  return useCallback((sentence) => t(...takeApart(sentence)), [t]);
}

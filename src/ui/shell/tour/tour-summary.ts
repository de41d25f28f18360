// What the tour is about, for whoever offers it.
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { phrase } from '../../kit/language/phrase.ts';

/** In English. */
export function useTourSummary(): string {
  return useWhatWorks().noKeys
    ? phrase('What each page is for, and Settings.')
    : phrase('What each page is for, Settings, and how to change or turn off your shortcuts.');
}

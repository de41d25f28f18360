// Whether what the user corrects in a dictation is put right in later ones too.
import { useIncognito } from '../incognito/incognito.tsx';
import { useSettings } from './use-settings.ts';

export function useCorrectionsTeach(): boolean {
  const { personalDictionary, learnFromEdits } = useSettings().settings;
  const [isIncognito] = useIncognito();
  return personalDictionary && learnFromEdits && !isIncognito;
}

// What the bar reads from the settings.
import { useEffect, useState } from 'react';
import { languageInfo, resolveChoice, type DictationLanguage } from '../../../shared/language/languages.ts';
import type { BarAppearance } from '../../../shared/panels/bar.ts';
import { clampBarScale } from '../../../shared/settings/bar-scale.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { dorvane } from '../../kit/bridge.ts';

/** The main process sizes the window for the appearance that it sends, so that one wins over the settings. */
export function useBarAppearance(settings: Settings | undefined): BarAppearance {
  const [told, setTold] = useState<BarAppearance>();
  useEffect(() => dorvane.pill.onAppearance(setTold), []);
  return {
    scale: clampBarScale(told?.scale ?? settings?.barScale),
    theme: told?.theme ?? settings?.barTheme ?? 'graphite',
  };
}

/** In the user's order. */
export function enabledDictationLanguages(settings: Settings | undefined): DictationLanguage[] {
  return resolveChoice(settings?.language).languages.flatMap((code) => languageInfo(code) ?? []);
}

// Forcing one dictation language, for the next dictation or until changed.
import {
  afterDictation,
  cleanPin,
  pinFor,
  withPin,
  type LanguagePin,
  type PinScope,
} from '../../../../shared/language/pin.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { applyLanguageScripts } from './language-scripts.ts';

const log = logger('language');

/** The settings as every transcription must read them. A recording's own `language`, when it has one, wins over the pin. */
export function dictationSettings(language?: string | null): Settings {
  const settings = getSettings();
  const languagePin = pinFor(language, 'once') ?? settings.languagePin;
  return withPin({ ...settings, languagePin });
}

export function currentLanguagePin(): LanguagePin | null {
  return cleanPin(getSettings().languagePin);
}

export function setLanguagePin(pin: LanguagePin | null, reason: string): void {
  setSettings({ languagePin: pin });
  applyLanguageScripts();
  const howLong = pin?.scope === 'once' ? 'for the next dictation' : 'until changed';
  log.info(pin ? `forced to "${pin.code}" ${howLong} — ${reason}` : `back to auto — ${reason}`);
}

/** For a dictation that was transcribed. One that failed leaves the pin for the next. */
export function spendOnceLanguagePin(): void {
  const pin = currentLanguagePin();
  if (pin && !afterDictation(pin)) setLanguagePin(null, 'the one dictation it was for is done');
}

/** "auto" removes the pin. */
export function chooseDictationLanguage(value: string, scope: PinScope, reason: string): void {
  setLanguagePin(pinFor(value, scope), reason);
}

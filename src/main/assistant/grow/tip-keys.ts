// The keys that a tip may name.
import { TIP_HOTKEYS } from '../../../shared/grow/tips/catalogue.ts';
import { type HotkeyMap, hotkeyMapOf } from '../../../shared/grow/tips/tips.ts';
import { lacksLanguageModel } from '../../core/account/local-api/process.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { getSettings } from '../../core/store/settings.ts';
import { ownVoiceStatus } from '../../speech/synthesis/models/own-voices.ts';
import { hasNoRecogniser } from '../../speech/transcription/transcribe.ts';

/** Of no use until there is something that understands speech. */
const FOR_SPEECH = { hotkey: '', agentHotkeyAlt: '', noteHotkey: '', languageHotkey: '' };
const FOR_LANGUAGE_MODEL = { agentHotkeyAlt: '', fixHotkey: '' };
const FOR_VOICE = { readHotkey: '' };

/** Where no keys reach the program, all are switched off; and so is each from which nothing would come yet. */
export function tipKeys(): HotkeyMap {
  if (!capabilityOn('shortcuts')) return Object.fromEntries(TIP_HOTKEYS.map((name) => [name, '']));
  return {
    ...hotkeyMapOf(getSettings()),
    ...(lacksLanguageModel() && FOR_LANGUAGE_MODEL),
    ...(hasNoRecogniser() && FOR_SPEECH),
    ...(ownVoiceStatus().state !== 'ready' && FOR_VOICE),
  };
}

// Carries a change of the settings into every running part that keeps its own copy of one. This table says when
// and in which order; each feature fills in how: `settingsEffects.fill('hotkeys', refreshHotkeys)`.
import { OrderedSlots } from '../../../shared/basics/slot.ts';
import type { Settings, SettingsPatch } from '../../../shared/settings/settings.ts';
import { logger } from '../log/logger.ts';
import { setSettings } from './settings.ts';

type Condition = (patch: SettingsPatch, settings: Settings) => boolean;

const always: Condition = () => true;

/** A key counts by being there: setting it to the value that it has repeats its effect. */
function has(...keys: (keyof Settings)[]): Condition {
  return (patch) => keys.some((key) => key in patch);
}

const EFFECTS = [
  ['improvementSignals', always],
  ['hotkeys', always],
  ['languageScripts', always],
  ['termLibraries', has('language')],
  ['agentBrowser', always],
  // Shows the bar at rest, or makes it inactive unless it is recording.
  [
    'barAtRest',
    (patch, settings) => Boolean(patch.barPosition) || has('showBarAlways', 'pillPlacement')(patch, settings),
  ],
  ['telegram', has('telegramAgent')],
  // Puts the card at rest, or hides it unless the desk holds a run.
  ['agentCardAtRest', has('showAgentAlways')],
  ['barAppearance', has('barScale', 'barTheme')],
  ['agentCardAppearance', has('agentScale')],
  // Silences the agent in mid-sentence when its voice is turned off.
  ['agentVoice', has('agentVoice')],
  ['speechRate', has('agentVoiceSpeed')],
  ['speechVolume', has('agentVoiceVolume')],
  ['readerVoice', has('readVoice')],
  ['offlineRecogniser', has('transcription', 'localModel')],
  ['wakeWord', has('wakeWord', 'agentOffWithoutHelper', 'onboarding')],
  ['wakeSensitivity', has('wakeSensitivity')],
  ['notificationWatch', has('watchNotifications')],
  ['calendarMeetings', ({ meet }) => meet?.calendarMeetings !== undefined],
  [
    'meetingWatcher',
    ({ meet = {} }) => ['autoDetect', 'calendarMeetings', 'joinAuto'].some((key) => key in meet),
  ],
] as const satisfies readonly (readonly [string, Condition])[];

export const settingsEffects = new OrderedSlots<
  (typeof EFFECTS)[number][0],
  (settings: Settings, patch: SettingsPatch) => void
>(
  'settingsEffects',
  EFFECTS.map(([name]) => name),
);

/** Stores the patch and makes it take effect. Throws, with nothing changed, when it cannot be stored. */
export function applySettingsChange(patch: SettingsPatch): Settings {
  const settings = setSettings(patch);
  for (const [name, applies] of EFFECTS) {
    try {
      if (applies(patch, settings)) settingsEffects.get(name)?.(settings, patch);
    } catch (error) {
      // The change is stored by now, so the other parts must still learn of it.
      logger('settings').error(`could not apply the change to ${name}:`, error);
    }
  }
  return settings;
}

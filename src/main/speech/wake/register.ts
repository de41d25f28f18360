// The wake word's channels and settings.
import { asNumber } from '../../../shared/basics/records.ts';
import type { Settings, SettingsPatch } from '../../../shared/settings/settings.ts';
import { listensForWakeWord, wakeTuning } from '../../../shared/wake/wake.ts';
import { handle, listen, listenWithCaller } from '../../core/bridge/handle.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { tellOfListening } from './listening-notice.ts';
import {
  isWakeWordRunning,
  noteAudible,
  setWakeWordEnabled,
  setWakeWordOptions,
  takeHop,
  wakeStatus,
} from './service.ts';

export { stopWakeWord } from './service.ts';

/**
 * The microphone can open with another change, such as a browser that connects and wakes an agent that was off. The user
 * is told, unless they asked for it or are on the page of the welcome that is about it.
 */
function followSettings(settings: Settings, patch: SettingsPatch): void {
  const wasRunning = isWakeWordRunning();
  setWakeWordEnabled(listensForWakeWord(settings));
  const { done, slide } = settings.onboarding;
  const isKnown = 'wakeWord' in patch || (!done && slide === 'hotkeys');
  if (!wasRunning && isWakeWordRunning() && !isKnown) tellOfListening(settings);
}

export function registerWakeWord(): void {
  listen('wake:hop', (hop: unknown) => {
    if (hop instanceof Float32Array) takeHop(hop);
  });
  listenWithCaller('wake:audible', (page, ms) => noteAudible(page, asNumber(ms)));
  handle('wake:status', wakeStatus);
  settingsEffects.fill('wakeWord', followSettings);
  settingsEffects.fill(
    'wakeSensitivity',
    ({ wakeSensitivity }) => void setWakeWordOptions(wakeTuning(wakeSensitivity)),
  );
}

export function initWakeWord(): void {
  const settings = getSettings();
  setWakeWordOptions(wakeTuning(settings.wakeSensitivity));
  setWakeWordEnabled(listensForWakeWord(settings));
}

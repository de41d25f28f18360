// The wake word's channels and settings.
import { asNumber } from '../../../shared/basics/records.ts';
import { listensForWakeWord, wakeTuning } from '../../../shared/wake/wake.ts';
import { handle, listen, listenWithCaller } from '../../core/bridge/handle.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { noteAudible, setWakeWordEnabled, setWakeWordOptions, takeHop, wakeStatus } from './service.ts';

export { stopWakeWord } from './service.ts';

export function registerWakeWord(): void {
  listen('wake:hop', (hop: unknown) => {
    if (hop instanceof Float32Array) takeHop(hop);
  });
  listenWithCaller('wake:audible', (page, ms) => noteAudible(page, asNumber(ms)));
  handle('wake:status', wakeStatus);
  settingsEffects.fill('wakeWord', (settings) => setWakeWordEnabled(listensForWakeWord(settings)));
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

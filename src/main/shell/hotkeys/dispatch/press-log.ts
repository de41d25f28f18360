// What is noted about key presses, so that "my shortcut did nothing" can be looked into.
import type { LongPressSettings } from '../../../../shared/settings/blocks.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { echoGate } from '../../../core/input/echo-gate.ts';
import { dictationInFlight, isActive } from '../../../core/lifecycle/activity.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { getFocusContext } from '../../../core/win32/focus.ts';
import { currentBindings } from '../bindings.ts';
import { modString, type KeyEvent } from '../events.ts';
import { keyTrace } from '../hook/key-trace.ts';
import { nameToKeycode } from '../key-codes.ts';
import { DEFAULT_AGENT_LETTER, DEFAULT_DICTATION_LETTER } from './hold-keys.ts';
import { isRepeatOf, type KeyPress, timeOf } from './key-press.ts';

const log = logger('hotkey');

type Edge = 'down' | 'up';

let traceNames = new Map<number, string>();
let pressesInOpenGate = 0;
let spacePress: KeyPress | undefined;

/** How many bound presses may have been taken for the program's own keystrokes. */
export function gateDiscardedPresses(): number {
  return pressesInOpenGate;
}

export function refreshTraceNames(settings: Settings): void {
  const letter = (purpose: string, { enabled, key = '' }: Partial<LongPressSettings>, fallback: string) =>
    enabled ? [[nameToKeycode(key || fallback), `${purpose}:${key}`] as const] : [];
  // Where two share a key, the later row names it.
  traceNames = new Map([
    ...letter('agent', settings.agentLongPressKey, DEFAULT_AGENT_LETTER),
    ...letter('dictate', settings.longPressKey, DEFAULT_DICTATION_LETTER),
    [nameToKeycode('capslock'), 'capslock'],
  ]);
}

function traceKeyName(event: KeyEvent): string {
  return traceNames.get(event.keycode) ?? 'other';
}

export function traceKey(event: KeyEvent, edge: Edge): void {
  const key = traceKeyName(event);
  if (key === 'other' && !isActive('agentListening') && !dictationInFlight()) return;
  keyTrace.record({ key, edge, injected: echoGate.active(), mods: modString(event), decided: '' });
}

/** A log line is a write to a file, which a key that sets nothing off must not wait for. */
function logLater(tag: string, line: string): void {
  setImmediate(() => logger(tag).info(line));
}

export function logOwnEcho({ keycode }: KeyEvent): void {
  logLater('longpress', `ignoring keycode ${keycode} — it is this app's own injection echoing back`);
}

/** Once for each press, however often the held key repeats. */
export function logModifiedSpace(event: KeyEvent): void {
  const isRepeat = isRepeatOf(spacePress, event);
  spacePress = { downAt: timeOf(event), lastAt: timeOf(event) };
  if (isRepeat) return;
  const { ctrlKey, altKey, shiftKey, metaKey } = event;
  const { hotkey, agentHotkey } = currentBindings();
  const bound = `dictation=${hotkey?.label ?? 'none'} agent=${agentHotkey?.label ?? 'none'}`;
  logLater('hotkey', `saw space ctrl=${ctrlKey} alt=${altKey} shift=${shiftKey} meta=${metaKey} (${bound})`);
}

export function noteSpaceUp(): void {
  spacePress = undefined;
}

export function logBoundPress(name: string, event: KeyEvent, note: string): void {
  const gateIsOpen = echoGate.active();
  if (gateIsOpen) pressesInOpenGate++;
  const gate = gateIsOpen ? 'OPEN (a press here would be read as our own injection)' : 'closed';
  const line = `${name} down — mods ${modString(event)}, echo-gate ${gate}, ${note}`;
  getFocusContext().then(
    (focus) =>
      log.info(
        focus ? `${line}, focus ${focus.process} — ${inQuotes(focus.title)}` : `${line}, focus unknown`,
      ),
    () => log.info(`${line}, focus unreadable`),
  );
}

// Decides who acts on each key event of the desktop. Every keystroke passes through here, so the path of a key
// that is nobody's does no input or output.
import { sleep } from '../../../../shared/basics/time.ts';
import { HOTKEY_LABELS } from '../../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { echoGate } from '../../../core/input/echo-gate.ts';
import { noteFieldChange } from '../../../core/input/before-cursor.ts';
import { isDictating } from '../../../core/lifecycle/activity.ts';
import { logger } from '../../../core/log/logger.ts';
import { currentBindings } from '../bindings.ts';
import { STUCK_AFTER_MS } from '../detectors/detector.ts';
import { anyModifier, type KeyEvent } from '../events.ts';
import { liveness } from '../hook/liveness.ts';
import { withMissedModifiers } from '../hook/missed-modifiers.ts';
import { chordOf, isModifier, keycodeToName, nameToKeycode } from '../key-codes.ts';
import { FIRST_ACTIONS, OTHER_ACTIONS, type KeyAction, type Release } from './actions.ts';
import { brakeKeydown, disarmBrake } from './brake.ts';
import { capsKey, isAgentCapsLock } from './caps-lock.ts';
import { captureNextHotkeyKeydown, endCapture } from './capture.ts';
import { currentDetectors, dropDetectors, refreshDetectors } from './hold-keys.ts';
import { beginKeyPress, type KeyPress, REPEAT_GRACE_MS, timeOf } from './key-press.ts';
import { altGr, hotkeyKeyMatches, hotkeyMatches } from './matching.ts';
import { logModifiedSpace, logOwnEcho, noteSpaceUp, refreshTraceNames, traceKey } from './press-log.ts';
import { noteKeydown, noteKeyup } from './selecting.ts';
import { leaveTypedLetters } from './typed-letters.ts';

const log = logger('hotkey');

const KEY_CHECK_MS = 50;
/** The next dictation may follow at once. The program in front also needs a moment to have the keyboard back. */
const UP_FOR_GOOD_MS = 200;

interface HeldKey {
  keycode: number;
  press: KeyPress;
  /** By our own clock. */
  heardAt: number;
  /** Another key has gone down since, our own among them, which ends the repeating. */
  isInterrupted: boolean;
  release?: Release | void;
}

/** The shortcuts whose key is down. */
const held = new Map<KeyAction, HeldKey>();

function isHeldToTalk({ keycode }: KeyEvent): boolean {
  return currentDetectors().holds.some((detector) => detector.letter === keycode && detector.isHolding?.());
}

/** A key that is held repeats, unless it is a modifier. One that has fallen silent has come up unheard. */
function isStillDown({ keycode, heardAt, isInterrupted }: HeldKey): boolean {
  const mayBeSilent = isInterrupted || isModifier(keycode);
  return Date.now() - heardAt <= (mayBeSilent ? STUCK_AFTER_MS : REPEAT_GRACE_MS);
}

/** The key that went down last, as long as it is down. */
let latestDown: { event: KeyEvent; repeats: boolean } | undefined;

function noteRepeats(event: KeyEvent): void {
  const { keycode } = event;
  latestDown = { event, repeats: latestDown?.event.keycode === keycode };
  for (const key of held.values()) {
    key.isInterrupted = key.keycode !== keycode;
    if (!key.isInterrupted) key.heardAt = Date.now();
  }
}

/** A keystroke of ours would join the key that is held, or end the dictation. */
function isHeldToDictate(): boolean {
  const isKeyHeld = () =>
    held.values().some((key) => key.release && isStillDown(key)) ||
    currentDetectors().holds.some((detector) => detector.isHolding?.());
  return isDictating() && isKeyHeld();
}

/** Awaited before earlier words are typed, or what they asked for is done. */
export async function dictationKeyIsUp(): Promise<void> {
  if (!isHeldToDictate()) return;
  let upMs = 0;
  while (upMs < UP_FOR_GOOD_MS) {
    await sleep(KEY_CHECK_MS);
    upMs = isHeldToDictate() ? 0 : upMs + KEY_CHECK_MS;
  }
}

/** The hook cannot swallow keys, so our own keystrokes come back to us. Count them off. */
function ourOwnKeystroke(event: KeyEvent): boolean {
  // While we take back the letters of a held key, it goes on repeating, and may come up.
  if (isHeldToTalk(event) || !echoGate.isOurs('key')) return false;
  if (currentDetectors().holds.length > 0) logOwnEcho(event);
  return true;
}

/** False for a keystroke of our own. */
function feedDetectors(edge: 'keydown' | 'keyup', event: KeyEvent): boolean {
  const { chords, holds } = currentDetectors();
  // Our own keys too: they select, and type over what is selected, as the user's do.
  if (edge === 'keydown') noteKeydown(event);
  else noteKeyup(event);
  chords?.[edge](event);
  if (ourOwnKeystroke(event)) return false;
  if (edge === 'keydown' && !isHeldToTalk(event)) leaveTypedLetters();
  for (const detector of holds) detector[edge](event);
  return true;
}

const isSpace = ({ keycode }: KeyEvent) => keycode === nameToKeycode('space');

const nameOf = ({ fields: [field] }: KeyAction) => HOTKEY_LABELS[field];

function isBound(action: KeyAction, event: KeyEvent, matches: typeof hotkeyMatches): boolean {
  return action.fields.some((field) => matches(event, currentBindings()[field]));
}

/** Letting Ctrl, Alt or Shift go first turns the auto-repeats of a held shortcut into those of another one. */
function belongsToAnother(action: KeyAction, event: KeyEvent): boolean {
  return held.entries().some(([other, { keycode, press }]) => {
    return other !== action && keycode === event.keycode && !beginKeyPress(press, nameOf(other), event);
  });
}

function act(action: KeyAction, event: KeyEvent): void {
  if (belongsToAnother(action, event)) return;
  const press = beginKeyPress(held.get(action)?.press, nameOf(action), event);
  if (!press) return action.onRepeat?.(event);
  // Noted first, so that an action that throws is not run again by every auto-repeat.
  const { keycode } = event;
  const key: HeldKey = { keycode, press, heardAt: Date.now(), isInterrupted: false };
  held.set(action, key);
  key.release = action.down(event);
}

export function onHotkeyKeydown(reported: KeyEvent): void {
  const event = withMissedModifiers('keydown', reported);
  liveness.lastHookEventAt = liveness.lastKeyDownAt = Date.now();
  if (keycodeToName(event.keycode) === 'v' && (event.ctrlKey || event.metaKey))
    liveness.lastPasteAt = Date.now();
  altGr.keydown(event.keycode, timeOf(event));
  if (captureNextHotkeyKeydown(event)) return;
  traceKey(event, 'down');
  noteRepeats(event);
  const isTheUsers = feedDetectors('keydown', event);
  if (anyModifier(event) && isSpace(event)) logModifiedSpace(event);
  if (brakeKeydown(event)) return;

  const isPressed = (action: KeyAction) => isBound(action, event, hotkeyMatches);
  const first = FIRST_ACTIONS.find(isPressed);
  if (!first && isAgentCapsLock(event)) return capsKey.keydown(event);
  const action = first ?? OTHER_ACTIONS.find(isPressed);
  if (action) act(action, event);
  // Keys without a name turn up the volume, play music or dim the display.
  else if (isTheUsers && keycodeToName(event.keycode)) noteFieldChange(chordOf(event));
}

export function onHotkeyKeyup(reported: KeyEvent): void {
  const event = withMissedModifiers('keyup', reported);
  liveness.lastHookEventAt = Date.now();
  if (latestDown?.event.keycode === event.keycode) latestDown = undefined;
  altGr.keyup(event.keycode);
  traceKey(event, 'up');
  if (isSpace(event)) noteSpaceUp();
  feedDetectors('keyup', event);
  if (isAgentCapsLock(event)) return capsKey.keyup(event);

  for (const [action, { press, release }] of held) {
    if (!isBound(action, event, hotkeyKeyMatches)) continue;
    held.delete(action);
    press.lastAt = timeOf(event);
    if (release) release(press);
  }
}

/**
 * For when the hook was lost, or started anew. A key that came up meanwhile went unheard, and what it is held for would go
 * on until it is pressed again. It has come up when it no longer repeats, or when nothing can be heard any more.
 */
export async function letGoUnheard(isHearing: () => boolean): Promise<void> {
  const key = latestDown;
  await sleep(REPEAT_GRACE_MS);
  if (!key || latestDown !== key || (isHearing() && !key.repeats)) return;
  log.warn('a key has come up unheard while the keyboard hook was away');
  onHotkeyKeyup(key.event);
}

export function refreshDispatch(settings: Settings): void {
  refreshDetectors(settings);
  refreshTraceNames(settings);
}

export function resetDispatch(): void {
  held.clear();
  latestDown = undefined;
  dropDetectors();
  capsKey.reset();
  disarmBrake();
  endCapture();
}

// What each shortcut does when its key goes down and comes up.
import type { HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import { said } from '../../../../shared/language/said.ts';
import { isDictating, isActive } from '../../../core/lifecycle/activity.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import type { KeyEvent } from '../events.ts';
import * as slots from '../slots.ts';
import { agentListens, closeAgentMicrophone, openAgentMicrophone } from './agent-microphone.ts';
import { heldMs, type KeyPress } from './key-press.ts';
import { logBoundPress } from './press-log.ts';

const dictationLog = logger('dictation');
const agentLog = logger('agent');

/** A shorter press is a tap, which latches; a longer one ends with its release. */
const HOLD_THRESHOLD_MS = 150;

/** What to do when the key that went down comes up again. */
export type Release = (press: KeyPress) => void;

export interface KeyAction {
  fields: readonly [HotkeyField, ...HotkeyField[]];
  down(event: KeyEvent): Release | void;
  onRepeat?(event: KeyEvent): void;
}

const agentKeyIsHeld = () => getSettings().agentKeyMode === 'hold';

function liveVoice(): void {
  const live = slots.liveVoiceKey.current;
  if (live?.isOn()) live.stop('the live voice key');
  else live?.start('the live voice key');
}

async function learn(): Promise<void> {
  const learning = slots.learnKeys.current;
  if (learning?.state() === 'recording') return learning.pause();
  if (learning?.state() === 'paused') return learning.resume();
  const started = await learning?.start();
  if (started?.ok === false) logger('learn').warn(`shortcut did not start: ${started.message}`);
}

function sendOnRelease(reason: string, texts: { released: string; tapped: string }): Release {
  return (press) => {
    if (!agentListens() || !agentKeyIsHeld()) return;
    const ms = heldMs(press);
    if (ms < HOLD_THRESHOLD_MS) return agentLog.info(`${texts.tapped} — latched on, tap again to send`);
    agentLog.info(`${texts.released} after ${ms}ms — sending what was said`);
    closeAgentMicrophone(reason);
  };
}

function agent(event: KeyEvent): Release | void {
  const listening = agentListens();
  logBoundPress(
    'agent',
    event,
    listening ? 'already listening — this press sends' : 'starting the microphone',
  );
  if (listening) return closeAgentMicrophone('agent key');
  openAgentMicrophone('agent key', agentKeyIsHeld());
  slots.agentKeys.current?.answerByKeyboard();
  return sendOnRelease('agent key released', { released: 'key released', tapped: 'quick tap' });
}

function followUp(): Release | void {
  if (agentListens()) return closeAgentMicrophone('follow-up key');
  slots.agentKeys.current?.openFollowUp({ pushToTalk: agentKeyIsHeld() });
  return sendOnRelease('follow-up key released', {
    released: 'follow-up key released',
    tapped: 'follow-up quick tap',
  });
}

function screenAware(): void {
  if (agentListens()) closeAgentMicrophone('agent key released');
  else slots.agentKeys.current?.askAboutScreen('agent key');
}

function song(): void {
  const songs = slots.songKey.current;
  const lookup = songs?.runningLookup();
  if (!lookup) return songs?.nameSong();
  lookup.abort();
  logger('song').info('second press — stopping the lookup');
  songs?.showFailed(said('Stopped'));
}

function note(kind: slots.NoteKind): Release {
  slots.noteKeys.current?.noteKeyPressed(kind);
  return (press) => slots.noteKeys.current?.noteKeyReleased(press, kind);
}

function quillet(): Release {
  slots.quilletKey.current?.quilletKeyPressed();
  return (press) => slots.quilletKey.current?.quilletKeyReleased(press);
}

async function clipboardWindow(): Promise<void> {
  const window = slots.clipboardWindowKey.current;
  if (window?.isOpen()) window.hide();
  else window?.show((await getForegroundWindow())?.hwnd || null);
}

function command(): void {
  if (isDictating()) {
    logger('command').info('shortcut — finishing, then rewriting the selection');
    slots.dictationKeys.current?.stop();
  } else {
    logger('command').info('shortcut — listening for an instruction');
    slots.dictationKeys.current?.startCommand();
  }
}

function toggleDictation(): void {
  if (isDictating()) {
    dictationLog.info('hotkey — stopping and transcribing');
    slots.dictationKeys.current?.stop();
  } else {
    dictationLog.info('hotkey — starting');
    slots.dictationKeys.current?.start();
  }
}

function pushToTalk(event: KeyEvent): Release {
  const starts = !isDictating();
  if (starts) {
    logBoundPress('dictation', event, 'starting a recording');
    dictationLog.info('push-to-talk keydown — starting');
    slots.dictationKeys.current?.start();
  }
  return (press) => {
    const ms = heldMs(press);
    if (starts && ms < HOLD_THRESHOLD_MS)
      return dictationLog.info('quick tap — latched on, tap again to finish');
    dictationLog.info(`push-to-talk keyup after ${ms}ms — stopping`);
    slots.dictationKeys.current?.stop();
  };
}

function handsFree(): void {
  if (isActive('handsFree')) slots.dictationKeys.current?.stopHandsFree('user toggle');
  else slots.dictationKeys.current?.startHandsFree();
}

/** Where two shortcuts share a chord, the earlier row acts. These two come even before Caps Lock. */
export const FIRST_ACTIONS: readonly KeyAction[] = [
  { fields: ['liveHotkey'], down: liveVoice },
  { fields: ['learnHotkey'], down: () => void learn() },
];

export const OTHER_ACTIONS: readonly KeyAction[] = [
  {
    fields: ['agentHotkey', 'agentHotkeyAlt'],
    down: agent,
    onRepeat: (event) =>
      logBoundPress('agent', event, 'ignored — the keyboard is repeating a key that is still held'),
  },
  { fields: ['fixHotkey'], down: () => slots.fixKeys.current?.fixSelection() },
  { fields: ['songHotkey'], down: song },
  { fields: ['readHotkey'], down: () => slots.readAloudKey.current?.() },
  { fields: ['noteHotkey'], down: () => note('quick') },
  { fields: ['meetingNoteHotkey'], down: () => note('meeting') },
  { fields: ['quilletHotkey'], down: quillet },
  {
    fields: ['languageHotkey'],
    down: () => slots.languagePanelKey.current?.toggle('its shortcut'),
  },
  { fields: ['clipboardHotkey'], down: () => void clipboardWindow() },
  { fields: ['followUpHotkey'], down: followUp },
  { fields: ['screenHotkey'], down: screenAware },
  { fields: ['commandHotkey'], down: command },
  {
    fields: ['hotkey'],
    down: (event) => (getSettings().hotkeyMode === 'toggle' ? toggleDictation() : pushToTalk(event)),
  },
  { fields: ['handsFreeHotkey'], down: handsFree },
];

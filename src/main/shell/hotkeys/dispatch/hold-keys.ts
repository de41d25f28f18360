// Builds the press detectors from the settings, and wires them to dictation and to the agent's microphone.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { Modifier } from '../../../../shared/hotkeys/chord.ts';
import type { CtrlHoldSettings, LongPressSettings } from '../../../../shared/settings/blocks.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { isDictating } from '../../../core/lifecycle/activity.ts';
import { logger, type Logger } from '../../../core/log/logger.ts';
import { createChordDetector } from '../detectors/chords.ts';
import type { Detector } from '../detectors/detector.ts';
import { createLongPressDetector } from '../detectors/long-press.ts';
import { createModifierHold, type ModifierHold } from '../detectors/modifier-hold.ts';
import { nameToKeycode } from '../key-codes.ts';
import { dictationKeys } from '../slots.ts';
import { agentIsOff, agentListens, closeAgentMicrophone, openAgentMicrophone } from './agent-microphone.ts';
import { replacedSince } from './selecting.ts';
import { takeBackLetters, type TypedLetters } from './typed-letters.ts';

const chordsLog = logger('chords');
const letterLog = logger('longpress');
const ctrlLog = logger('ctrlhold');

export const DEFAULT_DICTATION_LETTER = 'c';
export const DEFAULT_AGENT_LETTER = 'x';

/** A shorter recording is a key that was held a little too long, and holds no words. */
const MIN_DICTATION_MS = 350;

export interface Detectors {
  chords?: Detector;
  ctrlHold?: ModifierHold;
  /** The letters and Ctrl: those that must never see the program's own keystrokes. */
  holds: Detector[];
}

const bothSides = (modifier: Modifier) => [modifier, `${modifier}right`].map(nameToKeycode).filter(Boolean);
const missedKeyUp = (ms: number) =>
  `was down for ${Math.round(ms / SECOND_MS)}s — treating it as a missed key-up`;

function stopDictationInFlight(): void {
  if (isDictating()) dictationKeys.current?.stop();
}

function endHeldDictation(
  ms: number,
  log: Logger,
  texts: { discarding: string; transcribing: string },
): void {
  if (!isDictating()) return;
  const isTooShort = ms < MIN_DICTATION_MS;
  log.info(isTooShort ? texts.discarding : texts.transcribing);
  if (isTooShort) dictationKeys.current?.cancel();
  else dictationKeys.current?.stop();
}

function onChord(chord: 'toggle' | 'handsfree'): void {
  if (chord === 'handsfree') {
    chordsLog.info('ctrl+shift+shift — hands-free');
    dictationKeys.current?.upgradeToHandsFree();
  } else if (isDictating()) {
    chordsLog.info('modifier chord — stopping');
    dictationKeys.current?.stop();
  } else {
    chordsLog.info('modifier chord — starting');
    dictationKeys.current?.start();
  }
}

function refreshChords(enabled: boolean): Detector | undefined {
  chordsLog.info(
    enabled ? 'ctrl+shift, ctrl+shift+shift and ctrl+ctrl are active' : 'modifier shortcuts disabled',
  );
  if (!enabled) return undefined;
  const keys = {
    ctrl: bothSides('ctrl'),
    shift: bothSides('shift'),
    alt: bothSides('alt'),
    meta: bothSides('meta'),
  };
  return createChordDetector(onChord, keys);
}

/** Undefined when the letter is off or cannot be watched. */
function watchedLetter({ enabled, key }: Partial<LongPressSettings>, fallback: string) {
  if (!enabled) return undefined;
  const name = (key || fallback).toLowerCase();
  const keycode = nameToKeycode(name);
  if (keycode !== 0) return { keycode, name, letter: `"${name}"` };
  letterLog.error(`"${name}" is not a key this app can watch`);
  return undefined;
}

/** What a held letter does. */
interface LetterUse {
  defaultKey: string;
  /** As in "hold c to ...". */
  purpose: string;
  whileHeld: string;
  /** The letter is a letter only. */
  isAsleep?(): boolean;
  start(): void;
  /** `ms` counts from the hold. */
  end(ms: number, letter: string): void;
  endStuck(): void;
}

const DICTATING: LetterUse = {
  defaultKey: DEFAULT_DICTATION_LETTER,
  purpose: 'dictate, release to type',
  whileHeld: 'dictating until it comes up',
  start() {
    if (!isDictating()) dictationKeys.current?.start();
  },
  end: (ms, letter) =>
    endHeldDictation(ms, letterLog, {
      discarding: `${letter} released after only ${ms}ms of recording — discarding`,
      transcribing: `${letter} released — transcribing what was said`,
    }),
  endStuck: stopDictationInFlight,
};

const TALKING_TO_THE_AGENT: LetterUse = {
  defaultKey: DEFAULT_AGENT_LETTER,
  purpose: 'talk to the agent',
  whileHeld: 'talking to the agent',
  isAsleep: agentIsOff,
  start: () => openAgentMicrophone('agent key long press'),
  end(_ms, letter) {
    letterLog.info(`${letter} released — sending what was said`);
    closeAgentMicrophone('agent key released');
  },
  endStuck: () => closeAgentMicrophone('agent key released'),
};

function refreshLetter(setting: Partial<LongPressSettings>, use: LetterUse): Detector | undefined {
  const watched = watchedLetter(setting, use.defaultKey);
  if (!watched) return undefined;
  const { keycode, name, letter } = watched;
  letterLog.info(`hold ${letter} for ${setting.holdMs}ms to ${use.purpose}`);
  let typed: TypedLetters | undefined;
  /** What was said must not arrive before the letters are gone, or they would be taken from it. */
  function onceErased(heard: number, end: () => void): void {
    const erased = typed?.finish(heard);
    typed = undefined;
    if (erased) void erased.then(end);
    else end();
  }
  const detector = createLongPressDetector({
    keycode,
    holdMs: setting.holdMs,
    onHold(count) {
      letterLog.info(`${letter} held — ${use.whileHeld} (${count} letters typed)`);
      if (setting.eraseTypedLetters) {
        typed = takeBackLetters(name, count, replacedSince(keycode));
        void typed.areErased.then(
          (erased) => erased || letterLog.info('not a text field — leaving the typed letters alone'),
        );
      }
      use.start();
    },
    onRelease: (ms, count) => onceErased(count, () => use.end(ms, letter)),
    onStuck(ms, count) {
      letterLog.warn(`${letter} ${missedKeyUp(ms)}`);
      onceErased(count, use.endStuck);
    },
  });
  return {
    ...detector,
    keydown(event) {
      if (!use.isAsleep?.()) detector.keydown(event);
    },
  };
}

function refreshCtrlHold({ enabled, holdMs }: Partial<CtrlHoldSettings>): ModifierHold | undefined {
  if (!enabled) return undefined;
  ctrlLog.info(`hold Ctrl alone for ${holdMs}ms to dictate, release to type`);
  // Every report but the first follows a hold, so the dictation that it ends is the one that this key opened.
  return createModifierHold({
    keycodes: bothSides('ctrl'),
    holdMs,
    isBusy: () => isDictating() || agentListens(),
    onHold() {
      ctrlLog.info('Ctrl held on its own — dictating until it comes up');
      dictationKeys.current?.start();
    },
    onRelease: (ms) =>
      endHeldDictation(ms, ctrlLog, {
        discarding: `released after only ${ms}ms of recording — discarding`,
        transcribing: 'Ctrl released — transcribing what was said',
      }),
    onChord() {
      ctrlLog.info('another key joined the held Ctrl — it was a shortcut, discarding the dictation');
      if (isDictating()) dictationKeys.current?.cancel();
    },
    onStuck(ms) {
      ctrlLog.warn(`Ctrl ${missedKeyUp(ms)}`);
      stopDictationInFlight();
    },
  });
}

let detectors: Detectors = { holds: [] };

export function currentDetectors(): Detectors {
  return detectors;
}

/** Cancels their timers too, so that a replaced detector starts nothing. */
export function dropDetectors(): void {
  for (const detector of detectors.holds) detector.reset();
  detectors = { holds: [] };
}

export function refreshDetectors(settings: Settings): void {
  dropDetectors();
  const chords = refreshChords(settings.modifierShortcuts);
  const letters = [
    refreshLetter(settings.longPressKey, DICTATING),
    refreshLetter(settings.agentLongPressKey, TALKING_TO_THE_AGENT),
  ];
  const ctrlHold = refreshCtrlHold(settings.ctrlHoldToTalk);
  detectors = {
    chords,
    ctrlHold,
    holds: [...letters, ctrlHold].filter((detector) => detector !== undefined),
  };
}

// What the keys and the pointer set off. The dispatcher decides when; each feature fills in how. Whether a
// dictation, the agent's microphone or a run is going on is read from `core/lifecycle/activity.ts`.
// All of these are called from the hook's handlers, so they return at once.
import type { OkResult } from '../../../shared/basics/errors.ts';
import { OrderedSlots, Slot } from '../../../shared/basics/slot.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { KeyPress } from './dispatch/key-press.ts';

export type NoteKind = 'quick' | 'meeting';

export const dictationKeys = new Slot<{
  start(): void;
  /** Stops and transcribes. */
  stop(): void;
  /** Stops and discards. */
  cancel(): void;
  startCommand(): void;
  startHandsFree(): void;
  stopHandsFree(reason: string): void;
  /** A running dictation becomes hands-free; with none running, hands-free starts. */
  upgradeToHandsFree(): void;
}>('dictationKeys');

export const noteKeys = new Slot<{
  noteKeyPressed(kind: NoteKind): void;
  noteKeyReleased(press: KeyPress, kind: NoteKind): void;
}>('noteKeys');

export const quilletKey = new Slot<{
  quilletKeyPressed(): void;
  quilletKeyReleased(press: KeyPress): void;
}>('quilletKey');

export const agentKeys = new Slot<{
  /** Opens the microphone for the foreground run, and gives a ringing alarm the keyboard. It asks the gate first, and may refuse. */
  openMicrophone(reason: string, options: { pushToTalk: boolean }): void;
  openFollowUp(options: { pushToTalk: boolean }): void;
  /** Gives the card the keyboard when it asks something. */
  answerByKeyboard(): void;
  /** Opens the microphone and captures the screen around the pointer. */
  askAboutScreen(reason: string): void;
  /** The agent waits for a browser that the user has not connected. */
  tellNoBrowser(): void;
  /** Closes the microphone and sends what was said. */
  closeMicrophone(reason: string): void;
  /** Forgets that the microphone is open, and sends nothing. */
  clearListening(): void;
  /** The agent card's hearing line; the empty text clears it. */
  showHearing(text: Sayable): void;
}>('agentKeys');

export const agentRunKeys = new Slot<{ cancelRun(): void }>('agentRunKeys');

export const liveVoiceKey = new Slot<{
  isOn(): boolean;
  start(reason: string): void;
  stop(reason: string): void;
}>('liveVoiceKey');

export const learnKeys = new Slot<{
  state(): 'idle' | 'recording' | 'paused';
  start(): Promise<OkResult>;
  pause(): void;
  resume(): void;
  notePointer(kind: 'click' | 'move', at: Point, button?: unknown): void;
}>('learnKeys');

export const fixKeys = new Slot<{
  fixSelection(): void;
  offerFix(at: Point): void;
  /** Does nothing when no chip shows, or when the press is on the chip. */
  dismissFixChip(pressedAt: Point): void;
}>('fixKeys');

export const songKey = new Slot<{
  runningLookup(): AbortController | null;
  /** Shows the song circle in its failed phase. */
  showFailed(text: Sayable): void;
  nameSong(): void;
}>('songKey');

export const readAloudKey = new Slot<() => void>('readAloudKey');

export const languagePanelKey = new Slot<{ toggle(reason: string): void }>('languagePanelKey');

export const clipboardWindowKey = new Slot<{
  isOpen(): boolean;
  hide(): void;
  /** `target` is the window that a picked text is pasted into. */
  show(target: number | null): void;
}>('clipboardWindowKey');

/** The floating windows that are dragged and hovered through the hook. Points are in physical pixels. */
export const pointerFollowers = new OrderedSlots<
  'bar' | 'agentCard',
  {
    /** The left button went down. True when that starts a drag of this window. */
    press(at: Point): boolean;
    move(at: Point): void;
    /** The left button came up. */
    release(): void;
  }
>('pointerFollowers', ['bar', 'agentCard']);

/** How often the agent has switched virtual desktops, for the input diagnostics. */
export const desktopSwitches = new Slot<() => number>('desktopSwitches');

// The keys that start a dictation for a purpose: a note, or a code request. Held, they work as push-to-talk; tapped,
// they latch until they are pressed again.
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { heldMs, type KeyPress } from '../../shell/hotkeys/dispatch/key-press.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { spokenBranches, voiceCoding } from '../slots.ts';
import { passesGate } from './gate.ts';
import { startDictation, stopDictation } from './start-stop.ts';
import { dictationState } from './state.ts';

const notesLog = logger('notes');
const quilletLog = logger('quillet');

const NOTE_KEY_HOLD_MS = 600;

function endsAHold(press: KeyPress): boolean {
  return dictationState.dictationRequested && heldMs(press) >= NOTE_KEY_HOLD_MS;
}

function startNoteDictation(kind: NoteKind): void {
  if (!spokenBranches.get('note') || !passesGate()) return;
  notesLog.info(`${kind === 'quick' ? 'quick-note' : 'meeting-notes'} key — listening for a note`);
  startDictation('note');
  if (dictationState.dictationRequested) dictationState.noteModeActive = kind;
}

export function noteKeyPressed(kind: NoteKind): void {
  if (!isDictating()) return startNoteDictation(kind);
  if (dictationState.noteModeActive !== kind) {
    return notesLog.info(`${kind} note key pressed during another dictation — ignored`);
  }
  notesLog.info(`${kind} note key — finishing`);
  stopDictation();
}

export function noteKeyReleased(press: KeyPress, kind: NoteKind): void {
  if (dictationState.noteModeActive !== kind || !endsAHold(press)) return;
  notesLog.info(`${kind} note key released after a hold — finishing`);
  stopDictation();
}

export function quilletKeyPressed(): void {
  const coding = voiceCoding.current;
  if (!coding) return;
  if (isDictating()) {
    if (coding.quilletKeyArmed()) stopDictation();
    return;
  }
  if (!passesGate()) return;
  quilletLog.info('key — listening for a code request');
  startDictation('code');
  if (dictationState.dictationRequested) coding.armQuilletKey();
}

export function quilletKeyReleased(press: KeyPress): void {
  if (voiceCoding.current?.quilletKeyArmed() && endsAHold(press)) stopDictation();
}

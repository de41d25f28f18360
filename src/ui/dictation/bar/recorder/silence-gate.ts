// Watches the level: it tells speech from room tone, and keeps silences out of the recording.
import { catchUpNow, pauseAfterMs, RING_MS } from '../../../../shared/audio/ring.ts';
import { RoomFloor } from '../../../../shared/audio/room-floor.ts';
import { SPEECH_LEVEL } from '../../../../shared/audio/levels.ts';
import type { Capture } from './capture.ts';
import type { Piece } from './piece.ts';
import type { Tape } from '../../../kit/sound/tape.ts';

export const LEVEL_POLL_MS = 100;
/** A dictation that never gets louder than this is silence. */
export const SILENCE_FLOOR = 0.35 * SPEECH_LEVEL;

/** Even a quiet room is louder than a microphone that is switched off. */
const DEAD_LEVEL = 0.0002;

/** The recording that is being watched. */
interface GatedRecording {
  readonly capture: Capture;
  readonly tape: Tape;
  piece(): Piece;
}

export class SilenceGate {
  loudest = 0;
  readonly #recording: GatedRecording;
  readonly #floor = new RoomFloor(LEVEL_POLL_MS);
  #speechHeard = false;

  constructor(recording: GatedRecording) {
    this.#recording = recording;
  }

  /** Nothing has been said so far. */
  get isSilence(): boolean {
    return !this.#speechHeard && this.loudest < SILENCE_FLOOR;
  }

  /** The microphone gives nothing at all. */
  get isDead(): boolean {
    return this.loudest < DEAD_LEVEL;
  }

  /** Answers whether it is quiet now. */
  levelTick(): boolean {
    const piece = this.#recording.piece();
    const level = this.#recording.capture.level();
    const { speech, resume } = this.#floor.update(level);
    const isQuiet = level < resume;
    this.loudest = Math.max(this.loudest, level);
    if (!isQuiet) this.#heardSound(piece);
    else if (this.#speechHeard && this.#recording.tape.hasData) this.#heardQuiet(piece);
    if (level >= speech) this.#speechHeard = true;
    return isQuiet;
  }

  /** The fast poll: it resumes at the first sound, and switches the ring off when that loses nothing. */
  onsetPoll(): void {
    const { capture, tape } = this.#recording;
    if (!tape.isPaused && capture.lagMs === 0) return;
    const isQuiet = capture.level() < this.#floor.thresholds().resume;
    if (tape.isPaused) {
      if (!isQuiet) this.#heardSound(this.#recording.piece());
    } else if (catchUpNow(capture.lagMs, capture.recorderQuietMs(), isQuiet)) {
      capture.setRingDelay(0);
    }
  }

  #heardSound(piece: Piece): void {
    piece.soundHeard = true;
    piece.quietSince = undefined;
    this.#recording.tape.resume();
  }

  #heardQuiet(piece: Piece): void {
    const { capture, tape } = this.#recording;
    piece.quietSince ??= Date.now();
    if (Date.now() - piece.quietSince < pauseAfterMs(capture.lagMs)) return;
    tape.pause();
    if (capture.lagMs === 0) capture.setRingDelay(RING_MS);
  }
}

// Watches the level: it tells speech from room tone, and keeps silences out of the recording.
import { catchUpNow, pauseAfterMs, RING_MS } from '../../../../shared/audio/ring.ts';
import { RoomFloor } from '../../../../shared/audio/room-floor.ts';
import { SPEECH_LEVEL } from '../../../../shared/audio/segmenter.ts';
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
  piece(): Piece;
  /** Those that pause and resume together. */
  tapes(): Tape[];
  /** While two pieces overlap, the ring's delay must not change under them. */
  isRotating(): boolean;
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
    else if (this.#speechHeard && piece.tape.hasData) this.#heardQuiet(piece);
    if (level >= speech) this.#speechHeard = true;
    return isQuiet;
  }

  /** The fast poll: it resumes at the first sound, and switches the ring off when that loses nothing. */
  onsetPoll(): void {
    const { capture } = this.#recording;
    const piece = this.#recording.piece();
    if (!piece.tape.isPaused && capture.lagMs === 0) return;
    const isQuiet = capture.level() < this.#floor.thresholds().resume;
    if (piece.tape.isPaused) {
      if (!isQuiet) this.#heardSound(piece);
    } else if (
      !this.#recording.isRotating() &&
      catchUpNow(capture.lagMs, capture.recorderQuietMs(), isQuiet)
    ) {
      capture.setRingDelay(0);
    }
  }

  #heardSound(piece: Piece): void {
    piece.soundHeard = true;
    piece.quietSince = undefined;
    for (const tape of this.#recording.tapes()) tape.resume();
  }

  #heardQuiet(piece: Piece): void {
    const { capture } = this.#recording;
    piece.quietSince ??= Date.now();
    if (Date.now() - piece.quietSince < pauseAfterMs(capture.lagMs)) return;
    for (const tape of this.#recording.tapes()) tape.pause();
    if (capture.lagMs === 0 && !this.#recording.isRotating()) capture.setRingDelay(RING_MS);
  }
}

// Cuts a long dictation into overlapping pieces, and sends each ahead while the user goes on speaking.
import { quietMsOf, type AutoGainReport } from '../../../../shared/audio/auto-gain.ts';
import { CutPlanner, GAP_OVERLAP_MS } from '../../../../shared/audio/cut-planner.ts';
import { randomLetters } from '../../../../shared/basics/ids.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { CHUNK_SECONDS } from '../../../../shared/settings/settings.ts';
import { SECOND_MS, sleep, type Timer } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import type { Capture } from './capture.ts';
import { PauseReader } from './pause-reader.ts';
import { MIN_PIECE_BYTES, type Piece } from './piece.ts';
import { PieceParter } from './piece-parter.ts';
import type { RecorderSettings } from './recording.ts';
import { Tape } from '../../../kit/sound/tape.ts';

const DEFAULT_TARGET_SECONDS = 10;
/** The offline recogniser hears 30 s at once, and needs whole sentences to get them right. */
const OFFLINE_TARGET_SECONDS = 20;
const OFFLINE_LONGEST_SECONDS = 27;
const PIECE_PAUSE_MS = 700;
const PAUSE_CUT_MIN_AGE_MS = 3000;
const OFFLINE_PAUSE_CUT_MIN_AGE_MS = 12_000;
const CUT_PATIENCE = 2;
const PAUSE_CUT_OVERLAP_MS = 200;
const LEAST_OVERLAP_MS = 1000;
const PIECE_OVERLAP_CAP_MS = 2000;

type Cut = 'pause' | 'gap' | 'soft' | 'hard';

/** The recording that is being cut. */
interface CutRecording {
  readonly capture: Capture;
  readonly settings: () => RecorderSettings;
  piece(): Piece;
  beginPiece(piece: Piece): void;
}

function newSessionId(): string {
  return `d${Date.now().toString(36)}${randomLetters(6)}`;
}

function overlapFor(cut: Cut, targetMs: number): number {
  if (cut === 'pause') return PAUSE_CUT_OVERLAP_MS;
  const pieceOverlapMs = clamp(targetMs / 4, LEAST_OVERLAP_MS, PIECE_OVERLAP_CAP_MS);
  return cut === 'gap' ? Math.min(pieceOverlapMs, GAP_OVERLAP_MS) : pieceOverlapMs;
}

export class PieceCutter {
  readonly sessionId = newSessionId();
  readonly parter: PieceParter;
  readonly #recording: CutRecording;
  readonly #planner = new CutPlanner();
  readonly #pauseReader: PauseReader | undefined;
  /** Aborted when the recording ends, which also ends the wait for an overlap. */
  readonly #ended = new AbortController();
  #isDropped = false;
  #scheduledCut: Timer | undefined;
  #rotation: Promise<void> | undefined;

  constructor(recording: CutRecording) {
    this.#recording = recording;
    this.parter = new PieceParter(recording.settings);
    const { autoGain } = recording.capture;
    const isRecording = (piece: Piece) => piece === recording.piece() && !this.#ended.signal.aborted;
    this.#pauseReader =
      autoGain && new PauseReader({ sessionId: this.sessionId, autoGain, isRecording, parter: this.parter });
  }

  get isRotating(): boolean {
    return this.#rotation !== undefined;
  }

  /** For each level tick. `speakingSince` is when the dictation stopped being silence. */
  tick(quietPoll: boolean, speakingSince: number): void {
    if (!this.#rotation && !this.#scheduledCut) this.#planCut(quietPoll, speakingSince);
    const mayRead =
      !this.#rotation && this.#recording.settings().transcription !== 'local' && navigator.onLine;
    if (mayRead) this.#pauseReader?.readPieceInPause(this.#recording.piece());
  }

  stop(): void {
    clearTimeout(this.#scheduledCut);
    this.#ended.abort();
  }

  /** Nothing more is sent, not even the piece that is being closed. */
  drop(): void {
    this.#isDropped = true;
    this.stop();
  }

  /** Waits until every earlier piece has been answered, and tells whether the final one need not be sent. */
  async skipsFinalPiece(byteCount: number, atStop: AutoGainReport | undefined): Promise<boolean> {
    await this.#rotation;
    if (atStop) console.warn(`[dictation] released ${Math.round(quietMsOf(atStop))}ms after the last word`);
    const piece = this.#recording.piece();
    const skip = (reason: string, pieces: number) => {
      console.warn(
        `[dictation] the final piece is ${reason} — finishing with the ${pieces} piece(s) already transcribed`,
      );
      return true;
    };
    if (await this.#pauseReader?.finalAlreadyRead(piece, atStop)) {
      return skip('already read — it was sent in the pause before the release', piece.index + 1);
    }
    if (piece.index === 0) return false;
    if (!piece.soundHeard) return skip('the pause they stopped on', piece.index);
    return byteCount < MIN_PIECE_BYTES && skip(`only ${byteCount} bytes`, piece.index);
  }

  /** A length that the user chose holds offline too. */
  #isCutForOffline(): boolean {
    const { transcription, chunkSeconds } = this.#recording.settings();
    return transcription === 'local' && chunkSeconds === CHUNK_SECONDS;
  }

  #targetMs(): number {
    if (this.#isCutForOffline()) return OFFLINE_TARGET_SECONDS * SECOND_MS;
    return clamp(this.#recording.settings().chunkSeconds || DEFAULT_TARGET_SECONDS, 3, 30) * SECOND_MS;
  }

  #planCut(quietPoll: boolean, speakingSince: number): void {
    const { capture } = this.#recording;
    const piece = this.#recording.piece();
    const ageMs = Date.now() - Math.max(piece.startedAt, piece.index === 0 ? speakingSince : 0);
    const offline = this.#isCutForOffline();
    const { kind, delayMs } = this.#planner.decide({
      ageMs,
      targetMs: this.#targetMs(),
      patience: offline ? OFFLINE_LONGEST_SECONDS / OFFLINE_TARGET_SECONDS : CUT_PATIENCE,
      quietPoll,
      quietMs: capture.recorderQuietMs(),
      lagMs: capture.lagMs,
    });
    if (kind === 'none') {
      const isPause = piece.quietSince !== undefined && Date.now() - piece.quietSince >= PIECE_PAUSE_MS;
      const isWorthSending =
        piece.soundHeard && ageMs >= (offline ? OFFLINE_PAUSE_CUT_MIN_AGE_MS : PAUSE_CUT_MIN_AGE_MS);
      if (isPause && isWorthSending && !this.#pauseReader?.pauseReadCovers(piece)) this.#cut('pause');
    } else if (delayMs > 0) {
      this.#scheduledCut = setTimeout(() => this.#cut(kind), delayMs);
    } else {
      this.#cut(kind);
    }
  }

  #cut(cut: Cut): void {
    this.#scheduledCut = undefined;
    this.#rotation ??= this.#rotatePiece(cut)
      .catch((error: unknown) => console.warn('[dictation] a piece did not finish rotating:', error))
      .finally(() => (this.#rotation = undefined));
  }

  /** The next recorder starts before the last one stops, so that no sound falls between them. */
  async #rotatePiece(cut: Cut): Promise<void> {
    const previous = this.#recording.piece();
    const overlapMs = overlapFor(cut, this.#targetMs());
    // A recorder that is paused takes nothing more, so none of what follows can be heard twice.
    const isPaused = previous.tape.isPaused;
    const cutAt = Date.now();
    const next: Piece = {
      index: previous.index + 1,
      tape: new Tape(this.#recording.capture.stream),
      beganAtHardCut: cut === 'hard',
      startedAt: cutAt - overlapMs,
      soundHeard: false,
    };
    this.#recording.beginPiece(next);
    this.#planner.reset();

    await sleep(overlapMs, this.#ended.signal).catch(() => undefined);
    const waitedMs = Math.min(overlapMs, Date.now() - cutAt);
    next.startedAt = cutAt - waitedMs;
    try {
      previous.tape.stop();
    } catch (error) {
      return console.warn('[dictation] could not close the previous piece:', error);
    }
    await previous.tape.stopped;
    await this.#send(previous, isPaused ? 0 : waitedMs);
  }

  async #send({ index, tape, startedAt, beganAtHardCut }: Piece, sharedMs: number): Promise<void> {
    try {
      const recorded = await tape.bytes();
      if (recorded.length === 0) return;
      if (recorded.length < MIN_PIECE_BYTES) {
        return console.warn(
          `[dictation] piece ${index} was only ${recorded.length} bytes — not sending it, there is no audio in it`,
        );
      }
      const parted = await this.parter.part(index, recorded, sharedMs, `piece ${index}`);
      const { audio, samples, overlapMs } = parted;
      if (this.#isDropped) return;
      const durationMs = Date.now() - startedAt;
      await dorvane.recording.chunk(
        this.sessionId,
        index,
        audio,
        tape.mimeType,
        durationMs,
        beganAtHardCut,
        samples,
        overlapMs,
      );
    } catch (error) {
      console.warn(`[dictation] could not send piece ${index}:`, error);
    }
  }
}

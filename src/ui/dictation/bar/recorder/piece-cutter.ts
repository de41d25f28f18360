// Cuts a long dictation into pieces, and sends each ahead while the user goes on speaking.
import { quietMsOf, type AutoGainReport } from '../../../../shared/audio/auto-gain.ts';
import { CutPlanner } from '../../../../shared/audio/cut-planner.ts';
import { randomLetters } from '../../../../shared/basics/ids.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { CHUNK_SECONDS } from '../../../../shared/settings/settings.ts';
import { SECOND_MS, sleep, type Timer } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import type { Capture } from './capture.ts';
import { PauseReader } from './pause-reader.ts';
import { MIN_PIECE_BYTES, type Piece } from './piece.ts';
import { holdsSpeech, PieceParter, type PieceSound } from './piece-parter.ts';
import type { RecorderSettings } from './recording.ts';
import type { Tape } from '../../../kit/sound/tape.ts';

const DEFAULT_TARGET_SECONDS = 10;
/** The offline recogniser hears 30 s at once, and needs whole sentences to get them right. */
const OFFLINE_TARGET_SECONDS = 20;
const OFFLINE_LONGEST_SECONDS = 27;
const PIECE_PAUSE_MS = 700;
const PAUSE_CUT_MIN_AGE_MS = 3000;
const OFFLINE_PAUSE_CUT_MIN_AGE_MS = 12_000;
const CUT_PATIENCE = 2;
/** A cut waits this long for a better pause than that in which it was decided. */
const LEAST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 2000;
/** It also looks back for one, but the longest piece must still fit into the 30 s. */
const LOOK_BACK_MS = 800;
/** Of a pause, the recorder keeps no more. */
const KEPT_PAUSE_MS = 300;

type Cut = 'pause' | 'gap' | 'soft' | 'hard';

/** The recording that is being cut. */
interface CutRecording {
  readonly capture: Capture;
  readonly tape: Tape;
  readonly settings: () => RecorderSettings;
  piece(): Piece;
  goOnWith(piece: Piece): void;
}

function newSessionId(): string {
  return `d${Date.now().toString(36)}${randomLetters(6)}`;
}

function waitFor(cut: Cut, targetMs: number): number {
  return cut === 'gap' ? LEAST_WAIT_MS : clamp(targetMs / 4, LEAST_WAIT_MS, LONGEST_WAIT_MS);
}

export class PieceCutter {
  readonly sessionId = newSessionId();
  readonly #parter: PieceParter;
  readonly #recording: CutRecording;
  readonly #planner = new CutPlanner();
  readonly #pauseReader: PauseReader | undefined;
  /** Aborted when the recording ends, which also ends the wait for a better pause. */
  readonly #ended = new AbortController();
  #isDropped = false;
  #scheduledCut: Timer | undefined;
  #cutting: Promise<void> | undefined;

  constructor(recording: CutRecording) {
    this.#recording = recording;
    const { capture, tape, settings } = recording;
    const parter = new PieceParter(tape, settings);
    this.#parter = parter;
    const { autoGain } = capture;
    const isRecording = (piece: Piece) => piece === recording.piece() && !this.#ended.signal.aborted;
    this.#pauseReader =
      autoGain && new PauseReader({ sessionId: this.sessionId, autoGain, isRecording, tape, parter });
  }

  /** For each level tick. `speakingSince` is when the dictation stopped being silence. */
  tick(quietPoll: boolean, speakingSince: number): void {
    if (!this.#cutting && !this.#scheduledCut) this.#planCut(quietPoll, speakingSince);
    const mayRead =
      !this.#cutting && this.#recording.settings().transcription !== 'local' && navigator.onLine;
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

  /** Waits until every earlier piece has been answered. Undefined when the final one need not be sent. */
  async finalPiece(atStop: AutoGainReport | undefined): Promise<PieceSound | undefined> {
    await this.#cutting;
    if (atStop) console.info(`[dictation] released ${Math.round(quietMsOf(atStop))}ms after the last word`);
    const piece = this.#recording.piece();
    const skip = (reason: string, pieces: number) => {
      console.info(
        `[dictation] the final piece is ${reason} — finishing with the ${pieces} piece(s) already transcribed`,
      );
      return undefined;
    };
    if (await this.#pauseReader?.finalAlreadyRead(piece, atStop)) {
      return skip('already read — it was sent in the pause before the release', piece.index + 1);
    }
    const sound = await this.#parter.soFar('the final piece');
    if (piece.index === 0) return sound;
    if (sound.audio.length < MIN_PIECE_BYTES) return skip(`only ${sound.audio.length} bytes`, piece.index);
    // A busy computer may read no level in the moment in which the last word is said.
    const isPause = !piece.soundHeard && !(await holdsSpeech(sound));
    return isPause ? skip('the pause they stopped on', piece.index) : sound;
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
    this.#cutting ??= this.#endPiece(cut)
      .catch((error: unknown) => console.warn('[dictation] a piece could not be sent ahead:', error))
      .finally(() => (this.#cutting = undefined));
  }

  async #endPiece(cut: Cut): Promise<void> {
    const previous = this.#recording.piece();
    const next: Piece = {
      index: previous.index + 1,
      beganAtHardCut: cut === 'hard',
      startedAt: Date.now(),
      soundHeard: false,
    };
    this.#recording.goOnWith(next);
    this.#planner.reset();
    const sound = await this.#partFrom(previous, cut);
    if (!sound) {
      // Nothing has been taken out of the recording yet, so the piece goes on.
      previous.soundHeard ||= next.soundHeard;
      previous.quietSince = next.quietSince;
      previous.startedAt = next.startedAt;
      return this.#recording.goOnWith(previous);
    }
    next.soundHeard ||= sound.goesOn;
    if (this.#isDropped) return;
    await dorvane.recording.chunk(
      this.sessionId,
      previous.index,
      sound.audio,
      this.#recording.tape.mimeType,
      Date.now() - previous.startedAt,
      previous.beganAtHardCut,
      sound.samples,
      0,
    );
  }

  async #partFrom({ index }: Piece, cut: Cut): ReturnType<PieceParter['part']> {
    const { tape } = this.#recording;
    const { isPaused } = tape;
    const waitMs = isPaused ? 0 : waitFor(cut, this.#targetMs());
    try {
      await sleep(waitMs, this.#ended.signal);
      await tape.flush();
      return await this.#parter.part(isPaused ? KEPT_PAUSE_MS : waitMs + LOOK_BACK_MS, `piece ${index}`);
    } catch (error) {
      // Then the release sends all of it.
      if (this.#ended.signal.aborted) return undefined;
      console.warn(`[dictation] could not part piece ${index} from what follows:`, error);
      return undefined;
    }
  }
}

// Sends the piece so far while the user pauses. When the key is then released without another word, the final
// piece has been transcribed already and needs no upload.
import {
  lastVoiceFrame,
  msSinceFrame,
  quietMsOf,
  type AutoGainReport,
} from '../../../../shared/audio/auto-gain.ts';
import { KEY_CLICK_MS } from '../../../../shared/audio/ring.ts';
import { within } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import type { AutoGainLink } from './auto-gain-link.ts';
import { MIN_PIECE_BYTES, type Piece } from './piece.ts';
import type { PieceParter } from './piece-parter.ts';
import type { Tape } from '../../../kit/sound/tape.ts';

const QUIET_MS = 300;
const SPACING_MS = 1000;
const READS_PER_PIECE = 2;
const SEND_WAIT_MS = 250;

interface PauseRead {
  piece: Piece;
  /** Among the reads of its piece, from 1. */
  number: number;
  voiceFrame: number;
  sentAt: number;
  markFrame?: number;
  accepted: boolean;
}

interface PauseReaderParts {
  sessionId: string;
  autoGain: AutoGainLink;
  isRecording: (piece: Piece) => boolean;
  tape: Tape;
  parter: PieceParter;
}

export class PauseReader {
  readonly #sessionId: string;
  readonly #autoGain: AutoGainLink;
  readonly #isRecording: (piece: Piece) => boolean;
  readonly #tape: Tape;
  readonly #parter: PieceParter;
  #last: PauseRead | undefined;
  #sending: Promise<void> | undefined;

  constructor({ sessionId, autoGain, isRecording, tape, parter }: PauseReaderParts) {
    this.#sessionId = sessionId;
    this.#autoGain = autoGain;
    this.#isRecording = isRecording;
    this.#tape = tape;
    this.#parter = parter;
  }

  /** Starts a read when one is due. */
  readPieceInPause(piece: Piece): void {
    const report = this.#autoGain.latest;
    if (this.#sending || !report || !this.#tape.hasData || !piece.soundHeard) return;
    const voiceFrame = lastVoiceFrame(report);
    if (voiceFrame < 0 || quietMsOf(report) < QUIET_MS) return;
    const earlier = this.#readOf(piece);
    if (earlier) {
      const isTooSoon = Date.now() - earlier.sentAt < SPACING_MS;
      if (voiceFrame <= earlier.voiceFrame || isTooSoon || earlier.number >= READS_PER_PIECE) return;
    }
    const number = (earlier?.number ?? 0) + 1;
    this.#last = { piece, number, voiceFrame, sentAt: Date.now(), accepted: false };
    this.#sending = this.#send(this.#last)
      .catch((error: unknown) => console.warn('[dictation] could not read the piece in the pause:', error))
      .finally(() => (this.#sending = undefined));
  }

  /** Nothing has been heard since a read that the main process took. */
  pauseReadCovers(piece: Piece): boolean {
    const report = this.#autoGain.latest;
    return report !== undefined && this.#isMarkedIn(piece, report) && report.firstSoundAfterMark < 0;
  }

  /** The same at the release, where the click of the key does not count. */
  async finalAlreadyRead(piece: Piece, atStop: AutoGainReport | undefined): Promise<boolean> {
    if (!atStop || !this.#readOf(piece)) return false;
    if (this.#sending) await within(SEND_WAIT_MS, this.#sending, undefined);
    if (!this.#isMarkedIn(piece, atStop)) return false;
    return atStop.firstSoundAfterMark < 0 || msSinceFrame(atStop, atStop.firstSoundAfterMark) <= KEY_CLICK_MS;
  }

  #readOf(piece: Piece): PauseRead | undefined {
    return this.#last?.piece === piece ? this.#last : undefined;
  }

  #isMarkedIn(piece: Piece, report: AutoGainReport): boolean {
    const read = this.#readOf(piece);
    return read?.accepted === true && read.markFrame === report.markFrame;
  }

  async #send(read: PauseRead): Promise<void> {
    const { index, startedAt, beganAtHardCut } = read.piece;
    read.markFrame = (await this.#autoGain.mark())?.markFrame;
    if (read.markFrame === undefined) return;
    await this.#tape.flush();
    // Should the cloud fail, this computer can still read the piece.
    const { audio, samples } = await this.#parter.soFar('the piece read in a pause');
    if (!this.#isRecording(read.piece) || audio.length < MIN_PIECE_BYTES) return;
    read.sentAt = Date.now();
    read.accepted = await dorvane.recording.chunk(
      this.#sessionId,
      index,
      audio,
      this.#tape.mimeType,
      read.sentAt - startedAt,
      beganAtHardCut,
      samples,
      undefined,
      true,
    );
  }
}

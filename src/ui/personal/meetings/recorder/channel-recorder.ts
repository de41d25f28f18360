// Records one side of a meeting in pieces. Each is a whole recording by itself, and ends at a pause where there is one.
import { rmsOf } from '../../../../shared/audio/levels.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { LONGEST_PIECE_MS, type MeetChannel } from '../../../../shared/meetings/segments.ts';
import { listeningContext } from '../../../kit/sound/listening-context.ts';
import { Tape } from '../../../kit/sound/tape.ts';
import { stopTracks } from '../../../kit/sound/microphone.ts';

const SLICE_MS = 500;
const SPEECH_THRESHOLD = 0.012;
const QUIET_BEFORE_CUT_MS = 600;
const SHORTEST_QUIET_CUT_MS = 20 * SECOND_MS;
const LEVEL_WINDOW = 512;

export interface RecordedPiece {
  channel: MeetChannel;
  tape: Tape;
  /** On the meeting's clock. */
  offsetMs: number;
  durationMs: number;
}

export class ChannelRecorder {
  readonly channel: MeetChannel;
  readonly #stream: MediaStream;
  readonly #context = listeningContext();
  readonly #analyser: AnalyserNode;
  readonly #window = new Float32Array(LEVEL_WINDOW);
  readonly #clock: () => number;
  readonly #onLost: () => void;
  #tape: Tape | undefined;
  #startedAt: number;
  #heardSpeech = false;
  #quietSince = 0;
  #level = 0;

  /** `clock` tells the time on the meeting's clock. Throws when the source cannot be recorded. */
  constructor(channel: MeetChannel, stream: MediaStream, clock: () => number, onLost: () => void) {
    this.channel = channel;
    this.#stream = stream;
    this.#clock = clock;
    this.#onLost = onLost;
    this.#analyser = new AnalyserNode(this.#context, { fftSize: LEVEL_WINDOW });
    this.#context.createMediaStreamSource(stream).connect(this.#analyser);
    this.#context.resume().catch(() => undefined);
    this.#startedAt = clock();
    for (const track of stream.getAudioTracks()) track.addEventListener('ended', onLost);
    this.#tape = new Tape(stream, SLICE_MS);
  }

  /** From 0 to 1. */
  get level(): number {
    return Math.min(1, 8 * this.#level);
  }

  /** Called ten times a second. */
  listen(): void {
    this.#analyser.getFloatTimeDomainData(this.#window);
    this.#level = rmsOf(this.#window);
    if (this.#level > SPEECH_THRESHOLD) {
      this.#heardSpeech = true;
      this.#quietSince = 0;
    } else this.#quietSince ||= this.#clock();
  }

  isDue(): boolean {
    if (!this.#tape) return false;
    const age = this.#clock() - this.#startedAt;
    const isQuiet = this.#quietSince > 0 && this.#clock() - this.#quietSince >= QUIET_BEFORE_CUT_MS;
    return age >= LONGEST_PIECE_MS || (isQuiet && age >= SHORTEST_QUIET_CUT_MS);
  }

  /** Ends the piece, and begins the next one unless told to stop. Silence gives nothing. */
  async cut(goOn: boolean): Promise<RecordedPiece | null> {
    const tape = this.#tape;
    if (!tape) return null;
    const [offsetMs, heardSpeech] = [this.#startedAt, this.#heardSpeech];
    tape.stop();
    this.#tape = goOn ? this.#nextTape() : undefined;
    this.#startedAt = this.#clock();
    this.#heardSpeech = false;
    this.#quietSince = 0;
    const durationMs = Math.max(0, this.#startedAt - offsetMs);
    await tape.stopped;
    return heardSpeech && tape.hasData ? { channel: this.channel, tape, offsetMs, durationMs } : null;
  }

  #nextTape(): Tape | undefined {
    try {
      return new Tape(this.#stream, SLICE_MS);
    } catch (error) {
      console.error(`[recorder] the ${this.channel} recorder would not go on:`, error);
      this.#onLost();
      return undefined;
    }
  }

  release(): void {
    stopTracks(this.#stream);
    this.#context.close().catch(() => undefined);
  }
}

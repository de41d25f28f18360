// One dictation's recording, from opening the microphone to the final piece.
import type { AutoGainReport } from '../../../../shared/audio/auto-gain.ts';
import { ONSET_POLL_MS, releaseWaitMs } from '../../../../shared/audio/ring.ts';
import { SECOND_MS, sleep, type Timer } from '../../../../shared/basics/time.ts';
import { openVoiceMicrophone, stopTracks, watchMicrophone } from '../../../kit/sound/microphone.ts';
import { prepareAudioGraph, takeAudioGraph, type AudioGraph } from './audio-graph.ts';
import { Capture } from './capture.ts';
import { needsSamples } from './local-decoding.ts';
import type { Piece } from './piece.ts';
import { PieceCutter } from './piece-cutter.ts';
import { PieceParter } from './piece-parter.ts';
import { COPY_EVERY_MS, RunningCopy } from './running-copy.ts';
import type { RecorderSettings, Recording, RecordingEvents, RecordingOutcome } from './recording.ts';
import { LEVEL_POLL_MS, SILENCE_FLOOR, SilenceGate } from './silence-gate.ts';
import { Tape } from '../../../kit/sound/tape.ts';

/** Making the next graph waits until the final piece is on its way. */
const NEXT_GRAPH_DELAY_MS = 400;

/** What exists once the recorder runs. */
interface Running {
  capture: Capture;
  tape: Tape;
  gate: SilenceGate;
  piece: Piece;
  /** Absent when pieces are off. */
  cutter?: PieceCutter;
  copy?: RunningCopy;
}

export class MicrophoneRecording implements Recording {
  readonly #settings: () => RecorderSettings;
  readonly #startedAt = Date.now();
  readonly #ended = Promise.withResolvers<void>();
  #ending: 'stopped' | 'dropped' | undefined;
  #graph: AudioGraph | undefined;
  #microphone: MediaStream | undefined;
  #capture: Capture | undefined;
  #running: Running | undefined;
  #polls: Timer[] = [];

  constructor(settings: () => RecorderSettings) {
    this.#settings = settings;
  }

  async run(events: RecordingEvents): Promise<RecordingOutcome> {
    try {
      const opening = openVoiceMicrophone().catch((error: unknown) => {
        console.warn('[dictation] could not open the microphone:', error);
        return undefined;
      });
      try {
        this.#graph = takeAudioGraph();
      } finally {
        this.#microphone = await opening;
      }
      if (!this.#microphone) return { kind: 'no-microphone' };
      if (this.#ending) return { kind: 'dropped' };
      // The recorders would go on over its silence: they hear the audio graph, which does not end with it.
      watchMicrophone(this.#microphone, events);
      this.#capture = new Capture(this.#graph, this.#microphone);
      await this.#capture.connect();
      if (this.#ending === 'dropped') return { kind: 'dropped' };

      const running = this.#startRecorder(this.#capture);
      events.onRunning();
      // Asked now, so that the answer is there at the release.
      void needsSamples(this.#settings().transcription);
      await this.#ended.promise;
      return await this.#finishRecording(running, await this.#stopRecorder(running));
    } finally {
      this.#release();
    }
  }

  level(): number {
    return this.#capture?.meter() ?? 0;
  }

  stop(): void {
    this.#ending ??= 'stopped';
    this.#ended.resolve();
  }

  drop(): void {
    this.#ending = 'dropped';
    this.#running?.cutter?.drop();
    this.#ended.resolve();
  }

  #startRecorder(capture: Capture): Running {
    const settings = this.#settings;
    const tape = new Tape(capture.stream);
    const piece = () => running.piece;
    const running: Running = {
      capture,
      tape,
      gate: new SilenceGate({ capture, tape, piece }),
      piece: { index: 0, beganAtHardCut: false, startedAt: this.#startedAt, soundHeard: false },
    };
    this.#running = running;
    // A recorder that stops by itself ends the dictation, with what it has.
    void tape.stopped.then(() => this.stop());
    if (settings().chunkedDictation) {
      const goOnWith = (next: Piece) => void (running.piece = next);
      running.cutter = new PieceCutter({ capture, tape, settings, piece, goOnWith });
    }
    running.copy = new RunningCopy(running.cutter?.sessionId ?? crypto.randomUUID(), tape);
    this.#startPolls(running);
    return running;
  }

  #startPolls({ gate, cutter, copy }: Running): void {
    let speakingSince = this.#startedAt;
    const levelTick = () => {
      const isQuiet = gate.levelTick();
      // Room tone is never cut into pieces: a recogniser would invent words for it.
      if (gate.isSilence) speakingSince = Date.now();
      else cutter?.tick(isQuiet, speakingSince);
    };
    this.#polls = [
      setInterval(levelTick, LEVEL_POLL_MS),
      setInterval(() => gate.onsetPoll(), ONSET_POLL_MS),
      setInterval(() => !gate.isSilence && void copy?.send(), COPY_EVERY_MS),
    ];
  }

  /** Answers the auto-gain's report of the moment of the stop. */
  async #stopRecorder({ capture, tape, piece, cutter, copy }: Running): Promise<AutoGainReport | undefined> {
    this.#polls.forEach(clearInterval);
    cutter?.stop();
    const atStop = capture.autoGain?.report();
    const waitMs = releaseWaitMs(capture.lagMs, capture.autoGain ? capture.recorderQuietMs() : Infinity);
    tape.resume();
    if (waitMs > 0) await sleep(waitMs);
    tape.stop();
    await tape.stopped;
    if (piece.index > 0) void copy?.send();
    return atStop;
  }

  async #finishRecording(running: Running, atStop: AutoGainReport | undefined): Promise<RecordingOutcome> {
    const { tape, gate, cutter } = running;
    const durationMs = Date.now() - this.#startedAt;
    stopTracks(this.#microphone);
    if (this.#ending === 'dropped') return { kind: 'dropped' };
    if (!tape.hasData) {
      console.info('[dictation] recorder stopped with no audio data — recording was too short');
      return { kind: 'no-audio' };
    }
    if (gate.isSilence) {
      console.info(
        `[dictation] nothing was said — loudest was ${gate.loudest.toFixed(4)} RMS against a floor of ${SILENCE_FLOOR.toFixed(4)}; not sending ${durationMs}ms of room tone to be transcribed`,
      );
      const isDead = gate.isDead && durationMs >= SECOND_MS;
      const deadMicrophone = isDead ? this.#microphone?.getAudioTracks()[0]?.label : undefined;
      return { kind: 'silence', ...(deadMicrophone && { deadMicrophone }) };
    }

    const final = cutter
      ? await cutter.finalPiece(atStop)
      : await new PieceParter(tape, this.#settings).soFar('the recording');
    const { index, beganAtHardCut } = running.piece;
    return {
      kind: 'speech',
      final: {
        audio: final?.audio ?? new Uint8Array(),
        samples: final?.samples,
        session: cutter && { id: cutter.sessionId, finalIndex: index, hardCut: beganAtHardCut },
      },
      whole: { mimeType: tape.mimeType, durationMs, audio: () => tape.bytes() },
    };
  }

  #release(): void {
    this.#polls.forEach(clearInterval);
    this.#running?.tape.stop();
    stopTracks(this.#microphone);
    this.#capture?.autoGain?.dispose();
    this.#graph?.context.close().catch(() => undefined);
    setTimeout(prepareAudioGraph, NEXT_GRAPH_DELAY_MS);
  }
}

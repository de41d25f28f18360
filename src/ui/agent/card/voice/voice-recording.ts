// One spoken request, from opening the microphone to the finished clip. It decides by itself when the speaker is done.
import type { ListenRequest } from '../../../../shared/agent/listening.ts';
import { newEndpointState, speechThreshold, step, windowFor } from '../../../../shared/audio/endpoint.ts';
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { within } from '../../../../shared/basics/time.ts';
import { listeningContext } from '../../../kit/sound/listening-context.ts';
import { Tape } from '../../../kit/sound/tape.ts';
import {
  openVoiceMicrophone,
  stopTracks,
  watchMicrophone,
  type MicrophoneEvents,
} from '../../../kit/sound/microphone.ts';

const LISTEN_TICK_MS = 100;
const NO_SPEECH_MS = 8000;
const MIN_CLIP_MS = 1000;
const MAX_CAPTURE_MS = 120_000;
const PARTIAL_GAP_MS = 450;
const SLICE_MS = 250;
/** A recorder that has not stopped by now never will, and must not keep the microphone open. */
const STOP_WAIT_MS = 1500;
const ANALYSER = { fftSize: 2048, smoothingTimeConstant: 0.6 };
/** Time samples are bytes around this middle. */
const SILENT_SAMPLE = 128;
const LEVEL_BARS = 5;
const FULL_BAR_MAGNITUDE = 140;
const LOWEST_BAR = 0.18;

export const IDLE_LEVELS: readonly number[] = Array.from({ length: LEVEL_BARS }, () => 0.2);

export interface SpokenClip {
  bytes: Uint8Array;
  mimeType: string;
  durationMs: number;
  heardSpeech: boolean;
  /** From the first word to the end. */
  speechMs: number;
}

interface RecordingEvents extends MicrophoneEvents {
  onSpeech(): void;
  /** All that has been said so far, once in each pause. */
  onPause(readBytes: () => Promise<Uint8Array>, mimeType: string): void;
  onEnd(how: 'stop' | 'give-up'): void;
}

export class VoiceRecording {
  readonly #request: ListenRequest;
  readonly #events: RecordingEvents;
  #startedAt = Date.now();
  #endpoint = newEndpointState();
  #speechAt = 0;
  #loudAt = 0;
  #pauseReported = false;
  #released = false;
  #stream?: MediaStream;
  #context?: AudioContext;
  #analyser?: AnalyserNode;
  #tape?: Tape;
  #ticker?: number;

  constructor(request: ListenRequest, events: RecordingEvents) {
    this.#request = request;
    this.#events = events;
  }

  /** False when the recording was ended while the microphone was still opening. */
  async open(): Promise<boolean> {
    const stream = await openVoiceMicrophone();
    this.#stream = stream;
    if (this.#released) {
      this.release();
      return false;
    }
    watchMicrophone(stream, this.#events);
    this.#context = listeningContext();
    const analyser = new AnalyserNode(this.#context, ANALYSER);
    this.#analyser = analyser;
    this.#context.createMediaStreamSource(stream).connect(analyser);
    this.#tape = new Tape(stream, SLICE_MS);
    this.#ticker = window.setInterval(() => this.#tick(loudnessOf(analyser), Date.now()), LISTEN_TICK_MS);
    return true;
  }

  /** The bars of a level meter, from the low bands up. */
  levels(): readonly number[] {
    if (!this.#analyser) return IDLE_LEVELS;
    const magnitudes = new Uint8Array(this.#analyser.frequencyBinCount);
    this.#analyser.getByteFrequencyData(magnitudes);
    const width = Math.floor(magnitudes.length / LEVEL_BARS);
    return IDLE_LEVELS.map((_idle, band) => {
      const mean = sum(magnitudes.subarray(band * width, (band + 1) * width)) / width;
      return clamp(mean / FULL_BAR_MAGNITUDE, LOWEST_BAR, 1);
    });
  }

  /** Null when there is nothing worth sending. */
  async finish(cancelled: boolean): Promise<SpokenClip | null> {
    clearInterval(this.#ticker);
    const tape = this.#tape;
    const endedAt = Date.now();
    const durationMs = endedAt - this.#startedAt;
    if (tape) await stopTape(tape);
    this.release();
    const { heardSpeech } = this.#endpoint;
    if (!heardSpeech && this.#request.trigger === 'wake') {
      console.info(
        `[agent] the wake word fired but nothing was said in ${durationMs}ms — discarding the room`,
      );
      return null;
    }
    const isSilence = !heardSpeech && (this.#request.live || durationMs < MIN_CLIP_MS);
    if (cancelled || !tape?.hasData || isSilence) return null;
    const speechMs = heardSpeech ? endedAt - this.#speechAt : durationMs;
    return { bytes: await tape.bytes(), mimeType: tape.mimeType, durationMs, heardSpeech, speechMs };
  }

  release(): void {
    this.#released = true;
    clearInterval(this.#ticker);
    stopTracks(this.#stream);
    this.#context?.close().catch(() => undefined);
    this.#context = undefined;
  }

  #tick(rms: number, now: number): void {
    const hadSpeech = this.#endpoint.heardSpeech;
    const action = this.#request.mode === 'hold' ? this.#stepHeld(rms, now) : this.#stepHandsFree(rms, now);
    if (this.#endpoint.heardSpeech && !hadSpeech) {
      this.#speechAt = now;
      this.#events.onSpeech();
    }
    this.#watchForPause(rms, now);
    if (action === 'give-up' && this.#request.live) this.#dropSilence(now);
    else if (action !== 'continue') this.#events.onEnd(action);
  }

  /** The microphone stays open, but only what comes from now on is kept. */
  #dropSilence(now: number): void {
    if (!this.#stream) return;
    const silence = this.#tape;
    this.#tape = new Tape(this.#stream, SLICE_MS);
    this.#startedAt = now;
    silence?.stop();
  }

  /** The key decides the end, so no silence does, and the noise floor stays where it starts. */
  #stepHeld(rms: number, now: number): 'continue' | 'stop' {
    if (rms > speechThreshold(this.#endpoint.noiseFloor)) this.#endpoint.heardSpeech = true;
    return now - this.#startedAt > MAX_CAPTURE_MS ? 'stop' : 'continue';
  }

  #stepHandsFree(rms: number, now: number) {
    const { state, action } = step(this.#endpoint, {
      rms,
      now,
      startedAt: this.#startedAt,
      baseMs: windowFor(this.#request.silenceMs),
      noSpeechMs: NO_SPEECH_MS,
      maxRecordingMs: MAX_CAPTURE_MS,
    });
    this.#endpoint = state;
    return action;
  }

  #watchForPause(rms: number, now: number): void {
    const tape = this.#tape;
    if (rms > speechThreshold(this.#endpoint.noiseFloor)) {
      this.#loudAt = now;
      this.#pauseReported = false;
    } else if (
      tape &&
      this.#endpoint.heardSpeech &&
      !this.#pauseReported &&
      now - this.#loudAt >= PARTIAL_GAP_MS
    ) {
      this.#pauseReported = true;
      this.#events.onPause(() => tape.bytes(), tape.mimeType);
    }
  }
}

function loudnessOf(analyser: AnalyserNode): number {
  const samples = new Uint8Array(analyser.fftSize);
  analyser.getByteTimeDomainData(samples);
  const energy = samples.reduce((total, sample) => total + (sample / SILENT_SAMPLE - 1) ** 2, 0);
  return Math.sqrt(energy / samples.length);
}

async function stopTape(tape: Tape): Promise<void> {
  try {
    tape.stop();
  } catch {
    // What it has handed over so far is still worth sending.
  }
  await within(STOP_WAIT_MS, tape.stopped, undefined);
}

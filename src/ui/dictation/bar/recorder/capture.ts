// The open microphone and the chain behind it:
//   microphone → high-pass → auto-gain → ring → the stream that is recorded
// with the wave's meter on the raw microphone, and the analyser that finds pauses on the filtered signal.
import { quietMsOf } from '../../../../shared/audio/auto-gain.ts';
import { rmsOf } from '../../../../shared/audio/levels.ts';
import { DICTATION_HIGHPASS_HZ } from '../../../../shared/audio/room-floor.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { AudioGraph } from './audio-graph.ts';
import { connectAutoGain, type AutoGainLink } from './auto-gain-link.ts';
import { createLevelMeter } from './level-meter.ts';

const ANALYSER_BLOCK = 2048;

export class Capture {
  readonly meter: () => number;
  /** What the recorders take. */
  stream: MediaStream;
  autoGain: AutoGainLink | undefined;
  /** The ring's present delay. */
  lagMs = 0;
  readonly #graph: AudioGraph;
  readonly #source: AudioNode;
  readonly #highPass: AudioNode;
  readonly #analyser: AnalyserNode;
  readonly #block = new Float32Array(ANALYSER_BLOCK);
  #ring: DelayNode | undefined;

  constructor(graph: AudioGraph, microphone: MediaStream) {
    const { context } = graph;
    this.#graph = graph;
    this.stream = microphone;
    this.#source = context.createMediaStreamSource(microphone);
    this.meter = createLevelMeter(this.#source);
    this.#highPass = new BiquadFilterNode(context, {
      type: 'highpass',
      frequency: DICTATION_HIGHPASS_HZ,
      Q: 0.707,
    });
    this.#analyser = new AnalyserNode(context, { fftSize: ANALYSER_BLOCK });
    this.#source.connect(this.#highPass).connect(this.#analyser);
  }

  /** Adds the auto-gain and the ring. The recording does without either when it cannot be had. */
  async connect(): Promise<void> {
    this.autoGain = await connectAutoGain(this.#graph, this.#highPass);
    const { context } = this.#graph;
    if (context.state === 'closed') return;
    try {
      const ring = new DelayNode(context, { maxDelayTime: 1 });
      this.stream = this.#streamOf((this.autoGain?.node ?? this.#source).connect(ring));
      this.#ring = ring;
    } catch (error) {
      console.warn('[dictation] recording without the ring this time:', error);
      if (this.autoGain) this.stream = this.#streamOf(this.autoGain.node);
    }
  }

  /** The level of the latest block, before any gain. */
  level(): number {
    this.#analyser.getFloatTimeDomainData(this.#block);
    return rmsOf(this.#block);
  }

  /** The time since the auto-gain last heard anything; -1 without it. */
  recorderQuietMs(): number {
    return this.autoGain?.latest ? quietMsOf(this.autoGain.latest) : -1;
  }

  setRingDelay(ms: number): void {
    if (!this.#ring) return;
    this.#ring.delayTime.value = ms / SECOND_MS;
    this.lagMs = ms;
  }

  #streamOf(node: AudioNode): MediaStream {
    const destination = new MediaStreamAudioDestinationNode(this.#graph.context, { channelCount: 1 });
    node.connect(destination);
    return destination.stream;
  }
}

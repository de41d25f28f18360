// The page's end of the auto-gain processor: its reports, and the gain that is remembered between dictations.
import {
  AUTOGAIN_PROCESSOR,
  type AutoGainOptions,
  type AutoGainReport,
} from '../../../../shared/audio/auto-gain.ts';
import { SPEECH_LEVEL, toDb } from '../../../../shared/audio/levels.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asNumber, asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { logAutoGainOff, type AudioGraph } from './audio-graph.ts';

const STORAGE_KEY = 'dorvane.autogain.v1';
const SOUND_LEVEL = 0.6 * SPEECH_LEVEL;
const MODULE_WAIT_MS = 30;
const REPORT_WAIT_MS = 40;
const MARK_WAIT_MS = 60;
const SPEECH_WINDOWS_TO_REMEMBER = 50;
const GAIN_WORTH_LOGGING = 1.25;

function recallGain(): AutoGainOptions {
  try {
    const { gain, level } = asRecord(parseJson(localStorage.getItem(STORAGE_KEY) ?? ''));
    const remembered = { initialGain: asNumber(gain), initialLevel: asNumber(level) };
    return remembered.initialGain >= 1 && remembered.initialLevel > 0 ? remembered : {};
  } catch {
    return {};
  }
}

function rememberGain({ gain, level, speechWindows }: AutoGainReport): void {
  if (speechWindows < SPEECH_WINDOWS_TO_REMEMBER || level <= 0) return;
  try {
    localStorage.setItem(STORAGE_KEY, JSON.stringify({ gain, level }));
  } catch {
    // The next dictation finds its gain anew.
  }
}

function autoGainReport({ level, maxGainApplied, gain, noise, limited }: AutoGainReport): string {
  const decibels = (value: number, decimals: number) => (value > 0 ? toDb(value).toFixed(decimals) : '-inf');
  const limiter = limited > 0 ? `, limiter held ${limited} sample(s)` : '';
  return `[dictation] automatic volume: voice at ${decibels(level, 0)} dBFS, raised up to +${decibels(maxGainApplied, 1)} dB (ending at +${decibels(gain, 1)} dB), room at ${decibels(noise, 0)} dBFS${limiter}`;
}

export class AutoGainLink {
  readonly node: AudioWorkletNode;
  latest: AutoGainReport | undefined;
  readonly #reports = new Emitter<[AutoGainReport]>();

  constructor(context: AudioContext) {
    this.node = new AudioWorkletNode(context, AUTOGAIN_PROCESSOR, {
      outputChannelCount: [1],
      processorOptions: { soundLevel: SOUND_LEVEL, ...recallGain() },
    });
    this.node.port.addEventListener('message', ({ data }: MessageEvent<AutoGainReport>) => {
      this.latest = data;
      this.#reports.emit(data);
    });
    this.node.port.start();
  }

  /** A fresh report, or the latest when none comes in time. */
  async report(): Promise<AutoGainReport | undefined> {
    return (await this.#ask('report', REPORT_WAIT_MS, () => true)) ?? this.latest;
  }

  /** Marks this moment, and answers the first report that carries the mark. */
  mark(): Promise<AutoGainReport | undefined> {
    const knownFrames = this.latest?.frames ?? 0;
    return this.#ask('mark', MARK_WAIT_MS, ({ markFrame }) => markFrame >= knownFrames);
  }

  dispose(): void {
    this.node.disconnect();
    if (!this.latest) return;
    this.#reports.emit(this.latest);
    rememberGain(this.latest);
    if (this.latest.maxGainApplied >= GAIN_WORTH_LOGGING) console.info(autoGainReport(this.latest));
  }

  async #ask(request: 'report' | 'mark', waitMs: number, isAnswer: (report: AutoGainReport) => boolean) {
    const answer = Promise.withResolvers<AutoGainReport>();
    const stopListening = this.#reports.on((report) => isAnswer(report) && answer.resolve(report));
    this.node.port.postMessage(request, []);
    return within(waitMs, answer.promise, undefined).finally(stopListening);
  }
}

/** Undefined when the dictation has to do without. */
export async function connectAutoGain(
  graph: AudioGraph,
  input: AudioNode,
): Promise<AutoGainLink | undefined> {
  if (!(await within(MODULE_WAIT_MS, graph.moduleLoaded, false)) || graph.context.state === 'closed') {
    return undefined;
  }
  try {
    const link = new AutoGainLink(graph.context);
    input.connect(link.node);
    return link;
  } catch (error) {
    logAutoGainOff(error);
    return undefined;
  }
}

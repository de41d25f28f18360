// Runs `AutoGain` on the audio thread, and reports to the page regularly and when asked.
import { AutoGain, AUTOGAIN_PROCESSOR, type AutoGainOptions } from '../../../../shared/audio/auto-gain.ts';

// The audio thread's globals, which the DOM's types leave out.
declare const sampleRate: number;
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: new (options: never) => object): void;

const REPORT_INTERVAL_MS = 50;
const BLOCK_SIZE = 128;

class DorvaneAutoGain extends AudioWorkletProcessor {
  readonly #autoGain: AutoGain;
  readonly #reportEvery = Math.max(BLOCK_SIZE, Math.round((sampleRate * REPORT_INTERVAL_MS) / 1000));
  #sinceReport = 0;

  constructor({ processorOptions }: { processorOptions?: AutoGainOptions }) {
    super();
    this.#autoGain = new AutoGain({ sampleRate, ...processorOptions });
    this.port.addEventListener('message', ({ data }) => {
      if (data === 'mark') this.#autoGain.mark();
      if (data === 'mark' || data === 'report') this.#report();
    });
    this.port.start();
  }

  process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
    const input = inputs[0]?.[0];
    const channels = outputs[0];
    const output = channels?.[0];
    if (!input || !channels || !output) return true;
    this.#autoGain.process(input, output);
    for (let channel = 1; channel < channels.length; channel++) channels[channel]?.set(output);
    this.#sinceReport += output.length;
    if (this.#sinceReport >= this.#reportEvery) {
      this.#sinceReport -= this.#reportEvery;
      this.#report();
    }
    return true;
  }

  #report(): void {
    this.port.postMessage(this.#autoGain.report(), []);
  }
}

registerProcessor(AUTOGAIN_PROCESSOR, DorvaneAutoGain);

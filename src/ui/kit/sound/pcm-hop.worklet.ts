// Runs on the audio thread, and hands the page its input in blocks of one size.

// The audio thread's globals, which the DOM's types leave out.
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: new (options: never) => object): void;

class PcmHopProcessor extends AudioWorkletProcessor {
  readonly #block: Float32Array;
  #filled = 0;

  constructor({ processorOptions }: { processorOptions: { samples: number } }) {
    super();
    this.#block = new Float32Array(processorOptions.samples);
  }

  process(inputs: Float32Array[][]): boolean {
    for (const sample of inputs[0]?.[0] ?? []) {
      this.#block[this.#filled++] = sample;
      if (this.#filled < this.#block.length) continue;
      this.port.postMessage(this.#block, []);
      this.#filled = 0;
    }
    return true;
  }
}

registerProcessor('pcm-hop', PcmHopProcessor);

// Makes the signatures that Shazam knows songs by. Each takes a tenth of a second.
import type { DecodedSignature } from 'shazamio-core';
import { serveWorker } from '../../../core/workers/serve.ts';

interface SoundToSign {
  samples: Float32Array;
  rate: number;
}

interface Generator {
  DecodedSignature: Pick<typeof DecodedSignature, 'new'>;
}

let generator: Generator | undefined;

const CHANNELS = 1;

const api = {
  async load(_: undefined): Promise<true> {
    generator = await import('shazamio-core');
    return true;
  },
  sign({ samples, rate }: SoundToSign): { uri: string; samplems: number } {
    if (!generator) throw new Error('the signature generator is not loaded');
    const signature = generator.DecodedSignature.new(samples, rate, CHANNELS);
    try {
      return { uri: signature.uri, samplems: signature.samplems };
    } finally {
      signature.free();
    }
  },
};

export type SongSignerApi = typeof api;

serveWorker(api);

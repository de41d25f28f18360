// A model hub on loopback that serves the toy model under every id, and a machine of a chosen size.
import fs from 'node:fs';
import type { ServerResponse } from 'node:http';
import os from 'node:os';
import { afterEach, beforeEach, vi } from 'vitest';
import { sha256Hex } from '../../../src/main/core/store/digest.ts';
import { GIB } from '../../../src/main/speech/transcription/offline/fit.ts';
import { LOCAL_MODELS } from '../../../src/shared/transcription/local-models.ts';
import { type LoopbackServer, serveOnLoopback } from '../local-api/loopback-server.ts';
import { toyWhisperFiles } from './toy-whisper.ts';

export const DECODER_FILE = 'onnx/decoder_model_merged_quantized.onnx';

export interface ModelHub {
  files: Map<string, Buffer>;
  requests: { url: string; file: string; range: string | undefined }[];
  /** Answers the next request for the decoder, the last file of a model. */
  nextDecoder?: (response: ServerResponse, bytes: Buffer) => unknown;
}

export function machineWith({ freeGib = 100, ramGib = 16 } = {}): void {
  const real = fs.statfsSync(os.tmpdir());
  vi.spyOn(fs, 'statfsSync').mockReturnValue({ ...real, bsize: 1024, bavail: (freeGib * GIB) / 1024 });
  vi.spyOn(os, 'totalmem').mockReturnValue(ramGib * GIB);
}

/** The catalogue's download lists are made to describe the toy model's files. */
export function useModelHub(): () => ModelHub {
  let hub: ModelHub;
  let server: LoopbackServer;
  beforeEach(async () => {
    hub = { files: toyWhisperFiles(), requests: [] };
    server = await serveOnLoopback(({ url = '', headers: { range } }, response) => {
      const file = url.replace(/^.*\/resolve\/[^/]+\//, '');
      const bytes = hub.files.get(file);
      hub.requests.push({ url, file, range });
      if (!bytes) return response.writeHead(404).end();
      const scripted = file === DECODER_FILE && hub.nextDecoder;
      if (scripted) {
        hub.nextDecoder = undefined;
        return scripted(response, bytes);
      }
      const rest = bytes.subarray(Number(/\d+/.exec(range ?? '0')?.[0]));
      return response.writeHead(range ? 206 : 200, { 'content-length': rest.length }).end(rest);
    });
    vi.stubEnv('DORVANE_ADDRESS_MODEL_HUB', server.origin);

    const listed = Array.from(hub.files, ([path, bytes]) => ({
      path,
      bytes: bytes.length,
      sha256: sha256Hex(bytes),
    }));
    for (const { download } of LOCAL_MODELS)
      if (download) vi.spyOn(download, 'files', 'get').mockReturnValue(listed);
    machineWith();
  });
  afterEach(() => server.close());
  return () => hub;
}

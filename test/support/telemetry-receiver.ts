// Plays the product API's upload routes on loopback, and decodes what arrives. Telemetry is registered for each test.
import type { IncomingHttpHeaders } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { brotliDecompressSync, gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, vi } from 'vitest';
import { sha256Hex } from '../../src/main/core/store/digest.ts';
import { listFiles, outboxPath } from '../../src/main/core/telemetry/outbox/files.ts';
import { discardQueue } from '../../src/main/core/telemetry/outbox/lifecycle.ts';
import { registerTelemetry, startTelemetry, stopTelemetry } from '../../src/main/core/telemetry/register.ts';
import { resetSignals } from '../../src/main/core/telemetry/signals/signals.ts';
import { setIncognito } from '../../src/main/core/store/incognito.ts';
import type { Account } from '../../src/shared/account/account.ts';
import { asRecord, parseJson, type UnknownRecord } from '../../src/shared/basics/records.ts';
import type { FakeHost } from './fake-host/fake-host.ts';
import { useFakeHost } from './fake-host/use-fake-host.ts';
import { seedSignIn } from './local-api/data-folder.ts';
import { serveOnLoopback, type LoopbackServer } from './local-api/loopback-server.ts';

export interface Upload {
  path: string;
  headers: IncomingHttpHeaders;
  /** Decompressed. */
  text: string;
  /** The text's JSON lines. */
  lines: UnknownRecord[];
  status: number;
}

type Answer = { status: number; body?: unknown } | undefined;

export interface Receiver {
  host: FakeHost;
  uploads: Upload[];
  /** Undefined takes the upload. */
  answer: (upload: Upload) => Answer | Promise<Answer>;
  /** The lines that a path has taken. */
  taken(path?: string): UnknownRecord[];
}

function decode(bytes: Buffer, codec: unknown): string {
  if (codec === 'br') return brotliDecompressSync(bytes).toString();
  return (codec === 'gzip' ? gunzipSync(bytes) : bytes).toString();
}

/** Signed in as `account`, who by default has agreed to the data policy. */
export function useTelemetryReceiver(account: Partial<Account> = {}): () => Receiver {
  const host = useFakeHost();
  let receiver: Receiver;
  let server: LoopbackServer;

  beforeEach(async () => {
    const uploads: Upload[] = [];
    receiver = {
      host: host(),
      uploads,
      answer: () => undefined,
      taken: (path = '/api/events') =>
        uploads
          .filter((upload) => upload.path === path && upload.status === 200)
          .flatMap(({ lines }) => lines),
    };
    const own = receiver;
    server = await serveOnLoopback(async (request, response) => {
      const bytes = await buffer(request);
      const text = decode(bytes, request.headers['x-dorvane-codec']);
      const lines = text.split('\n').filter(Boolean).map(parseJson).map(asRecord);
      const upload = { path: request.url ?? '', headers: request.headers, text, lines, status: 0 };
      uploads.push(upload);
      const { status, body } = (await own.answer(upload)) ?? {
        status: 200,
        body: { sha256: sha256Hex(bytes) },
      };
      upload.status = status;
      response.writeHead(status).end(JSON.stringify(body));
    });
    vi.stubEnv('DORVANE_API_ORIGIN', server.origin);
    seedSignIn(host().app.paths.userData, host().encryption, account);
    registerTelemetry();
    startTelemetry();
  });

  afterEach(async () => {
    vi.useRealTimers();
    setIncognito(false);
    resetSignals();
    stopTelemetry();
    discardQueue();
    await server.close();
  });

  return () => receiver;
}

/** How many reports wait to be sent. */
export const queuedFeedbackCount = () => listFiles(outboxPath('feedback'), '.json').length;

// Stands in for the API of an outside service: it keeps what it was asked, and answers as it was told.
import { buffer } from 'node:stream/consumers';
import { onTestFinished, vi } from 'vitest';
import type { OutsideName } from '../../../src/main/core/net/addresses.ts';
import { parseJson } from '../../../src/shared/basics/records.ts';
import { serveOnLoopback } from '../local-api/loopback-server.ts';

export interface RecordedRequest {
  method: string;
  /** With the query, as it came. */
  url: string;
  authorization: string | undefined;
  headers: Record<string, string | string[] | undefined>;
  body: unknown;
}

interface RecorderAnswer {
  status?: number;
  headers?: Record<string, string>;
  /** Text goes as it is, anything else as JSON. */
  body?: unknown;
}

export interface ServiceRecorder {
  origin: string;
  requests: RecordedRequest[];
}

/** For one test, which it also points the given addresses at. */
export async function startRecorder(
  addresses: readonly OutsideName[],
  answer: (request: RecordedRequest) => RecorderAnswer | Promise<RecorderAnswer> = () => ({}),
): Promise<ServiceRecorder> {
  const requests: RecordedRequest[] = [];
  const { origin, close } = await serveOnLoopback(async (incoming, outgoing) => {
    const content = (await buffer(incoming)).toString();
    const request = {
      method: incoming.method ?? '',
      url: incoming.url ?? '',
      authorization: incoming.headers.authorization,
      headers: incoming.headers,
      body: parseJson(content) ?? content,
    };
    requests.push(request);
    const { status = 200, headers = {}, body = {} } = await answer(request);
    outgoing.writeHead(status, { 'content-type': 'application/json', ...headers });
    outgoing.end(typeof body === 'string' ? body : JSON.stringify(body));
  });
  for (const name of addresses) {
    const variable = name.replace(/[A-Z]/g, '_$&').toUpperCase();
    vi.stubEnv(`DORVANE_ADDRESS_${variable}`, `${origin}/${name}`);
  }
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await close();
  });
  return { origin, requests };
}

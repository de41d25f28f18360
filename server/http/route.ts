// What a route is, and the replies it can give.
import type { Readable } from 'node:stream';
import type { UnknownRecord } from '../../src/shared/basics/records.ts';
import { fillPlaceholders, type Sayable, sentence } from '../../src/shared/language/said.ts';
import type { ServerContext } from '../context.ts';

export interface ApiRequest {
  url: URL;
  /** The empty text when the header is absent. */
  header(name: string): string;
  /** The body, decompressed. It can be read once. */
  bytes(): Promise<Buffer>;
  /** The body as a JSON object; anything else is refused with 400. Parsing a large one keeps every other caller waiting. */
  json(maxBytes?: number): Promise<UnknownRecord>;
  /** The bearer token, or the empty text. */
  token: string;
  /** Aborts when the caller goes away. */
  signal: AbortSignal;
}

export interface Reply {
  status: number;
  headers?: Record<string, string>;
  body?: string | Uint8Array | Readable;
}

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE' | 'ANY';
  /** Exact, or a prefix when it ends in "*". An exact path wins over a prefix. */
  path: string;
  /** "agreed" needs a token and the acknowledged data policy. */
  access: 'anyone' | 'signed-in' | 'agreed';
  answer(request: ApiRequest, context: ServerContext): Reply | Promise<Reply>;
}

export function json(value: unknown, status = 200): Reply {
  return { status, headers: { 'content-type': 'application/json' }, body: JSON.stringify(value) };
}

/** The program reads `said` or `message`; an OpenAI-style client `error.message`. A `code` takes that one's place. */
export function refuse(status: number, given: Sayable, code?: string): Reply {
  const { message, ...said } = sentence(given);
  // The log file knows a provider's error by its first field, and leaves its message readable.
  return json({ error: code ?? { message }, message, ...said }, status);
}

/** Thrown from anywhere below a route, to answer with a refusal. */
export class Refused extends Error {
  readonly status: number;
  readonly code: string | undefined;
  /** The message, for the user. */
  readonly said: Sayable;

  constructor(status: number, given: Sayable, code?: string) {
    super(fillPlaceholders(given));
    this.said = given;
    this.status = status;
    this.code = code;
  }
}

/** For what only a service on the internet can do. Says so, and never pretends. */
export function hostedOnly(path: string, feature: string): Route {
  const message = `${feature} needs a hosted Dorvane service. This copy runs on your computer alone.`;
  return { method: 'ANY', path, access: 'anyone', answer: () => refuse(501, message) };
}

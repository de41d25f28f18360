// Calls to Telegram's Bot API. The token is part of every address, so no address ever reaches a message or the log.
import type { Opts } from '@grammyjs/types/methods.js';
import type { Readable } from 'node:stream';
import { outsideAddress } from '../../../src/main/core/net/addresses.ts';
import { apiDispatcher, httpClient } from '../../../src/main/core/net/pool.ts';
import { errorCode } from '../../../src/shared/basics/errors.ts';
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import { Refused } from '../../http/route.ts';
import { type ServiceAnswer, unreachable } from '../connector.ts';
import { sendRequest } from '../relay.ts';

/** A file on its way to Telegram. */
interface Upload {
  name: string;
  type?: string;
  bytes: Uint8Array<ArrayBuffer>;
}

type Methods = Opts<Upload>;

/** Asking again for what these do changes nothing. */
const REPEATABLE = /^(?:get|edit|delete|answer|sendChatAction)/;

const post = (method: string, body: unknown) => ({
  method: 'POST',
  body,
  isRepeatable: REPEATABLE.test(method),
});

function isUpload(value: unknown): value is Upload {
  return asRecord(value).bytes instanceof Uint8Array;
}

/** The fields as a form, and the type that tells its parts apart. */
async function formOf(fields: object): Promise<{ bytes: Uint8Array; type: string }> {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) {
    if (isUpload(value)) form.set(name, new Blob([value.bytes], { type: value.type }), value.name);
    else if (value !== undefined) form.set(name, typeof value === 'string' ? value : JSON.stringify(value));
  }
  const encoded = new Response(form);
  return { bytes: await encoded.bytes(), type: encoded.headers.get('content-type') ?? '' };
}

export class BotApi {
  readonly #token: string;

  constructor(token: string) {
    this.#token = token;
  }

  /** Telegram's answer, whatever it says. Rejects with a `Refused` when none comes. */
  async ask<Method extends keyof Methods>(
    method: Method,
    fields: Methods[Method],
    signal: AbortSignal,
  ): Promise<ServiceAnswer> {
    const address = new URL(`${outsideAddress('telegramApi')}/bot${this.#token}/${method}`);
    if (!Object.values(fields).some(isUpload)) return sendRequest(address, post(method, fields), {}, signal);
    const { bytes, type } = await formOf(fields);
    return sendRequest(address, post(method, bytes), { 'content-type': type }, signal);
  }

  async download(filePath: string, signal: AbortSignal): Promise<Readable> {
    const path = filePath.split('/').map(encodeURIComponent).join('/');
    const address = new URL(`${outsideAddress('telegramApi')}/file/bot${this.#token}/${path}`);
    try {
      const { request } = await httpClient();
      const answer = await request(address, { dispatcher: apiDispatcher(), signal });
      if (answer.statusCode === 200) return answer.body;
      await answer.body.dump();
    } catch (error) {
      throw unreachable(address.host, errorCode(error) || 'no answer');
    }
    throw new Refused(404, 'Telegram no longer has that file.');
  }
}

/** What a successful answer brings. */
export function resultOf({ body }: ServiceAnswer): unknown {
  return asRecord(body).result;
}

/** Why Telegram refused, in its own words. */
export function reasonOf({ status, body }: ServiceAnswer): string {
  return asString(asRecord(body).description) || `status ${status}`;
}

// Measures a sound on the web, such as the preview of a sound library.
import { rm } from 'node:fs/promises';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { outsideUrl } from '../../../core/net/addresses.ts';
import type { Features } from '../analysis/features.ts';
import { saveBody, TooLarge } from '../catalogue/save-body.ts';
import { measureFile } from './measure-file.ts';

const DOWNLOAD_MS = 45 * SECOND_MS;

export const isWebAddress = (text: string) => /^https?:\/\//i.test(text);

async function request(address: string, signal: AbortSignal): Promise<Response> {
  const response = await fetch(outsideUrl(address), {
    headers: { 'user-agent': 'Mozilla/5.0 Dorvane' },
    signal,
  });
  const refuse = async (why: string) => {
    await response.body?.cancel();
    throw new Error(why);
  };
  if (!response.ok || !response.body) await refuse(`that address answered ${response.status}`);
  const type = response.headers.get('content-type')?.toLowerCase();
  if (type && !/^(?:audio|video)\/|octet-stream/.test(type))
    await refuse('that address is a page, not a sound file');
  return response;
}

/** Rejects with a short reason for the user. */
export async function measureUrl(address: string, caller?: AbortSignal): Promise<Features> {
  if (!isWebAddress(address)) throw new Error('only web addresses can be measured');
  const signal = eitherSignal(AbortSignal.timeout(DOWNLOAD_MS), caller);
  const response = await request(address, signal);
  const file = scratchPath(`sound-${crypto.randomUUID()}`);
  try {
    await saveBody(response, file, { signal });
    return await measureFile(file, caller);
  } catch (error) {
    throw error instanceof TooLarge
      ? new Error('that file is too large to measure', { cause: error })
      : error;
  } finally {
    await rm(file, { force: true });
  }
}

// Sends what was learned to the product API, which puts it into the agent's prompts.
import { call } from '../../core/account/api-call.ts';
import { jsonRequest } from '../../core/net/answers.ts';

const TIMEOUT_MS = 15_000;

/** Whether the server took it. Nobody is told of a failure: the next change or check tries again. */
export async function upload(path: '/api/persona' | '/api/style', body: unknown): Promise<boolean> {
  const response = await call(path, jsonRequest(body, 'PUT'), TIMEOUT_MS).catch(() => null);
  return response?.ok === true;
}

/** Throws with a sentence when the server still holds it. */
export async function removeUpload(path: '/api/style'): Promise<void> {
  const response = await call(path, { method: 'DELETE' }, TIMEOUT_MS).catch(() => null);
  if (!response?.ok)
    throw new Error(
      "Dorvane's server could not be reached, so it still holds your writing voice. Try again.",
    );
}

/** Also true for what was never done. */
export function isOlderThan(ms: number, at: string | null): boolean {
  return at === null || !(Date.now() - Date.parse(at) <= ms);
}

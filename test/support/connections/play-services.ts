// Every outside service at once: whatever host the program calls, a small stand-in answers.
import { vi } from 'vitest';
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import { type RecordedRequest, type ServiceRecorder, startRecorder } from './service-recorder.ts';

/** A record or a list, or what makes one of the request. `$headers` in a record are the answer's headers. */
export type Answer = object | ((request: RecordedRequest) => unknown);
export type Answers = Readonly<Record<string, Answer>>;

/** "POST api.trello.com/1/cards" */
export function requestName({ method, url }: RecordedRequest): string {
  return `${method} ${decodeURIComponent(url.replace(/^\//, '').replace(/\?.*/, ''))}`;
}

/** Answers by the name of a request. What has no answer is not found, and every trade of credentials succeeds. */
export async function playServices(answers: Answers): Promise<ServiceRecorder> {
  const recorder = await startRecorder([], async (request) => {
    const name = requestName(request);
    if (name.endsWith('/token')) return { body: { access_token: 'short-lived', expires_in: 14_400 } };
    const answer = answers[name];
    if (answer === undefined) return { status: 404, body: { message: 'gone' } };
    const body: unknown = typeof answer === 'function' ? await answer(request) : answer;
    const { 'x-restli-id': id } = asRecord(asRecord(body).$headers);
    return { body, ...(id !== undefined && { headers: { 'x-restli-id': asString(id) } }) };
  });
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', recorder.origin);
  return recorder;
}

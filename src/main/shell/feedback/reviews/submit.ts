// Sends a review to the product API, its photo first. Failures are codes, which the form words.
import { asString } from '../../../../shared/basics/records.ts';
import { draftProblem, type ReviewDraft, type ReviewResult } from '../../../../shared/feedback/review.ts';
import { call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { jsonRequest, readAnswer } from '../../../core/net/answers.ts';

const REQUEST_TIMEOUT_MS = 20_000;
const SERVER_CODE = /^[a-z_]{1,40}$/;

function post(path: string, request: RequestInit): Promise<Response | null> {
  return call(path, { ...request, method: 'POST' }, REQUEST_TIMEOUT_MS).catch(() => null);
}

async function failureOf(response: Response | null): Promise<ReviewResult> {
  if (!response) return { ok: false, code: 'offline' };
  const error = asString((await readAnswer(response)).error);
  return { ok: false, code: SERVER_CODE.test(error) ? error : `http_${response.status}` };
}

export async function submitReview(draft: ReviewDraft): Promise<ReviewResult> {
  if (draftProblem(draft)) return { ok: false, code: 'invalid' };
  if (!credentials()?.token) return { ok: false, code: 'signed_out' };

  const { photo, role } = draft;
  let photoId: string | null = null;
  if (photo.kind === 'upload') {
    const uploaded = await post('/api/reviews/photo', {
      headers: { 'content-type': photo.type },
      body: new Uint8Array(photo.bytes),
    });
    if (!uploaded?.ok) return failureOf(uploaded);
    photoId = asString((await readAnswer(uploaded)).photoId);
    if (!photoId) return { ok: false, code: 'photo' };
  }
  const response = await post(
    '/api/reviews',
    jsonRequest({ ...draft, role: role || null, photo: photo.kind, photoId }),
  );
  return response?.ok ? { ok: true } : failureOf(response);
}

// Screenshots of feedback reports, and reviews with their photos. The reports themselves arrive as events.
import { randomUUID } from 'node:crypto';
import { asString, oneOf } from '../../src/shared/basics/records.ts';
import {
  draftProblem,
  readDraft,
  REVIEW_PHOTO_MAX_BYTES,
  REVIEW_PHOTO_TYPES,
} from '../../src/shared/feedback/review.ts';
import type { ServerContext } from '../context.ts';
import { json, type ApiRequest, type Reply, type Route } from '../http/route.ts';
import { formatOf, hasReviewPhoto, keepPicture, keepReview, RECORD_ID } from './records.ts';

/** The form words its own message from the code. */
const refusal = (status: number, error: string) => json({ error }, status);

async function receiveScreenshot(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const id = request.header('x-dorvane-id');
  const bytes = await request.bytes();
  if (!RECORD_ID.test(id)) return refusal(422, 'invalid');
  if (formatOf(bytes)?.type !== 'image/jpeg') return refusal(415, 'unsupported_type');
  keepPicture(recordsFolder, 'feedback', id, 'jpg', bytes);
  return { status: 204 };
}

async function receivePhoto(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const type = request.header('content-type');
  const bytes = await request.bytes();
  const format = formatOf(bytes);
  if (!REVIEW_PHOTO_TYPES.includes(type)) return refusal(415, 'unsupported_type');
  if (bytes.length > REVIEW_PHOTO_MAX_BYTES) return refusal(413, 'too_large');
  if (format?.type !== type) return refusal(415, 'type_mismatch');
  const photoId = randomUUID();
  keepPicture(recordsFolder, 'reviews', photoId, format.extension, bytes);
  return json({ photoId });
}

async function receiveReview(
  request: ApiRequest,
  { recordsFolder, accounts }: ServerContext,
): Promise<Reply> {
  const body = await request.json();
  const photo = oneOf(body.photo, ['upload', 'google'], 'none');
  const photoId = photo === 'upload' ? asString(body.photoId) : null;
  // The photo was checked when it arrived.
  const draft = readDraft({ ...body, photo: 'none' });
  if (draftProblem(draft)) return refusal(422, 'invalid');
  if (photo === 'google' && !accounts.user()?.picture) return refusal(422, 'no_google_picture');
  if (photoId !== null && !hasReviewPhoto(recordsFolder, photoId)) return refusal(422, 'no_photo');
  keepReview(recordsFolder, randomUUID(), { sentAt: new Date(), ...draft, photo, photoId });
  return json({ ok: true });
}

export const FEEDBACK_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/feedback/screenshot', access: 'agreed', answer: receiveScreenshot },
  { method: 'POST', path: '/api/reviews/photo', access: 'signed-in', answer: receivePhoto },
  { method: 'POST', path: '/api/reviews', access: 'signed-in', answer: receiveReview },
];

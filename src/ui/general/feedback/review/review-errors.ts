// What the review form says when something is wrong.
import { REVIEW_TEXT_MAX, REVIEW_TEXT_MIN, type ReviewForm } from '../../../../shared/feedback/review.ts';
import { phrase } from '../../../kit/language/phrase.ts';

export const BAD_PHOTO = phrase('Use a JPEG, PNG or WebP photo.');
const NO_GOOGLE_PICTURE = phrase(
  "Couldn't use your Google picture. Upload a photo instead, or send it without one.",
);

const FAILURES = new Map([
  ['offline', phrase("Couldn't reach Dorvane. Check your connection and try again.")],
  ['signed_out', phrase('Sign in to send a review.')],
  ['too_many', phrase('Enough photos for today. Try again tomorrow, or send it without a photo.')],
  ['has_link', phrase('Leave out links and email addresses.')],
  ['no_google_picture', NO_GOOGLE_PICTURE],
  ['google_picture', NO_GOOGLE_PICTURE],
  ['too_large', phrase('That photo is too large.')],
  ['unsupported_type', BAD_PHOTO],
  ['type_mismatch', BAD_PHOTO],
  ['photo', BAD_PHOTO],
  ['no_photo', BAD_PHOTO],
]);

export function reviewErrorText(code: string): string {
  return FAILURES.get(code) ?? phrase("Couldn't send your review. Try again in a moment.");
}

/** What the form's own controls cannot prevent. The main process checks everything again. */
export function formProblem({ stars, text, name, photo, photoBytes }: ReviewForm): string | undefined {
  if (stars < 1) return phrase('Pick one to five stars.');
  if (text.length < REVIEW_TEXT_MIN) return phrase('Write a sentence or two.');
  if (text.length > REVIEW_TEXT_MAX) return phrase('Keep it under 4,000 characters.');
  if (!name) return phrase('Add the name to show.');
  return photo === 'upload' && !photoBytes ? BAD_PHOTO : undefined;
}

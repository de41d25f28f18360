// A written review: its limits and its checks, for the form, the main process and the local server alike.
import { asRecord, asString, toText } from '../basics/records.ts';
import { splitWords } from '../text/strings.ts';

export const REVIEW_TEXT_MIN = 10;
export const REVIEW_TEXT_MAX = 4000;
export const REVIEW_NAME_MAX = 60;
export const REVIEW_ROLE_MAX = 80;
export const REVIEW_PHOTO_MAX_BYTES = 2 * 1024 * 1024;
export const REVIEW_PHOTO_TYPES: readonly string[] = ['image/jpeg', 'image/png', 'image/webp'];
export const MAX_STARS = 5;

/** The page event that opens the review form. */
export const WRITE_REVIEW_EVENT = 'dorvane:write-review';
/** The page event that ends a run of celebrations. Its detail lists their moment ids. */
export const MOMENTS_DONE_EVENT = 'dorvane:moments-done';

export type PhotoMode = 'none' | 'google' | 'upload';

/** What the form sends. */
export interface ReviewForm {
  stars: number;
  text: string;
  name: string;
  role: string;
  photo: PhotoMode;
  photoType?: string;
  photoBytes?: Uint8Array;
  /** It may be published. */
  consent: boolean;
  locale: string;
}

export interface ReviewDraft extends Omit<ReviewForm, 'photo' | 'photoType' | 'photoBytes'> {
  photo: { kind: 'upload'; type: string; bytes: Uint8Array } | { kind: 'google' | 'none' };
}

export interface ReviewProfile {
  name: string;
  hasGooglePicture: boolean;
  signedIn: boolean;
}

export type ReviewResult = { ok: true } | { ok: false; code: string };

export function readDraft(form: unknown): ReviewDraft {
  const given = asRecord(form);
  const bytes = given.photoBytes instanceof Uint8Array ? given.photoBytes : new Uint8Array();
  return {
    stars: Number(toText(given.stars)),
    text: toText(given.text).trim(),
    name: toText(given.name).trim(),
    role: toText(given.role).trim(),
    photo:
      given.photo === 'upload'
        ? { kind: 'upload', type: asString(given.photoType), bytes }
        : { kind: given.photo === 'google' ? 'google' : 'none' },
    consent: given.consent === true,
    locale: asString(given.locale).slice(0, 2) || 'en',
  };
}

/** The first thing that is wrong with it, as a sentence for the user. */
export function draftProblem({ stars, text, name, role, photo }: ReviewDraft): string | null {
  if (!Number.isInteger(stars) || stars < 1 || stars > MAX_STARS) return 'Pick one to five stars.';
  if (text.trim().length < REVIEW_TEXT_MIN) return 'Write a sentence or two.';
  if (text.trim().length > REVIEW_TEXT_MAX) return "That's a little long. Keep it under 4,000 characters.";
  if (!name.trim()) return 'Add the name to show.';
  if (name.trim().length > REVIEW_NAME_MAX) return 'That name is too long.';
  if (role.trim().length > REVIEW_ROLE_MAX) return 'That role is too long.';
  if (photo.kind !== 'upload') return null;
  if (!REVIEW_PHOTO_TYPES.includes(photo.type)) return 'Use a JPEG, PNG or WebP photo.';
  return photo.bytes.length > REVIEW_PHOTO_MAX_BYTES ? 'That photo is too large.' : null;
}

/** "Mona Ali Hassan" becomes "Mona H.". */
export function shortName(name: string): string {
  const [first = '', ...others] = splitWords(name);
  const [initial] = others.at(-1) ?? '';
  return initial ? `${first} ${initial}.` : first;
}

// The review being written. It outlives the dialog, so closing loses nothing.
import { useEffect, useState } from 'react';
import {
  REVIEW_NAME_MAX,
  REVIEW_PHOTO_TYPES,
  shortName,
  type PhotoMode,
  type ReviewForm,
} from '../../../../shared/feedback/review.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { BAD_PHOTO, formProblem, reviewErrorText } from './review-errors.ts';
import { shrinkPhoto, type ReviewPhoto } from './shrink-photo.ts';

type Fields = Pick<ReviewForm, 'stars' | 'text' | 'name' | 'role' | 'consent'> & { photo: PhotoMode };

const EMPTY_FIELDS: Fields = { stars: 0, text: '', name: '', role: '', photo: 'none', consent: false };

export type ReviewDraftState = ReturnType<typeof useReviewDraft>;

export function useReviewDraft() {
  const locale = useUiLanguage().code;
  const [fields, setFields] = useState(EMPTY_FIELDS);
  const [upload, setUpload] = useState<ReviewPhoto>();
  const [hasGooglePicture, setHasGooglePicture] = useState(false);
  const [error, setError] = useState<string>();
  const [sending, setSending] = useState(false);

  useEffect(() => upload && (() => URL.revokeObjectURL(upload.previewUrl)), [upload]);

  const change = (changed: Partial<Fields>) => setFields((last) => ({ ...last, ...changed }));

  async function loadProfile(): Promise<void> {
    const profile = await dorvane.reviews.profile().catch(() => null);
    if (!profile) return;
    setHasGooglePicture(profile.hasGooglePicture);
    setFields((last) => ({ ...last, name: last.name || shortName(profile.name).slice(0, REVIEW_NAME_MAX) }));
  }

  async function choosePhoto(file: File): Promise<void> {
    const shrunk = REVIEW_PHOTO_TYPES.includes(file.type) ? await shrinkPhoto(file).catch(() => null) : null;
    setError(shrunk ? undefined : BAD_PHOTO);
    if (!shrunk) return;
    setUpload(shrunk);
    change({ photo: 'upload' });
  }

  /** Whether it was sent. */
  async function send(): Promise<boolean> {
    const form: ReviewForm = {
      ...fields,
      text: fields.text.trim(),
      name: fields.name.trim(),
      role: fields.role.trim(),
      ...(fields.photo === 'upload' && { photoType: 'image/jpeg', photoBytes: upload?.bytes }),
      locale,
    };
    const problem = formProblem(form);
    setError(problem);
    if (problem) return false;

    setSending(true);
    const result = await dorvane.reviews.submit(form).catch(() => ({ ok: false, code: 'offline' }) as const);
    setSending(false);
    if (!result.ok) setError(reviewErrorText(result.code));
    return result.ok;
  }

  return { fields, change, upload, hasGooglePicture, error, sending, loadProfile, choosePhoto, send };
}

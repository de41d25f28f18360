// The review form: stars, a few sentences, a name, a photo, and the consent to publish.
import { Star } from 'lucide-react';
import { useRef } from 'react';
import {
  MAX_STARS,
  REVIEW_NAME_MAX,
  REVIEW_PHOTO_TYPES,
  REVIEW_ROLE_MAX,
  REVIEW_TEXT_MAX,
} from '../../../../shared/feedback/review.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { Checkbox, TextArea, TextField } from '../../../kit/controls/fields.tsx';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Grid, Row } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import styles from './review.module.css';
import type { ReviewDraftState } from './use-review-draft.ts';

const STARS = Array.from({ length: MAX_STARS }, (_, index) => index + 1);

interface ReviewFormProps {
  draft: ReviewDraftState;
  onSent: () => void;
  onCancel: () => void;
}

export function ReviewForm({ draft, onSent, onCancel }: ReviewFormProps) {
  const t = useTranslate();
  const { siteHost, contactEmail, productSiteUrl } = useSitePages();
  const { fields, change, error, sending } = draft;
  return (
    <form
      className={styles.stage}
      onSubmit={(event) => {
        event.preventDefault();
        void draft.send().then((isSent) => isSent && onSent());
      }}
    >
      <h2>{t('Your review')}</h2>
      <StarPicker stars={fields.stars} onPick={(stars) => change({ stars })} />
      <TextArea
        label={t('What do you use it for, and what changed?')}
        hint={t('{n} of {max}', { n: String(fields.text.trim().length), max: String(REVIEW_TEXT_MAX) })}
        className={styles.text}
        maxLength={REVIEW_TEXT_MAX}
        value={fields.text}
        onChange={(text) => change({ text })}
      />
      <Grid min={190}>
        <TextField
          label={t('Name to show')}
          maxLength={REVIEW_NAME_MAX}
          value={fields.name}
          onChange={(name) => change({ name })}
        />
        <TextField
          label={t('Role or company (optional)')}
          maxLength={REVIEW_ROLE_MAX}
          value={fields.role}
          onChange={(role) => change({ role })}
        />
      </Grid>
      <PhotoPicker draft={draft} />
      {productSiteUrl && (
        <Checkbox
          className={styles.consent}
          checked={fields.consent}
          onChange={(consent) => change({ consent })}
        >
          <span>
            <strong>{t('Show my review, name and photo on {site}', { site: siteHost })}</strong>
            <small>
              {t('We check every review before it appears.')}{' '}
              {contactEmail && t('Ask at {email} and we take it down.', { email: contactEmail })}
            </small>
          </span>
        </Checkbox>
      )}
      {error && <Notice tone="danger">{t(error)}</Notice>}
      <Row>
        <Button type="submit" variant="primary" disabled={sending}>
          {t(sending ? 'Sending…' : 'Send review')}
        </Button>
        <Button variant="ghost" disabled={sending} onClick={onCancel}>
          {t('Cancel')}
        </Button>
      </Row>
    </form>
  );
}

function StarPicker({ stars, onPick }: { stars: number; onPick: (stars: number) => void }) {
  const t = useTranslate();
  return (
    <div role="radiogroup" aria-label={t('How many stars?')} className={styles.stars}>
      {STARS.map((n) => (
        <label key={n} data-filled={n <= stars || undefined}>
          <input
            type="radio"
            name="stars"
            aria-label={t('{n} of 5 stars', { n })}
            checked={n === stars}
            onChange={() => onPick(n)}
          />
          <Star size={28} strokeWidth={1.5} aria-hidden />
        </label>
      ))}
    </div>
  );
}

function PhotoPicker({ draft }: { draft: ReviewDraftState }) {
  const t = useTranslate();
  const chooser = useRef<HTMLInputElement>(null);
  const { fields, change, upload } = draft;
  return (
    <fieldset className={styles.photo}>
      <legend>{t('Photo')}</legend>
      <Row>
        <Chip selected={fields.photo === 'none'} onClick={() => change({ photo: 'none' })}>
          {t('No photo')}
        </Chip>
        {draft.hasGooglePicture && (
          <Chip selected={fields.photo === 'google'} onClick={() => change({ photo: 'google' })}>
            {t('My Google picture')}
          </Chip>
        )}
        <Chip selected={fields.photo === 'upload'} onClick={() => chooser.current?.click()}>
          {upload ? t('Change photo') : t('Upload a photo')}
        </Chip>
        {fields.photo === 'upload' && upload && <img src={upload.previewUrl} alt="" width={48} height={48} />}
      </Row>
      <input
        ref={chooser}
        hidden
        type="file"
        accept={REVIEW_PHOTO_TYPES.join(',')}
        onChange={({ target }) => {
          const file = target.files?.[0];
          if (file) void draft.choosePhoto(file);
          // Otherwise choosing the same file again would go unnoticed.
          target.value = '';
        }}
      />
    </fieldset>
  );
}

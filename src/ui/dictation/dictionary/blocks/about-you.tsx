// The user's profile, whose values become pinned terms. Each field saves itself when it is left.
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import type { LexiconProfile } from '../../../../shared/data/lexicon.ts';
import { heldLeftToRight } from '../../../../shared/language/mixed-text.ts';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import styles from '../dictionary.module.css';
import { profileFields, type ProfileField } from '../tables.ts';

interface AboutYouProps {
  profile: LexiconProfile;
  onSave: (patch: Partial<LexiconProfile>, onSaved: () => void) => void;
}

function asLine(value: string | string[]): string {
  return Array.isArray(value) ? value.join(', ') : value;
}

function itemsOf(line: string): string[] {
  return line
    .split(/[,،]/)
    .map((item) => item.trim())
    .filter(Boolean);
}

/** What is being typed is kept apart from the profile until it is saved, so that no new state can wipe it. */
function ProfileInput({ field, profile, onSave }: AboutYouProps & { field: ProfileField }) {
  const t = useTranslate();
  const [draft, setDraft] = useState<string>();
  const stored = asLine(profile[field.key]);

  function save() {
    if (draft === undefined) return;
    const value = field.list ? itemsOf(draft) : draft.trim();
    const dropDraft = () => setDraft((now) => (now === draft ? undefined : now));
    if (asLine(value) === stored) dropDraft();
    else onSave({ [field.key]: value }, dropDraft);
  }

  return (
    <TextField
      label={t(field.label)}
      placeholder={heldLeftToRight(t(field.placeholder))}
      value={draft ?? stored}
      onChange={setDraft}
      onBlur={save}
    />
  );
}

export function AboutYouProfile(props: AboutYouProps) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  return (
    <Card flush>
      <button type="button" className={styles.aboutHead} aria-expanded={open} onClick={() => setOpen(!open)}>
        <span className={styles.blockTexts}>
          <strong>{t('About you')}</strong>
          <span>
            {t(
              'Names, domains and people you say every day. These are pinned, so they are never forgotten. Your name is also the one on the greeting.',
            )}
          </span>
        </span>
        <ChevronDown size={18} aria-hidden />
      </button>
      {open && (
        <div className={styles.aboutFields}>
          {profileFields.map((field) => (
            <ProfileInput key={field.key} field={field} {...props} />
          ))}
        </div>
      )}
    </Card>
  );
}

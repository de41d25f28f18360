// Teaches one fix, as if the user had corrected a dictation.
import { useState, type SubmitEvent } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import styles from '../dictionary.module.css';

export function TeachFixForm({ onTeach }: { onTeach: (heard: string, meant: string) => void }) {
  const t = useTranslate();
  const [heard, setHeard] = useState('');
  const [meant, setMeant] = useState('');

  function submit(event: SubmitEvent) {
    event.preventDefault();
    if (!heard.trim() || !meant.trim()) return;
    onTeach(heard.trim(), meant.trim());
    setHeard('');
    setMeant('');
  }

  return (
    <form className={styles.teach} onSubmit={submit}>
      <strong>{t('Teach a fix:')}</strong>
      <TextField
        label={t('what it hears')}
        hideLabel
        placeholder={t('what it hears')}
        value={heard}
        onChange={setHeard}
      />
      <span className={styles.note}>{t('becomes')}</span>
      <TextField
        label={t('what you mean')}
        hideLabel
        placeholder={t('what you mean')}
        value={meant}
        onChange={setMeant}
      />
      <Button type="submit">{t('Save')}</Button>
    </form>
  );
}

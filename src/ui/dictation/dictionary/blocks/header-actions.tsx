// Beside the page's title: adding a term, and deleting them all.
import { Plus, Trash2 } from 'lucide-react';
import { useState, type SubmitEvent } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { usePassingFlag } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import styles from '../dictionary.module.css';

const ARMED_MS = 4000;

export function AddTermForm({ onAdd }: { onAdd: (term: string, onSaved: () => void) => void }) {
  const t = useTranslate();
  const [text, setText] = useState('');

  function submit(event: SubmitEvent) {
    event.preventDefault();
    // The next term may be half typed by the time this one is saved.
    if (text.trim()) onAdd(text.trim(), () => setText((now) => (now === text ? '' : now)));
  }

  return (
    <form className={styles.addTerm} onSubmit={submit}>
      <TextField
        label={t('Add a term')}
        hideLabel
        placeholder={t('Add a term')}
        value={text}
        onChange={setText}
      />
      <Button type="submit" variant="primary" icon={Plus}>
        {t('Add')}
      </Button>
    </form>
  );
}

/** The first click only arms it, for a few seconds. */
export function DeleteAllButton({ count, onDelete }: { count: number; onDelete: () => void }) {
  const t = useTranslate();
  const [armed, setArmed] = usePassingFlag(ARMED_MS);

  function press() {
    setArmed(!armed);
    if (armed) onDelete();
  }

  return (
    <Button size="sm" variant={armed ? 'danger' : 'ghost'} icon={Trash2} onClick={press}>
      {armed ? t('Delete all {count}? Click again', { count }) : t('Delete everything')}
    </Button>
  );
}

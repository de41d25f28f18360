// One remembered fact: corrected in place, filed under a life, or forgotten.
import { Pencil, X } from 'lucide-react';
import { useState, type FormEvent } from 'react';
import type { LifeView, MemoryFactView } from '../../../shared/memory/fact-view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { Select, TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { OneLine } from '../../kit/language/one-line.tsx';
import { ListItem } from '../../kit/layout/card.tsx';
import { lifeLabel, lifeOf } from './lives.ts';
import styles from './memory.module.css';

interface FactProps {
  fact: MemoryFactView;
  /** To choose from; empty when there is nothing to choose. */
  lives: readonly LifeView[];
  onChanged: (facts: MemoryFactView[]) => void;
  onMove: (life: string) => void;
  onForget: () => void;
}

export function FactRow({ fact, lives, onChanged, onMove, onForget }: FactProps) {
  const t = useTranslate();
  const [editing, setEditing] = useState(false);
  if (editing) {
    return <FactEditor fact={fact} onChanged={onChanged} onDone={() => setEditing(false)} />;
  }
  return (
    <ListItem
      title={<OneLine className={styles.fact} title={fact.text} text={fact.text} />}
      actions={
        <>
          {fact.source === 'learned' && <Badge>{t('Learned')}</Badge>}
          {fact.section && lives.length > 0 && (
            <Select
              hideLabel
              className={styles.life}
              label={t('Move to')}
              value={lifeOf(fact)}
              options={lives.map((life) => ({ value: life.id, label: lifeLabel(life, t) }))}
              onChange={onMove}
            />
          )}
          <IconButton quiet label={t('Correct this')} onClick={() => setEditing(true)}>
            <Pencil size={15} aria-hidden />
          </IconButton>
          <IconButton quiet label={t('Forget this')} onClick={onForget}>
            <X size={15} aria-hidden />
          </IconButton>
        </>
      }
    />
  );
}

interface EditorProps extends Pick<FactProps, 'fact' | 'onChanged'> {
  onDone: () => void;
}

function FactEditor({ fact, onChanged, onDone }: EditorProps) {
  const t = useTranslate();
  const [text, setText] = useState(fact.text);
  const save = useAction(async () => {
    onChanged(await dorvane.agent.memory.correct(fact.id, text.trim()));
    onDone();
  });
  function submit(event: FormEvent) {
    event.preventDefault();
    if (text.trim()) save.run();
  }
  return (
    <ListItem
      title={
        <form
          className={styles.add}
          onSubmit={submit}
          onKeyDown={({ key }) => {
            if (key === 'Escape') onDone();
          }}
        >
          <TextField
            hideLabel
            autoFocus
            label={t('What it should remember')}
            value={text}
            onChange={setText}
            error={save.error && t(save.error)}
          />
          <Button type="submit" busy={save.busy} disabled={!text.trim()}>
            {t('Save')}
          </Button>
          <Button variant="ghost" onClick={onDone}>
            {t('Cancel')}
          </Button>
        </form>
      }
    />
  );
}

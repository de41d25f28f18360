// One snippet, edited in place.
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { clamp } from '../../../shared/basics/numbers.ts';
import type { Snippet } from '../../../shared/data/app-data.ts';
import { isExampleSnippet } from '../../../shared/data/example-snippet.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { TextArea, TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './snippets.module.css';

const FEWEST_LINES = 2;
const MOST_LINES = 6;

interface SnippetRowProps {
  snippet: Snippet;
  onSave: (trigger: string, block: string) => Promise<void>;
  onDelete: () => void;
}

export function SnippetRow({ snippet, onSave, onDelete }: SnippetRowProps) {
  const t = useTranslate();
  const [trigger, setTrigger] = useState(snippet.triggerPhrase);
  const [block, setBlock] = useState(snippet.expansionText);
  const save = useAction(async () => {
    if (trigger.trim() && block.trim()) await onSave(trigger.trim(), block);
  });
  const edited = trigger !== snippet.triggerPhrase || block !== snippet.expansionText;

  return (
    <Card className={styles.card}>
      <div className={styles.head}>
        <TextField
          className={styles.trigger}
          label={t('Trigger phrase')}
          hideLabel
          value={trigger}
          onChange={setTrigger}
        />
        <Button disabled={!edited || save.busy} onClick={() => save.run()}>
          {t(save.busy ? 'Saving…' : 'Save')}
        </Button>
        <IconButton label={t('Delete snippet')} onClick={onDelete}>
          <Trash2 size={16} />
        </IconButton>
      </div>
      <TextArea
        className={styles.block}
        label={t('What gets typed out instead')}
        hideLabel
        rows={clamp(block.split('\n').length, FEWEST_LINES, MOST_LINES)}
        value={block}
        onChange={setBlock}
      />
      {isExampleSnippet(snippet) && (
        <Muted>{t('An example that came with Dorvane. Put your own name in, or delete it.')}</Muted>
      )}
      {save.error && <Notice tone="danger">{t(save.error)}</Notice>}
    </Card>
  );
}

// The Snippets page: phrases that are typed out as a block of text. Every change is answered with the whole list.
import { Plus, TextQuote } from 'lucide-react';
import { useState } from 'react';
import type { Snippet } from '../../../shared/data/app-data.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { TextArea, TextField } from '../../kit/controls/fields.tsx';
import { deleteWithUndo } from '../../kit/controls/deletions.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Page, PageHeader } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { EmptyState, Loaded, Notice } from '../../kit/status/states.tsx';
import { SnippetRow } from './snippet-row.tsx';
import styles from './snippets.module.css';

function NewSnippet({ onAdded }: { onAdded: (snippets: Snippet[]) => void }) {
  const t = useTranslate();
  const [trigger, setTrigger] = useState('');
  const [block, setBlock] = useState('');
  const add = useAction(async () => {
    onAdded(await dorvane.snippets.add(trigger.trim(), block));
    setTrigger('');
    setBlock('');
  });
  const triggerLabel = t('Trigger phrase — e.g. drop my booking link');
  const blockLabel = t('What gets typed out instead');

  return (
    <Card className={styles.card}>
      <h2>{t('New snippet')}</h2>
      <TextField
        label={triggerLabel}
        hideLabel
        placeholder={triggerLabel}
        value={trigger}
        onChange={setTrigger}
      />
      <TextArea
        label={blockLabel}
        hideLabel
        placeholder={blockLabel}
        rows={3}
        value={block}
        onChange={setBlock}
      />
      <Row justify="flex-end">
        <Button
          variant="primary"
          icon={Plus}
          disabled={add.busy || !trigger.trim() || !block.trim()}
          onClick={() => add.run()}
        >
          {t('Add snippet')}
        </Button>
      </Row>
      {add.error && <Notice tone="danger">{t(add.error)}</Notice>}
    </Card>
  );
}

export function SnippetsPage() {
  const t = useTranslate();
  const snippets = useBridgeData(() => dorvane.snippets.list(), { area: 'snippets' });

  const rowOf = (snippet: Snippet) => (
    <SnippetRow
      // A snippet that changes starts its row afresh.
      key={JSON.stringify(snippet)}
      snippet={snippet}
      onSave={async (trigger, block) => snippets.set(await dorvane.snippets.edit(snippet.id, trigger, block))}
      onDelete={() =>
        deleteWithUndo({
          id: snippet.id,
          name: snippet.triggerPhrase,
          remove: async () => snippets.set(await dorvane.snippets.delete(snippet.id)),
          onUndone: snippets.reload,
        })
      }
    />
  );

  return (
    <Page width="narrow">
      <PageHeader
        title="Snippets"
        lede="Say the trigger phrase mid-sentence and the block below it is typed out instead. Punctuation and capitalisation do not matter — “Drop my booking link.” and “drop my booking link” both fire. The block is never reworded, so links, signatures and prices come out exactly as written."
      />
      <NewSnippet onAdded={snippets.set} />
      <Loaded from={snippets}>
        {(list) =>
          list.length > 0 ? (
            <Stack>{list.map(rowOf)}</Stack>
          ) : (
            <EmptyState icon={TextQuote} title={t('No snippets.')} />
          )
        }
      </Loaded>
    </Page>
  );
}

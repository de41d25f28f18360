// Asks the user's other assistants what they know about them.
import { useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { List, ListItem } from '../../kit/layout/card.tsx';

const WHAT_IT_DOES = phrase(
  'The agent asks each, in your browser, what it knows about you, and keeps the answers.',
);

export function ImportMemoryRow({ onImported }: { onImported: () => void }) {
  const t = useTranslate();
  const [running, setRunning] = useState(false);
  const [outcome, setOutcome] = useState<Sayable>('');

  async function start(): Promise<void> {
    setRunning(true);
    setOutcome('');
    try {
      setOutcome((await dorvane.memory.importFromAssistants()).summary);
      onImported();
    } catch (error) {
      setOutcome(ipcErrorText(error, String(error)));
    } finally {
      setRunning(false);
    }
  }
  return (
    <List>
      <ListItem
        title={t('Import from ChatGPT, Claude and Gemini')}
        description={
          <span role="status" dir="auto">
            {t(outcome || WHAT_IT_DOES)}
          </span>
        }
        actions={
          <Button busy={running} onClick={() => void start()}>
            {running ? t('Importing…') : t('Import')}
          </Button>
        }
      />
    </List>
  );
}

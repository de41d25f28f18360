// Starts a long job from one sentence.
import { useRef, useState, type KeyboardEvent } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';

export function JobComposer({ onStarted, onFailed }: { onStarted: () => void; onFailed: () => void }) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const [planning, setPlanning] = useState(false);
  // A second press can arrive before the page has been drawn again.
  const underWay = useRef(false);
  const sentence = text.trim();

  async function start() {
    if (!sentence || underWay.current) return;
    underWay.current = true;
    setPlanning(true);
    try {
      await dorvane.jobs.create(sentence);
      setText('');
      onStarted();
    } catch (error) {
      console.warn('[jobs] could not start a job:', error);
      onFailed();
    }
    underWay.current = false;
    setPlanning(false);
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    void start();
  }

  return (
    <Card>
      <Stack>
        <TextArea
          label={t('New job')}
          hideLabel
          rows={3}
          placeholder={t('Describe the job, the way you would to a person. Ctrl+Enter to start.')}
          value={text}
          readOnly={planning}
          onChange={setText}
          onKeyDown={onKeyDown}
        />
        <Row justify="space-between">
          <Muted>{t('Or say “start a job to …” to the agent.')}</Muted>
          <Button variant="primary" disabled={!sentence} busy={planning} onClick={() => void start()}>
            {t(planning ? 'Planning…' : 'Start job')}
          </Button>
        </Row>
      </Stack>
    </Card>
  );
}

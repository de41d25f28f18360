// Saves a text as a Google Doc, and says what came of it.
import { FileText } from 'lucide-react';
import { useState } from 'react';
import type { SaveOutcome } from '../../../shared/gdocs/outcome.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, ExternalLink } from '../../kit/controls/button.tsx';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { LinkedText } from '../../kit/markdown/markdown.tsx';
import styles from './save-to-google-docs.module.css';

interface SaveToGoogleDocsProps {
  title: string;
  /** Or what reads it. */
  markdown: string | (() => Promise<string>);
}

export function SaveToGoogleDocsButton({ title, markdown }: SaveToGoogleDocsProps) {
  const t = useTranslate();
  const { hasGoogle } = useWhatWorks();
  const [saving, setSaving] = useState(false);
  const [outcome, setOutcome] = useState<SaveOutcome | null>(null);

  async function save(): Promise<void> {
    setOutcome(null);
    setSaving(true);
    try {
      const text = typeof markdown === 'string' ? markdown : await markdown();
      setOutcome(await dorvane.googleDocs.save({ title, markdown: text }));
    } catch {
      setOutcome(null);
    }
    setSaving(false);
  }

  // What has not been set up yet is offered on the Integrations page alone.
  if (!hasGoogle) return null;
  const detail = outcome?.ok ? undefined : outcome?.detail;
  return (
    <Row gap={2}>
      <Button
        className={styles.button}
        size="sm"
        variant="ghost"
        icon={FileText}
        busy={saving}
        disabled={typeof markdown === 'string' && !markdown.trim()}
        onClick={() => void save()}
      >
        {t(saving ? 'Saving…' : 'Save to Google Docs')}
      </Button>
      {outcome && (
        <Muted role="status">
          {t(outcome.message, outcome.values)}{' '}
          {outcome.ok && <ExternalLink href={outcome.url}>{t('Open')}</ExternalLink>}
          {detail && <LinkedText text={typeof detail === 'string' ? detail : t(detail)} />}
        </Muted>
      )}
    </Row>
  );
}

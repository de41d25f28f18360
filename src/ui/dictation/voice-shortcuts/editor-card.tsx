// The frame of both editors: the heading with its examples, the phrases, and saving.
import { Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import type { DraftForm } from './editing.ts';
import { PhrasesEditor } from './phrases-editor.tsx';
import styles from './voice-shortcuts.module.css';

export interface Example<Draft> {
  label: string;
  draft: Draft;
}

interface EditorCardProps<Draft> {
  form: DraftForm<Draft>;
  texts: { heading: string; examplePhrase: string; footnote: string; add: string };
  examples: readonly Example<Draft>[];
  /** Everything but the phrases is good enough to save. */
  isComplete: boolean;
  /** Given while an existing item is being edited. */
  onCancel?: () => void;
  children: ReactNode;
}

export function EditorCard<Draft extends { phrases: string[] }>(props: EditorCardProps<Draft>) {
  const { form, texts, examples, isComplete, onCancel, children } = props;
  const t = useTranslate();
  const saveLabel = onCancel ? t('Save') : texts.add;
  return (
    <Card>
      <Stack gap={5}>
        <Row justify="space-between" gap={3}>
          <h2 className={styles.heading}>{texts.heading}</h2>
          {!onCancel && (
            <Row>
              {examples.map(({ label, draft }) => (
                <Chip key={label} onClick={() => form.change(structuredClone(draft))}>
                  {t(label)}
                </Chip>
              ))}
            </Row>
          )}
        </Row>
        <PhrasesEditor
          phrases={form.draft.phrases}
          onChange={(phrases) => form.change({ ...form.draft, phrases })}
          pending={form.pending}
          setPending={form.setPending}
          example={texts.examplePhrase}
        />
        {children}
        <Row className={styles.footer}>
          <p className={`${styles.hint} ${styles.grow}`}>{texts.footnote}</p>
          {onCancel && <Button onClick={onCancel}>{t('Cancel')}</Button>}
          <Button
            variant="primary"
            icon={onCancel ? undefined : Plus}
            busy={form.busy}
            disabled={!form.hasPhrase || !isComplete}
            onClick={form.save}
          >
            {form.busy ? t('Saving…') : saveLabel}
          </Button>
        </Row>
        {form.error && <Notice tone="danger">{t(form.error)}</Notice>}
      </Stack>
    </Card>
  );
}

// The frame of both editors: the heading with its examples, the phrases, and saving.
import { Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import type { Translate } from '../../kit/language/phrase.ts';
import { Card } from '../../kit/layout/card.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import type { DraftForm } from './editing.ts';
import { PhrasesEditor } from './phrases-editor.tsx';
import styles from './voice-shortcuts.module.css';

interface EditedDraft {
  phrases: string[];
  instruction?: string;
}

export interface Example<Draft> {
  label: string;
  draft: Draft;
}

/** An example with its words in the language of the interface, since they are the user's own once it is chosen. */
function worded<Draft extends EditedDraft>(draft: Draft, t: Translate): Draft {
  const { phrases, instruction } = draft;
  return {
    ...structuredClone(draft),
    phrases: phrases.map((said) => t(said)),
    ...(instruction !== undefined && { instruction: t(instruction) }),
  };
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

export function EditorCard<Draft extends EditedDraft>(props: EditorCardProps<Draft>) {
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
                <Chip key={label} onClick={() => form.change(worded(draft, t))}>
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
          <Row>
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
        </Row>
        {form.error && <Notice tone="danger">{t(form.error)}</Notice>}
      </Stack>
    </Card>
  );
}

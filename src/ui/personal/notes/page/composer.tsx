// Writing a note. Ctrl+Enter saves it.
import type { KeyboardEvent } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';

interface ComposerProps {
  label: string;
  placeholder: string;
  rows: number;
  text: string;
  busy: boolean;
  message?: string;
  hint?: string;
  onText: (text: string) => void;
  onSave: () => void;
  /** With it the composer can be closed, and opens ready to type in. */
  onCancel?: () => void;
}

export function Composer(props: ComposerProps) {
  const { text, busy, message, hint, onText, onSave, onCancel, ...field } = props;
  const t = useTranslate();
  const canSave = !busy && text.trim() !== '';

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Escape') onCancel?.();
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || !canSave) return;
    event.preventDefault();
    onSave();
  }

  return (
    <Stack gap={2}>
      <TextArea
        {...field}
        hideLabel
        autoFocus={onCancel !== undefined}
        value={text}
        hint={hint}
        error={message}
        onChange={onText}
        onKeyDown={onKeyDown}
      />
      <Row justify="flex-end">
        {onCancel && (
          <Button variant="ghost" onClick={onCancel}>
            {t('Cancel')}
          </Button>
        )}
        <Button variant="primary" disabled={!canSave} onClick={onSave}>
          {t('Save')}
        </Button>
      </Row>
    </Stack>
  );
}

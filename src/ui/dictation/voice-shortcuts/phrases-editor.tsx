// The ways of saying a command or a routine.
import type { KeyboardEvent } from 'react';
import { TAIL_SLOT } from '../../../shared/commands/voice-shortcuts.ts';
import { Button } from '../../kit/controls/button.tsx';
import { RemovableChip } from '../../kit/controls/chips.tsx';
import { isEnter } from '../../kit/controls/enter-key.ts';
import { TextField } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { withPhrase } from './editing.ts';
import styles from './voice-shortcuts.module.css';

interface PhrasesEditorProps {
  phrases: string[];
  onChange: (phrases: string[]) => void;
  /** Typed, and not added yet. */
  pending: string;
  setPending: (text: string) => void;
  example: string;
}

export function PhrasesEditor({ phrases, onChange, pending, setPending, example }: PhrasesEditorProps) {
  const t = useTranslate();

  function add() {
    const next = withPhrase(phrases, pending);
    if (next === phrases) return;
    onChange(next);
    setPending('');
  }

  function addOnEnter(event: KeyboardEvent) {
    if (isEnter(event)) add();
  }

  return (
    <Stack gap={2}>
      {phrases.length > 0 && (
        <Row>
          {phrases.map((phrase) => (
            <RemovableChip
              key={phrase}
              removeLabel={t('Remove “{phrase}”', { phrase })}
              onRemove={() => onChange(phrases.filter((other) => other !== phrase))}
            >
              {phrase}
            </RemovableChip>
          ))}
        </Row>
      )}
      <Row>
        <TextField
          hideLabel
          label={t('Phrase to say')}
          className={styles.grow}
          placeholder={
            phrases.length > 0
              ? t('Another way to say it, then Enter')
              : t("What you'll say, then Enter — {example}", { example })
          }
          value={pending}
          onChange={setPending}
          onKeyDown={addOnEnter}
        />
        <Button disabled={!pending.trim()} onClick={add}>
          {t('Add phrase')}
        </Button>
      </Row>
      <p className={styles.hint}>
        {t(
          'Add as many ways of saying it as you like. It fires only when it is the whole of what you said. End a phrase with {slot} to pass on whatever you say after it.',
          { slot: TAIL_SLOT },
        )}
      </p>
    </Stack>
  );
}

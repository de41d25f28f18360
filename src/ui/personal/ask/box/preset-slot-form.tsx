// A ready-made question whose blanks the user fills in.
import { type FormEvent, useState } from 'react';
import { fillRecipe, recipeSlots } from '../../../../shared/ask/blanks.ts';
import { templateParts } from '../../../../shared/language/interface-text.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { slotLabel } from '../presets.ts';
import styles from './box.module.css';

const LEAST_WIDTH = 6;

interface PresetSlotFormProps {
  /** Translated. Give another prompt another React key. */
  prompt: string;
  onSend: (question: string) => void;
  onCancel: () => void;
}

export function PresetSlotForm({ prompt, onSend, onCancel }: PresetSlotFormProps) {
  const t = useTranslate();
  const [values, setValues] = useState<Record<string, string>>({});
  const question = fillRecipe(prompt, values);
  const [firstSlot] = recipeSlots(prompt);
  const parts = templateParts(prompt);
  const firstPart = parts.findIndex((part) => 'slot' in part && part.slot === firstSlot);

  function submit(event: FormEvent): void {
    event.preventDefault();
    if (question) onSend(question);
  }

  return (
    <form
      className={styles.slots}
      onSubmit={submit}
      onKeyDown={(event) => {
        if (event.key === 'Escape') onCancel();
      }}
    >
      <p dir="auto">
        {parts.map((part, index) => {
          if ('text' in part) return part.text;
          const { slot } = part;
          const label = t(slotLabel(slot));
          const value = values[slot] ?? '';
          return (
            <input
              key={index}
              dir="auto"
              autoFocus={index === firstPart}
              aria-label={label}
              placeholder={label}
              style={{ inlineSize: `${Math.max(label.length, value.length, LEAST_WIDTH) + 3}ch` }}
              value={value}
              onChange={(event) => setValues({ ...values, [slot]: event.target.value })}
            />
          );
        })}
      </p>
      <div>
        <Button size="sm" onClick={onCancel}>
          {t('Cancel')}
        </Button>
        <Button size="sm" variant="primary" type="submit" disabled={!question}>
          {t('Ask')}
        </Button>
      </div>
    </form>
  );
}

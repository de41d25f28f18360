// Takes the place of a name while it is changed. Enter, or leaving the field, ends that.
import { useState } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { isEnter } from './enter-key.ts';
import { TextField } from './fields.tsx';

/** `onDone` is given the new name, or nothing where it stays as it was. */
export function RenameField({ name, onDone }: { name: string; onDone: (changed?: string) => void }) {
  const t = useTranslate();
  const [text, setText] = useState(name);
  const changed = text.trim();
  return (
    <TextField
      label={t('Rename')}
      hideLabel
      autoFocus
      value={text}
      onChange={setText}
      onBlur={() => onDone(changed && changed !== name ? changed : undefined)}
      onKeyDown={(event) => isEnter(event) && event.currentTarget.blur()}
    />
  );
}

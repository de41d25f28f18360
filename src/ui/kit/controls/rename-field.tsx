// Takes the place of a name while it is changed. Enter, or leaving the field, ends that.
import { useState, type KeyboardEvent } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { TextField } from './fields.tsx';

/** The Enter that ends an input method's composition is not the user's. */
export function isEnter(event: KeyboardEvent): boolean {
  return event.key === 'Enter' && !event.nativeEvent.isComposing;
}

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

// A text field for a setting. Stored at each key, a text would come back from the record over what is typed since.
import { useState, type ComponentProps } from 'react';
import type { Settings } from '../../../shared/settings/settings.ts';
import { TextField } from '../controls/fields.tsx';
import { useSettings } from '../data/use-settings.ts';

interface Draft {
  text: string;
  /** The record at the moment when the field was left. The next one has the value as it was stored. */
  leftOver?: Settings;
}

/** `onChange` gets what was typed when the field is left, or Enter pressed. */
export function SettingsTextField({ value, onChange, ...rest }: ComponentProps<typeof TextField>) {
  const { settings } = useSettings();
  const [draft, setDraft] = useState<Draft>();
  const isShown = draft && (!draft.leftOver || draft.leftOver === settings);

  function leave(): void {
    if (!draft || draft.leftOver) return;
    setDraft({ ...draft, leftOver: settings });
    if (draft.text !== value) onChange(draft.text);
  }

  return (
    <TextField
      {...rest}
      value={isShown ? draft.text : value}
      onChange={(text) => setDraft({ text })}
      onBlur={leave}
      onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
    />
  );
}

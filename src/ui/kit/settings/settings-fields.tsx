// A text field and a slider for a setting.
import type { ComponentProps, KeyboardEvent } from 'react';
import { isEnter } from '../controls/enter-key.ts';
import { Slider, TextField } from '../controls/fields.tsx';
import { useSettingDraft } from './use-setting-draft.ts';

/** `onChange` gets what was typed when the field is left, or Enter pressed. Escape brings back what is stored. */
export function SettingsTextField({ value, onChange, ...rest }: ComponentProps<typeof TextField>) {
  const { shown, hold, drop, release } = useSettingDraft(value);

  function leave(): void {
    release();
    if (shown !== value) onChange(shown);
  }

  function press(event: KeyboardEvent<HTMLElement>): void {
    if (isEnter(event)) event.currentTarget.blur();
    if (event.key !== 'Escape' || shown === value) return;
    // It closes nothing around the field as well.
    event.stopPropagation();
    drop();
  }

  return <TextField {...rest} value={shown} onChange={hold} onBlur={leave} onKeyDown={press} />;
}

/** `onChange` gets every movement. */
export function SettingsSlider({ value, onChange, ...rest }: ComponentProps<typeof Slider>) {
  const { shown, hold, release } = useSettingDraft(value);

  function move(moved: number): void {
    hold(moved);
    onChange(moved);
  }

  return <Slider {...rest} value={shown} onChange={move} onBlur={release} />;
}

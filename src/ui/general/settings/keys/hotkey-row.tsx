// One shortcut: its keys, the control that records new ones, and its own switch.
import { useId } from 'react';
import { holdersOf } from '../../../../shared/hotkeys/conflicts.ts';
import {
  DEFAULT_CHORDS,
  HOTKEY_LABELS,
  REQUIRED_HOTKEYS,
  type HotkeyField,
} from '../../../../shared/hotkeys/fields.ts';
import { shortcutsFor } from '../../../../shared/hotkeys/platform-keys.ts';
import { emitTourSignal, TOUR_SIGNALS } from '../../../../shared/onboarding/tour.ts';
import { ToggleSwitch } from '../../../kit/controls/choices.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { ShortcutKeys } from '../../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { ShortcutCaptureButton } from '../../../dictation/shortcuts/shortcut-capture-button.tsx';
import styles from './keys.module.css';

interface HotkeyRowProps {
  field: HotkeyField;
  description: string;
  tour?: string;
}

export function HotkeyRow({ field, ...texts }: HotkeyRowProps) {
  const t = useTranslate();
  const titleId = useId();
  const { settings, saveSettings, updateSettings } = useSettings();
  const { os } = usePlatformCapabilities();
  const chord = settings[field];
  const usual = shortcutsFor(os, DEFAULT_CHORDS)[field];
  const binding = holdersOf(usual, settings, field).length > 0 ? '' : usual;
  const fixed = REQUIRED_HOTKEYS.includes(field);
  const on = Boolean(chord);
  // Without a default that is free there is nothing to switch back on, so its first chord is recorded instead.
  const needsFirstChord = !on && !binding;

  function toggle(): void {
    emitTourSignal(TOUR_SIGNALS.shortcutToggled);
    saveSettings({ [field]: on ? '' : binding });
  }

  const control = (
    <div role="group" className={styles.controls} aria-labelledby={titleId}>
      {!needsFirstChord && (
        <span className={on ? undefined : styles.restorable}>
          <ShortcutKeys combo={chord || binding} />
        </span>
      )}
      {(on || fixed || needsFirstChord) && (
        <ShortcutCaptureButton
          field={field}
          others={settings}
          os={os}
          onSave={(captured) => updateSettings({ [field]: captured })}
        />
      )}
      {fixed ? (
        <span className={styles.alwaysOn}>{t('Always on')}</span>
      ) : (
        <ToggleSwitch on={on} disabled={needsFirstChord} labelledBy={titleId} onChange={toggle} />
      )}
    </div>
  );
  return <SettingsRow {...texts} title={HOTKEY_LABELS[field]} titleId={titleId} control={control} />;
}

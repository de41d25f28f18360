// The Delivery section: how the finished text gets into the other program.
import { DEFAULT_CHORDS } from '../../../../shared/hotkeys/fields.ts';
import { keyOs, shortcutsFor } from '../../../../shared/hotkeys/platform-keys.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { hotkeyPartLabel, hotkeyParts } from '../../../kit/keys/key-names.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { ChoiceRow, MoreSettingsFold, ToggleRow } from '../../../kit/settings/settings-rows.tsx';

export function DeliveryRows({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const onWindows = keyOs(os) === 'windows';
  const clipboardKeys = hotkeyParts(
    settings.clipboardHotkey || shortcutsFor(os, DEFAULT_CHORDS).clipboardHotkey,
  );
  return (
    <>
      <ToggleRow
        title="Type instead of paste"
        description="Off pastes in one go. On types it key by key, for terminals and rename boxes. Only on Windows."
        enabled={settings.deliveryMode === 'type'}
        onChange={(typed) => saveSettings({ deliveryMode: typed ? 'type' : 'paste' })}
      />
      <ChoiceRow
        title="Press Enter after inserting"
        description="“When I say so” presses Enter only if you end with “send it” or “enter”."
        value={settings.submitMode ?? 'spoken'}
        options={[
          { value: 'never', label: 'Never' },
          { value: 'spoken', label: 'When I say so' },
          { value: 'always', label: 'Always' },
        ]}
        onChange={(submitMode) => saveSettings({ submitMode })}
      />
      <MoreSettingsFold>
        <ChoiceRow
          title="Where the text lands"
          description="Where your cursor is now, or back in the window you started in. Never in Dorvane itself."
          value={settings.pasteTarget ?? 'current'}
          options={[
            { value: 'current', label: 'Where I am now' },
            { value: 'start', label: 'Where I started' },
          ]}
          onChange={(pasteTarget) => saveSettings({ pasteTarget })}
        />
        <ToggleRow
          title={
            onWindows
              ? 'Keep your dictation on the Windows clipboard'
              : 'Keep your dictation on the clipboard'
          }
          description={
            onWindows
              ? "On, your last dictation stays first in Win+V. Off, what you'd copied before comes back."
              : "On, your last dictation stays on the clipboard. Off, what you'd copied before comes back."
          }
          enabled={!settings.clipboardRestore}
          onChange={(keep) => saveSettings({ clipboardRestore: !keep })}
        />
        <ToggleRow
          title="Dorvane’s own clipboard"
          description={t("A list of everything you've dictated, opened with {chord}.", {
            chord: clipboardKeys.map(hotkeyPartLabel).join('+'),
          })}
          enabled={settings.transcriptClipboard !== false}
          onChange={(transcriptClipboard) => saveSettings({ transcriptClipboard })}
        />
      </MoreSettingsFold>
    </>
  );
}

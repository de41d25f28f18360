// The Delivery section: how the finished text gets into the other program.
import { keyOs } from '../../../../shared/hotkeys/platform-keys.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { keyComboLabel } from '../../../kit/keys/key-names.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { PaneRows, SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsInfoRow, ToggleRow } from '../../../kit/settings/settings-rows.tsx';

export function DeliveryRows(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  const { os } = usePlatformCapabilities();
  return (
    <>
      {keyOs(os) === 'windows' ? (
        <ToggleRow
          title="Type instead of paste"
          description="Off pastes in one go. On types it key by key, for terminals and rename boxes."
          enabled={settings.deliveryMode === 'type'}
          onChange={(typed) => saveSettings({ deliveryMode: typed ? 'type' : 'paste' })}
        />
      ) : (
        <SettingsInfoRow
          title="Type instead of paste"
          description="Only on Windows. Here your words are pasted in one go."
        />
      )}
      <PaneRows pane="delivery" more={<ClipboardRows {...access} />} />
    </>
  );
}

function ClipboardRows(access: SettingsAccess) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const { settings, saveSettings } = access;
  const onWindows = keyOs(os) === 'windows';
  const { noKeys } = useWhatWorks();
  const chord = noKeys ? '' : keyComboLabel(settings.clipboardHotkey);
  return (
    <>
      <ToggleRow
        title={
          onWindows ? 'Keep your dictation on the Windows clipboard' : 'Keep your dictation on the clipboard'
        }
        description={
          onWindows
            ? "On, your last dictation stays first in Win+V. Off, what you'd copied before comes back."
            : "On, your last dictation stays on the clipboard. Off, what you'd copied before comes back."
        }
        enabled={!settings.clipboardRestore}
        onChange={(keep) => saveSettings({ clipboardRestore: !keep })}
      />
      <SettingRow
        of="transcriptClipboard"
        detail={
          chord
            ? t("A list of everything you've dictated, opened with {chord}.", { chord })
            : phrase("A list of everything you've dictated.")
        }
      />
    </>
  );
}

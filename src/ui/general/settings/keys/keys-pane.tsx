// Settings > Keyboard shortcuts: every key the program listens for, and the other ways to start.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { emitTourSignal, TOUR_SIGNALS } from '../../../../shared/onboarding/tour.ts';
import type { LongPressSettings } from '../../../../shared/settings/blocks.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import {
  ChoiceRow,
  MoreSettingsFold,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { useWakeWordMissing } from '../../../dictation/wake/use-wake-word-missing.ts';
import { InnerBlock } from '../inner-blocks.tsx';
import { HotkeyRow } from './hotkey-row.tsx';
import { InputMethodNote, WaylandNote } from './key-notes.tsx';
import { ShortcutTest } from './shortcut-test.tsx';

const CTRL_HOLD_FALLBACK_MS = 350;
const longPressDefaults: LongPressSettings = {
  enabled: true,
  key: 'c',
  holdMs: 600,
  eraseTypedLetters: true,
};
const agentLongPressDefaults: LongPressSettings = { ...longPressDefaults, enabled: false, key: 'x' };

export function KeysPane(access: SettingsAccess) {
  const t = useTranslate();
  const { settings, saveSettings } = access;
  const { missing, machine, wayland } = usePlatformCapabilities();
  const noCapsUndo = missing('caps-lock-undo');
  const noWakeWord = useWakeWordMissing();

  function setCtrlHold(enabled: boolean): void {
    emitTourSignal(TOUR_SIGNALS.shortcutToggled);
    saveSettings({
      ctrlHoldToTalk: { enabled, holdMs: settings.ctrlHoldToTalk.holdMs ?? CTRL_HOLD_FALLBACK_MS },
    });
  }

  return (
    <>
      {wayland && <WaylandNote machine={machine} />}
      <InputMethodNote hotkey={settings.hotkey} />
      <HotkeyRow
        field="hotkey"
        title="Push-to-talk"
        description={
          settings.hotkeyMode === 'hold'
            ? 'Hold it, talk, let go. The words go wherever your cursor is.'
            : 'Press to start dictating, press again to finish.'
        }
      />
      <HotkeyRow
        field="agentHotkeyAlt"
        title="Agent (Caps Lock)"
        description={
          noCapsUndo
            ? `${t('Hold Caps Lock, say what to do, let go to send.')} ${t(noCapsUndo)}`
            : 'Hold Caps Lock, say what to do, let go to send. Shift+Caps Lock still types capitals.'
        }
      />
      <ToggleRow
        title="“Hey Dorvane”"
        description={
          noWakeWord
            ? "It can't listen yet: this copy of Dorvane has no wake-word models."
            : 'Say it to start the agent hands-free. The listening stays on this computer.'
        }
        enabled={settings.wakeWord}
        onChange={(wakeWord) => saveSettings({ wakeWord })}
      />
      <HotkeyRow
        field="languageHotkey"
        title="Dictation language"
        description="Opens a small list by the bar: pick one language for your next dictation, or keep it until you change it."
      />
      <HotkeyRow
        field="noteHotkey"
        title="Quick note"
        description="Press it and say a note from anywhere. It lands on the Notes page, split into items, and a time you mention becomes a reminder or an alarm."
        tour="shortcut-quick-note"
      />
      <HotkeyRow
        field="meetingNoteHotkey"
        title="Meeting notes"
        description="Press it and say a note for the meeting being recorded, or the last one. It goes into that meeting's notes."
      />
      <HotkeyRow
        field="learnHotkey"
        title="Learn my job"
        description="Press to start learning; press again to pause or resume. Stop the visible recording to finish it."
      />
      <HotkeyRow
        field="liveHotkey"
        title="Live voice"
        description="Press to start live voice; press again to stop. Say what to open, search or type, and it happens as you speak."
      />
      <HotkeyRow
        field="quilletHotkey"
        title="Quillet"
        description="Press it in a code file and say what to write; it goes in at your cursor. In an AI chat, say file names and they become the project's files."
      />
      <ToggleRow
        title="Hold Ctrl to dictate"
        description="Hold Ctrl on its own, talk, let go to type it. Ctrl shortcuts are unaffected."
        tour="shortcut-ctrl-hold"
        enabled={settings.ctrlHoldToTalk.enabled ?? true}
        onChange={setCtrlHold}
      />
      <ToggleRow
        title="Modifier shortcuts"
        description="Ctrl+Shift or Ctrl+Ctrl to start and stop. Ctrl+Shift+Shift keeps listening through pauses."
        enabled={settings.modifierShortcuts}
        onChange={(modifierShortcuts) => saveSettings({ modifierShortcuts })}
      />
      <MoreSettingsFold>
        <MoreShortcuts {...access} />
        <OtherWaysToStart {...access} />
      </MoreSettingsFold>
    </>
  );
}

function MoreShortcuts({ settings, saveSettings }: SettingsAccess) {
  return (
    <>
      <HotkeyRow
        field="agentHotkey"
        title="Agent"
        description="The same on a chord. Hold and talk, or tap once to talk hands-free."
      />
      <ChoiceRow
        title="What the agent key does"
        description="Hold to talk sends when you let go. Press to start listens until you press again."
        value={settings.agentKeyMode}
        options={[
          { value: 'hold', label: 'Hold to talk' },
          { value: 'toggle', label: 'Press to start' },
        ]}
        onChange={(agentKeyMode) => saveSettings({ agentKeyMode })}
      />
      <ShortcutTest expected={settings.agentHotkey} />
      <HotkeyRow
        field="commandHotkey"
        title="Command"
        description="Select text, press it and say what to change. The rewrite replaces the selection."
      />
      <HotkeyRow
        field="followUpHotkey"
        title="Ask a follow-up"
        description="Hold it and say the next thing to the last run. It sends when you let go."
      />
      <HotkeyRow
        field="clipboardHotkey"
        title="Dorvane clipboard"
        description="Everything you've dictated, newest first. Pick one to put it back."
      />
      <InnerBlock name="ListeningShortcuts" />
      <HotkeyRow
        field="fixHotkey"
        title="Fix selection"
        description="Select text anywhere and press it to clean it up in place."
      />
      <HotkeyRow
        field="screenHotkey"
        title="Screen aware"
        description="Point at something on screen, hold it, and ask what it is."
      />
    </>
  );
}

function OtherWaysToStart({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const handsFree = { ...longPressDefaults, ...settings.longPressKey };
  const agent = { ...agentLongPressDefaults, ...settings.agentLongPressKey };
  const handsFreeValues = {
    key: handsFree.key.toUpperCase(),
    seconds: roundTo(handsFree.holdMs / SECOND_MS, 1),
  };
  const agentValues = { key: agent.key.toUpperCase() };
  return (
    <>
      <SettingsSectionTitle title="SAYING IT INSTEAD" />
      <ChoiceRow
        title="How easily it wakes"
        description="Eager if it misses you over music. Strict if it wakes when nobody said it."
        value={settings.wakeSensitivity}
        options={[
          { value: 'strict', label: 'Strict' },
          { value: 'normal', label: 'Normal' },
          { value: 'eager', label: 'Eager' },
        ]}
        onChange={(wakeSensitivity) => saveSettings({ wakeSensitivity })}
      />
      <SettingsSectionTitle title="MORE WAYS TO START" />
      <ToggleRow
        title={t('Hold “{key}” for hands-free', handsFreeValues)}
        description={t(
          'Hold {key} for {seconds}s to start, tap it to finish. The typed letters are deleted in text fields.',
          handsFreeValues,
        )}
        enabled={handsFree.enabled}
        onChange={(enabled) => saveSettings({ longPressKey: { ...handsFree, enabled } })}
      />
      <ToggleRow
        title={t('Hold “{key}” to talk to the agent', agentValues)}
        description={t(
          'Hold {key}, say what to do, let go to send. The typed letters are deleted in text fields.',
          agentValues,
        )}
        enabled={agent.enabled}
        onChange={(enabled) => saveSettings({ agentLongPressKey: { ...agent, enabled } })}
      />
    </>
  );
}

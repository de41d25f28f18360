// Settings > Keyboard shortcuts: every key the program listens for, and the other ways to start.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { emitTourSignal, TOUR_SIGNALS } from '../../../../shared/onboarding/tour.ts';
import type { LongPressSettings } from '../../../../shared/settings/blocks.ts';
import { LanguageModelNotice } from '../../../agent/providers/provider-notices.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { PaneRows, SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { SettingsSectionTitle, ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { useWakeWordMissing } from '../../../dictation/wake/use-wake-word-missing.ts';
import { PlainRow } from '../pane-parts.tsx';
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

/** While the agent is off, a key that also types only types. */
const WAITS_FOR_BROWSER = phrase('It works once your browser is connected.');

export function KeysPane(access: SettingsAccess) {
  const t = useTranslate();
  const { settings, saveSettings } = access;
  const { os, machine, wayland } = usePlatformCapabilities();
  const noWakeWord = useWakeWordMissing();
  const { noKeys } = useWhatWorks();

  function setCtrlHold(enabled: boolean): void {
    emitTourSignal(TOUR_SIGNALS.shortcutToggled);
    saveSettings({
      ctrlHoldToTalk: { enabled, holdMs: settings.ctrlHoldToTalk.holdMs ?? CTRL_HOLD_FALLBACK_MS },
    });
  }

  return (
    <>
      {wayland && <WaylandNote machine={machine} />}
      {noKeys && (
        <PlainRow>
          <Notice>{t(noKeys)}</Notice>
        </PlainRow>
      )}
      <InputMethodNote hotkey={settings.hotkey} />
      <HotkeyRow
        field="hotkey"
        description={
          settings.hotkeyMode === 'hold'
            ? 'Hold it, talk, let go. The words go wherever your cursor is.'
            : 'Press to start dictating, press again to finish.'
        }
        tour="shortcut-push-to-talk"
      />
      <PlainRow>
        <LanguageModelNotice ofAgent={!settings.agentOffWithoutHelper} />
      </PlainRow>
      <SecondAgentKeyRow settings={settings} />
      <SettingRow
        of="wakeWord"
        detail={
          noWakeWord
            ? phrase("It can't listen yet: this copy of Dorvane has no wake-word models.")
            : settings.agentOffWithoutHelper
              ? phrase('It listens once your browser is connected.')
              : undefined
        }
      />
      <HotkeyRow
        field="languageHotkey"
        description="Opens a small list by the bar: pick one language for your next dictation, or keep it until you change it."
      />
      <HotkeyRow
        field="noteHotkey"
        description="Press it and say a note from anywhere. It lands on the Notes page. Say “remind me” or “wake me” with a time, and that is set too."
        tour="shortcut-quick-note"
      />
      <HotkeyRow
        field="meetingNoteHotkey"
        description="Press it and say a note for the meeting being recorded, or the last one. It goes into that meeting's notes."
      />
      {os === 'win32' && (
        <HotkeyRow
          field="learnHotkey"
          description="Press to start learning; press again to pause or resume. Stop the visible recording to finish it."
        />
      )}
      <HotkeyRow
        field="liveHotkey"
        description="Press to start live voice; press again to stop. Say what to open, search or type, and it happens as you speak."
      />
      <HotkeyRow
        field="quilletHotkey"
        description={
          settings.quillet
            ? "Press it in a code file and say what to write; it goes in at your cursor. In an AI chat, say file names and they become the project's files."
            : 'Quillet is off in Settings → Text, so this types what you say.'
        }
      />
      <ToggleRow
        title="Hold Ctrl to dictate"
        description="Hold Ctrl on its own, talk after a second, let go to type it. Ctrl shortcuts are unaffected."
        tour="shortcut-ctrl-hold"
        enabled={settings.ctrlHoldToTalk.enabled ?? true}
        onChange={setCtrlHold}
      />
      <PaneRows
        pane="keys"
        more={
          <>
            <MoreShortcuts {...access} />
            <OtherWaysToStart {...access} />
          </>
        }
      />
    </>
  );
}

/** Caps Lock, unless another key was set in its place. */
function SecondAgentKeyRow({ settings }: Pick<SettingsAccess, 'settings'>) {
  const t = useTranslate();
  const noCapsUndo = usePlatformCapabilities().missing('caps-lock-undo');
  const { agentHotkeyAlt, agentKeyMode, agentOffWithoutHelper } = settings;
  const isCapsLock = !agentHotkeyAlt || agentHotkeyAlt === 'capslock';

  function description(): string {
    if (agentOffWithoutHelper && isCapsLock) return WAITS_FOR_BROWSER;
    if (agentKeyMode !== 'hold') return phrase('Press it, say what to do, press again to send.');
    if (!isCapsLock) return phrase('Hold it, say what to do, let go to send.');
    return noCapsUndo
      ? `${t('Hold Caps Lock, say what to do, let go to send.')} ${t(noCapsUndo)}`
      : phrase('Hold Caps Lock, say what to do, let go to send. Shift+Caps Lock still types capitals.');
  }

  return <HotkeyRow field="agentHotkeyAlt" description={description()} />;
}

function MoreShortcuts({ settings }: SettingsAccess) {
  const isHeld = settings.agentKeyMode === 'hold';
  return (
    <>
      <HotkeyRow
        field="agentHotkey"
        description={
          isHeld
            ? 'Talk to the agent: hold it and say what to do, or tap it once to talk hands-free.'
            : 'Press it, say what to do, press again to send.'
        }
      />
      <SettingRow of="agentKeyMode" />
      {settings.agentHotkey && <ShortcutTest expected={settings.agentHotkey} />}
      <HotkeyRow
        field="commandHotkey"
        description="Select text, press it and say what to change. The rewrite replaces the selection."
      />
      <HotkeyRow
        field="followUpHotkey"
        description={
          isHeld
            ? 'Hold it and say the next thing to the last run. It sends when you let go.'
            : "Say the next thing to the agent's last answer."
        }
      />
      <HotkeyRow
        field="clipboardHotkey"
        description={
          settings.transcriptClipboard
            ? "Everything you've dictated, newest first. Pick one to put it back."
            : 'This list is off in Settings → Delivery.'
        }
      />
      <InnerBlock name="ListeningShortcuts" />
      <HotkeyRow field="fixHotkey" description="Select text anywhere and press it to clean it up in place." />
      <HotkeyRow
        field="screenHotkey"
        description="Point at something on screen, press it, and ask what it is."
      />
    </>
  );
}

function OtherWaysToStart(access: SettingsAccess) {
  const { settings, saveSettings } = access;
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
      <SettingRow of="wakeSensitivity" />
      <SettingsSectionTitle title="MORE WAYS TO START" />
      <ToggleRow
        title={t('Hold “{key}” to dictate', handsFreeValues)}
        description={t(
          'Hold {key} for {seconds}s, talk, let go to type it. The typed letters are deleted in text fields.',
          handsFreeValues,
        )}
        enabled={handsFree.enabled}
        onChange={(enabled) => saveSettings({ longPressKey: { ...handsFree, enabled } })}
      />
      <ToggleRow
        title={t('Hold “{key}” to talk to the agent', agentValues)}
        description={t(
          settings.agentOffWithoutHelper
            ? WAITS_FOR_BROWSER
            : 'Hold {key}, say what to do, let go to send. The typed letters are deleted in text fields.',
          agentValues,
        )}
        enabled={agent.enabled}
        onChange={(enabled) => saveSettings({ agentLongPressKey: { ...agent, enabled } })}
      />
    </>
  );
}

// What the user's phone may do with this computer, and what it hears of it.
import { useId } from 'react';
import type { Settings } from '../../../../shared/settings/settings.ts';
import {
  AWAY_MINUTE_CHOICES,
  awayMinutes,
  type PhonePref,
  phonePref,
  telegramVoiceOn,
} from '../../../../shared/telegram/phone-settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Select } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { SettingsRow, ToggleRow } from '../../../kit/settings/settings-rows.tsx';

const PREFS: readonly { value: PhonePref; label: string }[] = [
  { value: 'always', label: phrase('Always') },
  { value: 'away', label: phrase("Only when I'm away from the computer") },
  { value: 'never', label: phrase('Never') },
];

export function TelegramAgentSettings({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const { data: view } = useBridgeData(() => dorvane.integrations.status(), {
    follow: dorvane.integrations.onChanged,
  });
  const link = view?.services.find(({ id }) => id === 'telegram');
  const isOn = settings.telegramAgent !== false;
  return (
    <>
      <ToggleRow
        title="Do tasks I send on Telegram"
        description={`${t(
          'Message your Dorvane bot on Telegram from your phone — text, a voice note, a photo or a file — and your computer does the task and reports back in the chat. Your computer has to be on.',
        )} ${t(linkLine(link, isOn), { account: link?.account ?? '' })}`}
        enabled={isOn}
        onChange={(telegramAgent) => saveSettings({ telegramAgent })}
      />
      {view && !view.local && <HostedSwitches {...{ settings, saveSettings }} />}
      <ToggleRow
        title="Voice notes in Telegram"
        description="The bot answers with a voice note as well as the text, in the agent's voice and the reply's language. Until you change it, this follows whether the agent replies with sound."
        enabled={showsVoice(settings)}
        onChange={(telegramVoice) => saveSettings({ telegramVoice })}
      />
      <TellMe {...{ settings, saveSettings }} />
    </>
  );
}

function linkLine(link: { connected: boolean; account: string | null } | undefined, isOn: boolean): string {
  if (!link?.connected) return phrase('Not linked. Connect Telegram on the Integrations page first.');
  if (!isOn)
    return phrase('Linked, but switched off. Messages wait until you ask the agent to check Telegram.');
  return link.account
    ? phrase('Linked to {account}. Tasks you send there run on this computer.')
    : phrase('Linked. Tasks you send there run on this computer.');
}

function showsVoice({ telegramVoice, agentVoice }: Settings): boolean {
  return telegramVoiceOn({ telegramVoice, agentVoice });
}

/** These reach the computer through a service on the internet. */
function HostedSwitches({ settings, saveSettings }: Pick<SettingsAccess, 'settings' | 'saveSettings'>) {
  const t = useTranslate();
  return (
    <>
      <ToggleRow
        title="Let my workspace's agents run on this computer"
        description="When someone in your company gives a task to an agent assigned to this computer, it runs here, on the bar, where you can watch and stop it. Off: only your own tasks run here."
        enabled={settings.allowWorkspaceAgents === true}
        onChange={(allowWorkspaceAgents) => saveSettings({ allowWorkspaceAgents })}
      />
      <ToggleRow
        title="Answer me while this computer is off"
        description={`${t(
          "Ask the bot about your memory, notes and recent chats, or to remind you at a time, even when this computer is off. Jobs that need the computer wait and run by themselves when it's back on, or at the time you ask.",
        )} ${t(
          "To do this, an encrypted copy of your confirmed memory (never anything marked sensitive), your notes and recent Ask chats is kept on Dorvane's server. Switching this off deletes it.",
        )}`}
        enabled={settings.awayAnswers === true}
        onChange={(awayAnswers) => saveSettings({ awayAnswers })}
      />
    </>
  );
}

function TellMe({ settings, saveSettings }: Pick<SettingsAccess, 'settings' | 'saveSettings'>) {
  const t = useTranslate();
  const name = useId();
  const chosen = phonePref(settings);
  return (
    <SettingsRow
      title="Tell me on Telegram"
      description="When a task you started on this computer finishes, needs your OK, asks you something or fails. Approve or deny from the chat and it happens here. Tasks you send from Telegram always report back there."
    >
      <Stack gap={2} role="radiogroup" aria-label={t('Tell me on Telegram')}>
        {PREFS.map(({ value, label }) => (
          <label key={value}>
            <input
              type="radio"
              name={name}
              checked={value === chosen}
              onChange={() => saveSettings({ phoneNotify: value })}
            />{' '}
            {t(label)}
          </label>
        ))}
      </Stack>
      {chosen === 'away' && (
        <Row gap={2}>
          <span>{t('Away means the screen is locked, or nothing touched for')}</span>
          <Select
            label={t('Away means the screen is locked, or nothing touched for')}
            hideLabel
            value={String(awayMinutes(settings))}
            options={AWAY_MINUTE_CHOICES.map((minutes) => ({
              value: String(minutes),
              label: t('{n} minutes', { n: minutes }),
            }))}
            onChange={(minutes) => saveSettings({ phoneAwayMinutes: Number(minutes) })}
          />
        </Row>
      )}
    </SettingsRow>
  );
}

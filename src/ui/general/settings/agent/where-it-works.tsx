// The agent's first section: its desktop, its use of the screen, and the apps it reaches for.
import { AGENT_MODES } from '../../../../shared/agent/safety/approval-levels.ts';
import {
  BROWSER_CHOICES,
  CALENDAR_CHOICES,
  CHAT_CHOICES,
  MAIL_CHOICES,
} from '../../../../shared/commands/default-apps.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { SettingRow } from '../../../kit/settings/pane-rows.tsx';
import {
  ChoiceRow,
  SettingsInfoRow,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { InnerBlock } from '../inner-blocks.tsx';

const COMMON_BROWSERS = ['', 'chrome', 'msedge', 'brave'];

function optionsOf<Id extends string>(choices: readonly { id: Id; label: string }[]) {
  return choices.map(({ id, label }) => ({ value: id, label }));
}

export function WhereItWorks(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  const hasScreen = useWhatWorks().noKeys === null;
  return (
    <>
      <SettingsSectionTitle title="WHERE IT WORKS" />
      {hasScreen ? (
        <SettingRow of="agentDesktop" />
      ) : (
        <SettingsInfoRow
          title="In your browser"
          description="There is no display here, so the agent works in the tabs of the browser that you connect."
        />
      )}
      <SettingRow of="agentNotify" />
      <ChoiceRow
        title="The agent's mode"
        description={AGENT_MODES.find(({ id }) => id === settings.agentMode)?.detail}
        value={settings.agentMode}
        options={optionsOf(AGENT_MODES)}
        onChange={(agentMode) => saveSettings({ agentMode })}
      />
      {hasScreen && <ScreenRows {...access} />}
      <InnerBlock name="CodingAgentPicker" />
      <DefaultAppRows {...access} />
    </>
  );
}

function ScreenRows(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  const neverAsks = settings.agentScreenPermission === 'always';
  return (
    <>
      <SettingRow of="agentBackground" />
      <ToggleRow
        title="Use my screen without asking"
        description="When a step needs your mouse and keyboard, Dorvane goes ahead instead of asking each time. It still waits for a pause in your typing, and Stop always ends it."
        enabled={neverAsks}
        onChange={(always) => saveSettings({ agentScreenPermission: always ? 'always' : 'ask' })}
      />
      {settings.agentBackground && !neverAsks && <SettingRow of="agentScreenWhenAway" />}
    </>
  );
}

function DefaultAppRows({ settings, saveSettings }: SettingsAccess) {
  const noBrowserChoice = usePlatformCapabilities().missing('browser-choice');
  // The welcome offers more browsers than this row. One that was chosen there still shows here.
  const browsers = BROWSER_CHOICES.filter(
    ({ id }) => COMMON_BROWSERS.includes(id) || id === settings.agentBrowser,
  );
  return (
    <>
      {noBrowserChoice ? (
        <SettingsInfoRow title="Browser the agent opens links in" description={noBrowserChoice} />
      ) : (
        <ChoiceRow
          title="Browser the agent opens links in"
          description="Pick the one the Dorvane extension is installed in."
          value={settings.agentBrowser}
          options={optionsOf(browsers)}
          onChange={(agentBrowser) => saveSettings({ agentBrowser })}
        />
      )}
      <ChoiceRow
        title="Your email"
        description="What “open my email” opens, and what the agent uses to send mail."
        value={settings.defaultMailApp ?? 'gmail'}
        options={optionsOf(MAIL_CHOICES)}
        onChange={(defaultMailApp) => saveSettings({ defaultMailApp })}
      />
      <ChoiceRow
        title="Your calendar"
        value={settings.defaultCalendarApp ?? 'google'}
        options={optionsOf(CALENDAR_CHOICES)}
        onChange={(defaultCalendarApp) => saveSettings({ defaultCalendarApp })}
      />
      <ChoiceRow
        title="Your chat app"
        description={
          settings.defaultChatApp
            ? undefined
            : 'You have not chosen one. Until you do, “My chat app” in a voice shortcut opens Slack.'
        }
        value={settings.defaultChatApp ?? ''}
        options={optionsOf(CHAT_CHOICES)}
        onChange={(defaultChatApp) => saveSettings({ defaultChatApp })}
      />
    </>
  );
}

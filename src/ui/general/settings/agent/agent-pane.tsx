// The first block of Settings > Agent.
import {
  SECURITY_LEVELS,
  securityLevel,
  securityPatch,
} from '../../../../shared/agent/safety/approval-levels.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import { ProviderRows } from '../../../agent/providers/provider-rows.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { PaneRows, SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsInfoRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { NOT_INSTALLED, useLaunchAtLogin } from '../appearance/launch-at-login.ts';
import { InnerBlock } from '../inner-blocks.tsx';
import { Note, PillChoice, PlainRow } from '../pane-parts.tsx';
import { HowHardItThinks, HowItTalks, PillsRow } from './how-it-answers.tsx';
import { RolePicker } from './role-picker.tsx';
import { WhereItWorks } from './where-it-works.tsx';

export function AgentSettingsPane(access: SettingsAccess) {
  return (
    <>
      <ProviderRows />
      <WhereItWorks {...access} />
      <WhenItAsks {...access} />
      <SettingsSectionTitle title="YOUR WORK" />
      <RolePicker value={access.settings.role} onChange={(role) => access.saveSettings({ role })} />
      <PaneRows
        pane="agent"
        more={
          <>
            <HowItTalks {...access} />
            <HowHardItThinks />
            <InnerBlock name="SavedLogins" />
            <InnerBlock name="MemorySettings" />
            <InnerBlock name="SongSettings" />
            <JobRows {...access} />
          </>
        }
      />
    </>
  );
}

function WhenItAsks({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const level = securityLevel(settings);
  return (
    <>
      <SettingsSectionTitle title="When it asks you first" />
      <PlainRow>
        <PillChoice
          label={t('When it asks you first')}
          value={level}
          choices={SECURITY_LEVELS}
          onChange={(chosen) => saveSettings(securityPatch(chosen))}
        />
        <p>{t(SECURITY_LEVELS.find(({ id }) => id === level)?.detail ?? '')}</p>
        <Note>
          {t(
            'When it asks, click, say yes or no, or press the agent’s key and then Y or X. Stop always works.',
          )}
        </Note>
        <Note>
          {t(
            'Tasks you send from Telegram, tasks Claude gives Dorvane and your scheduled tasks all follow this same setting. When one needs your OK, it asks you where you are: in Telegram for a Telegram task, on this screen otherwise (and in Telegram too, if it is linked).',
          )}
        </Note>
      </PlainRow>
      <PillsRow of="agentPlanSelection" />
    </>
  );
}

function JobRows({ settings }: Pick<SettingsAccess, 'settings'>) {
  const { store, missing } = usePlatformCapabilities();
  const isInstalled = useLaunchAtLogin(settings.launchAtLogin).status !== 'not installed';
  const noListener = missing('notification-listener');
  return (
    <>
      <SettingsSectionTitle title="JOBS" />
      {isInstalled ? (
        <SettingRow
          of="backgroundWorker"
          detail={
            store
              ? phrase(
                  "Starts at login so a waiting job can wake while you're elsewhere. Installed from the Microsoft Store, it opens its window at login; close it and jobs keep running.",
                )
              : undefined
          }
        />
      ) : (
        <SettingsInfoRow title={SETTING_RECORDS.backgroundWorker.label} description={NOT_INSTALLED} />
      )}
      {noListener ? (
        <SettingsInfoRow title="Watch notifications" description={noListener} />
      ) : (
        <SettingRow of="watchNotifications" />
      )}
    </>
  );
}

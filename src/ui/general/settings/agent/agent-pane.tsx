// The first block of Settings > Agent.
import {
  SECURITY_LEVELS,
  securityLevel,
  securityPatch,
} from '../../../../shared/agent/safety/approval-levels.ts';
import { ProviderRows } from '../../../agent/providers/provider-rows.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import {
  MoreSettingsFold,
  SettingsInfoRow,
  SettingsRow,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { InnerBlock } from '../inner-blocks.tsx';
import { Note, PillChoice, PlainRow } from '../pane-parts.tsx';
import { HowHardItThinks, HowItTalks } from './how-it-answers.tsx';
import { RolePicker } from './role-picker.tsx';
import { WhereItWorks } from './where-it-works.tsx';

const PLAN_CHOICES = [
  { id: 'ask', label: phrase('Ask each time') },
  { id: 'auto', label: phrase('Choose automatically') },
] as const;

export function AgentSettingsPane(access: SettingsAccess) {
  return (
    <>
      <ProviderRows />
      <WhereItWorks {...access} />
      <WhenItAsks {...access} />
      <SettingsSectionTitle title="YOUR WORK" />
      <RolePicker value={access.settings.role} onChange={(role) => access.saveSettings({ role })} />
      <MoreSettingsFold>
        <HowItTalks {...access} />
        <HowHardItThinks {...access} />
        <InnerBlock name="SavedLogins" />
        <InnerBlock name="MemorySettings" />
        <InnerBlock name="SongSettings" />
        <JobRows {...access} />
      </MoreSettingsFold>
    </>
  );
}

function WhenItAsks({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const level = securityLevel(settings);
  return (
    <>
      <SettingsSectionTitle title="WHEN IT ASKS YOU FIRST" />
      <PlainRow>
        <PillChoice
          label={t('WHEN IT ASKS YOU FIRST')}
          value={level}
          choices={SECURITY_LEVELS}
          onChange={(chosen) => saveSettings(securityPatch(chosen))}
        />
        <p>{t(SECURITY_LEVELS.find(({ id }) => id === level)?.detail ?? '')}</p>
        <Note>{t('When it asks, press Y to allow or X to refuse. Stop always works.')}</Note>
        <Note>
          {t(
            'Tasks you send from Telegram, tasks Claude gives Dorvane and your scheduled tasks all follow this same setting. When one needs your OK, it asks you where you are: in Telegram for a Telegram task, on this screen otherwise (and in Telegram too, if it is linked).',
          )}
        </Note>
      </PlainRow>
      <SettingsRow
        title="Plan selection"
        description="When a task needs a plan, Dorvane picks the one that fits, or asks you each time."
        control={
          <PillChoice
            label={t('Plan selection')}
            value={settings.agentPlanSelection ?? 'ask'}
            choices={PLAN_CHOICES}
            onChange={(agentPlanSelection) => saveSettings({ agentPlanSelection })}
          />
        }
      />
    </>
  );
}

function JobRows({ settings, saveSettings }: SettingsAccess) {
  const { store, missing } = usePlatformCapabilities();
  const noListener = missing('notification-listener');
  return (
    <>
      <SettingsSectionTitle title="JOBS" />
      <ToggleRow
        title="Keep jobs running in the background"
        description={
          store
            ? "Starts at login so a waiting job can wake while you're elsewhere. Installed from the Microsoft Store, it opens its window at login; close it and jobs keep running."
            : "Starts at login with no window, so a waiting job can wake while you're elsewhere."
        }
        enabled={settings.backgroundWorker}
        onChange={(backgroundWorker) => saveSettings({ backgroundWorker })}
      />
      {noListener ? (
        <SettingsInfoRow title="Watch notifications" description={noListener} />
      ) : (
        <ToggleRow
          title="Watch Windows notifications"
          description="Lets a job wake on a message or email notification. App names and titles stay on this computer."
          enabled={settings.watchNotifications}
          onChange={(watchNotifications) => saveSettings({ watchNotifications })}
        />
      )}
    </>
  );
}

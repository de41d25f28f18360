// Settings > Voice & languages.
import { ProviderRow } from '../../../agent/providers/provider-rows.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { SettingsInfoRow, SettingsSectionTitle, SliderRow } from '../../../kit/settings/settings-rows.tsx';
import { InnerBlock } from '../inner-blocks.tsx';
import { DictationLanguages } from './dictation-languages.tsx';
import { OfflineModelSettings } from './offline-model.tsx';

export function VoicePane(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  return (
    <>
      <ProviderRow kind="speech" />
      <SettingsSectionTitle title="WHAT YOU SPEAK" />
      <DictationLanguages {...access} />
      <PaneRows
        pane="voice-and-languages"
        more={
          <>
            <SettingsSectionTitle title="HOW IT LISTENS" />
            <SettingsInfoRow
              title="Transcribe while I talk"
              description="Long dictations are transcribed in pieces as you speak, so only the last few seconds are left when you stop."
            />
            <SliderRow
              title="Auto-stop after silence"
              description="When you call the agent by “Hey Dorvane” or a button, this much quiet ends what you say."
              value={settings.autoStopSilenceMs}
              onChange={(autoStopSilenceMs) => saveSettings({ autoStopSilenceMs })}
            />
            <OfflineModelSettings {...access} />
            <InnerBlock name="AgentVoiceSettings" />
          </>
        }
      />
    </>
  );
}

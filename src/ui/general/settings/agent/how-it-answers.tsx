// How the agent talks and how hard it thinks.
import { patchOf, SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import { useSettings, type SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingsRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice, PlainRow } from '../pane-parts.tsx';

const ANSWER_PLACES = [
  { id: 'card', label: phrase('Only on the card') },
  { id: 'file', label: phrase('Save a file too') },
] as const;

type PillSetting = 'agentPlanSelection' | 'agentManner' | 'agentLength' | 'agentThinking';

function Pills({ of }: { of: PillSetting }) {
  const t = useTranslate();
  const { settings, saveSettings } = useSettings();
  const { label, options } = SETTING_RECORDS[of];
  return (
    <PillChoice
      label={t(label)}
      value={settings[of]}
      choices={options.map((option) => ({ id: option.value, label: option.label }))}
      onChange={(chosen) => saveSettings(patchOf(of, chosen))}
    />
  );
}

/** A setting in a row of its own. */
export function PillsRow({ of }: { of: PillSetting }) {
  const { label, detail } = SETTING_RECORDS[of];
  return <SettingsRow title={label} description={detail} control={<Pills of={of} />} />;
}

/** A choice under a heading of its own, with what the chosen one means. */
function ExplainedChoice({ of }: { of: PillSetting }) {
  const t = useTranslate();
  const { settings } = useSettings();
  const { label, detail = '', options } = SETTING_RECORDS[of];
  return (
    <>
      <SettingsSectionTitle title={label} />
      <PlainRow>
        <Pills of={of} />
        <Note>
          {t(options.find(({ value }) => value === settings[of])?.detail ?? '')} {t(detail)}
        </Note>
      </PlainRow>
    </>
  );
}

export function HowItTalks({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  return (
    <>
      <ExplainedChoice of="agentManner" />
      <PillsRow of="agentLength" />
      <SettingsRow
        title="Keep written answers as files"
        description="On, anything longer than a sentence or two is also saved as Markdown."
        control={
          <PillChoice
            label={t('Keep written answers as files')}
            value={settings.agentReportFile ? 'file' : 'card'}
            choices={ANSWER_PLACES}
            onChange={(place) => saveSettings({ agentReportFile: place === 'file' })}
          />
        }
      />
    </>
  );
}

export function HowHardItThinks() {
  return <ExplainedChoice of="agentThinking" />;
}

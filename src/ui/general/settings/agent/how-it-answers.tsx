// How the agent talks and how hard it thinks.
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingsRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice, PlainRow } from '../pane-parts.tsx';

const mannerChoices = [
  {
    id: 'warm',
    label: phrase('Warm'),
    detail: phrase('Friendly and encouraging, like a colleague who is pleased it worked.'),
  },
  { id: 'plain', label: phrase('Plain'), detail: phrase('Neutral and factual. It tells you what happened.') },
  {
    id: 'brisk',
    label: phrase('Brisk'),
    detail: phrase('Curt. No greeting, no sign-off, no restating the question.'),
  },
] as const;

const thinkingChoices = [
  {
    id: 'off',
    label: phrase('Off'),
    detail: phrase('Fastest and cheapest. It answers by reflex on every turn. Best if your tasks are short.'),
  },
  {
    id: 'smart',
    label: phrase('Smart'),
    detail: phrase(
      'It thinks only when the answer depends on it: planning a job with several steps, after something fails, when a page is not what it expected, and before anything it has to ask you about.',
    ),
  },
  {
    id: 'always',
    label: phrase('Always'),
    detail: phrase(
      'It thinks before every turn. Slower and dearer on simple tasks — reasoning is billed like writing.',
    ),
  },
] as const;

const LENGTHS = [
  { id: 'full', label: phrase('The whole account') },
  { id: 'short', label: phrase('A sentence or two') },
] as const;

const ANSWER_PLACES = [
  { id: 'card', label: phrase('Only on the card') },
  { id: 'file', label: phrase('Save a file too') },
] as const;

export function HowItTalks({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  return (
    <>
      <SettingsSectionTitle title="HOW IT TALKS TO YOU" />
      <PlainRow>
        <PillChoice
          label={t('HOW IT TALKS TO YOU')}
          value={settings.agentManner}
          choices={mannerChoices}
          onChange={(agentManner) => saveSettings({ agentManner })}
        />
        <Note>
          {t(mannerChoices.find(({ id }) => id === settings.agentManner)?.detail ?? '')}{' '}
          {t('Tone only — it never softens a failure.')}
        </Note>
      </PlainRow>
      <SettingsRow
        title="How much it writes"
        description="Separate from how much it reads out."
        control={
          <PillChoice
            label={t('How much it writes')}
            value={settings.agentLength}
            choices={LENGTHS}
            onChange={(agentLength) => saveSettings({ agentLength })}
          />
        }
      />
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

export function HowHardItThinks({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  return (
    <>
      <SettingsSectionTitle title="HOW HARD IT THINKS" />
      <PlainRow>
        <PillChoice
          label={t('HOW HARD IT THINKS')}
          value={settings.agentThinking}
          choices={thinkingChoices}
          onChange={(agentThinking) => saveSettings({ agentThinking })}
        />
        <Note>{t(thinkingChoices.find(({ id }) => id === settings.agentThinking)?.detail ?? '')}</Note>
        <Note>{t('The agent only. Dictation and Fix never think first.')}</Note>
      </PlainRow>
    </>
  );
}

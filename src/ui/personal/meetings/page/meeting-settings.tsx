// Every setting of how meetings are recorded, written up and kept.
import { useState } from 'react';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { DICTATION_LANGUAGES } from '../../../../shared/language/languages.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { MeetSettings } from '../../../../shared/settings/blocks.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { OptionCard } from '../../../kit/controls/choices.tsx';
import { Select } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Grid, Row } from '../../../kit/layout/stack.tsx';
import { SettingsCard, SettingsRow, ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { SettingsTextField } from '../../../kit/settings/settings-fields.tsx';
import { MeetCaptureSettings } from './meet-capture-settings.tsx';
import { OwnVoice } from './own-voice.tsx';

const MAX_DAYS = 3650;

interface Choice<Value> {
  value: Value;
  label: string;
  detail: string;
}

const DETECTION: readonly Choice<MeetSettings['autoDetect']>[] = [
  {
    value: 'ask',
    label: phrase('Ask me'),
    detail: phrase('Offers to take notes. Records nothing until you press yes.'),
  },
  {
    value: 'on',
    label: phrase('Start recording'),
    detail: phrase('Skips the offer. Every call is recorded without being asked.'),
  },
  {
    value: 'off',
    label: phrase('Do nothing'),
    detail: phrase('Never offers to take notes. Meet mode starts only when you ask for it.'),
  },
];
const TIDYING: readonly Choice<MeetSettings['cleanup']>[] = [
  {
    value: 'deep',
    label: phrase('Deep — after the call'),
    detail: phrase(
      'Takes a minute or two on a long meeting, in the background. Fixes names, terms and punctuation. Never changes what anybody said.',
    ),
  },
  {
    value: 'instant',
    label: phrase('None'),
    detail: phrase('The transcript exactly as the recogniser produced it. Faster, rougher.'),
  },
];
const WRAP_LANGUAGES: readonly { value: MeetSettings['wrapLanguage']; label: string }[] = [
  { value: 'original', label: phrase('Keep the original') },
  { value: 'english', label: phrase('Translate to English') },
  { value: 'both', label: phrase('Both, side by side') },
];
const PLATFORM_NAMES = new Map([
  ['google_meet', 'Google Meet'],
  ['zoom', 'Zoom'],
  ['teams', 'Teams'],
]);

interface ChoicesProps<Value> {
  choices: readonly Choice<Value>[];
  value: Value;
  onChange: (value: Value) => void;
}

function Choices<Value extends string>({ choices, value: chosen, onChange }: ChoicesProps<Value>) {
  const t = useTranslate();
  return (
    <Grid>
      {choices.map(({ value, label, detail }) => (
        <OptionCard
          key={value}
          title={t(label)}
          description={t(detail)}
          selected={value === chosen}
          onSelect={() => onChange(value)}
        />
      ))}
    </Grid>
  );
}

export interface MeetSettingsProps {
  meet: MeetSettings;
  update: (change: Partial<MeetSettings>) => void;
}

function DetectionRows({ meet: { autoDetect, neverFor }, update }: MeetSettingsProps) {
  return (
    <>
      <SettingsRow
        title="When a call is detected"
        description="Nothing is ever recorded until one of these says so."
      >
        <Choices
          choices={DETECTION}
          value={autoDetect}
          onChange={(chosen) => update({ autoDetect: chosen })}
        />
      </SettingsRow>
      {neverFor.length > 0 && (
        <SettingsRow
          title="Never offered for"
          description="You said never for these. Press one to start being asked again."
          control={
            <Row>
              {neverFor.map((id) => (
                <Button
                  key={id}
                  size="sm"
                  onClick={() => update({ neverFor: neverFor.filter((other) => other !== id) })}
                >
                  {PLATFORM_NAMES.get(id) ?? id} ✕
                </Button>
              ))}
            </Row>
          }
        />
      )}
    </>
  );
}

function WriteUpRows({ meet, update }: MeetSettingsProps) {
  const t = useTranslate();
  const languages = DICTATION_LANGUAGES.map(({ code, label, native }) => ({
    value: code as string,
    label: t(label) === native ? native : `${t(label)} — ${native}`,
  }));
  return (
    <>
      <SettingsRow
        title="Meeting language"
        description="Detect is right for most calls and for any meeting with two languages in it. Pinning one is more accurate when you know which it is."
        control={
          <Select
            label={t('Meeting language')}
            hideLabel
            value={meet.language}
            options={[{ value: 'auto', label: t('Detect') }, ...languages]}
            onChange={(language) => update({ language })}
          />
        }
      />
      <SettingsRow
        title="Tidying the transcript"
        description="Runs once when the call ends, over the whole transcript at once — which is what lets a name said clearly at minute forty fix the mangled one at minute two."
      >
        <Choices choices={TIDYING} value={meet.cleanup} onChange={(cleanup) => update({ cleanup })} />
      </SettingsRow>
      <SettingsRow
        title="Language in the Wrap"
        description="A translation is a view, never a replacement — the meeting as it was held is always kept, and tasks and owners are always read out of the original, because names do not survive translation."
        control={
          <Select
            label={t('Language in the Wrap')}
            hideLabel
            value={meet.wrapLanguage}
            options={WRAP_LANGUAGES.map(({ value, label }) => ({ value, label: t(label) }))}
            onChange={(wrapLanguage) => update({ wrapLanguage })}
          />
        }
      />
    </>
  );
}

interface KeptMeetings {
  /** Undefined until they are known. */
  meetings?: readonly Meeting[];
}

/** A shorter time deletes meetings for good, so it holds only once the user has seen how many go. */
function RetentionRow({ meet: { retentionDays }, update, meetings }: MeetSettingsProps & KeptMeetings) {
  const t = useTranslate();
  const { ask, confirmation } = useConfirmation();
  const [timesAsked, setTimesAsked] = useState(0);

  function change(typed: string): void {
    const days = Math.max(0, Number(typed) || 0);
    const store = () => update({ retentionDays: days });
    if (days === 0 || (retentionDays > 0 && days >= retentionDays)) return store();
    const began = Date.now() - days * DAY_MS;
    const count = meetings?.filter(({ startedAt }) => Date.parse(startedAt) < began).length ?? 0;
    const question = t(
      'Delete every meeting for good once it is older than this? Days: {days}. Meetings that go at the next start: {count}.',
      { days, count },
    );
    ask(question, t('Delete them'), store);
    setTimesAsked(timesAsked + 1);
  }

  return (
    <SettingsRow
      title="Delete meetings after"
      description="Applied when the app starts. 0 keeps them until you delete them."
      control={
        <>
          <SettingsTextField
            // Until the answer, it shows what still holds.
            key={timesAsked}
            type="number"
            label={t('Days')}
            min={0}
            max={MAX_DAYS}
            disabled={!meetings}
            value={String(retentionDays)}
            onChange={change}
          />
          {confirmation}
        </>
      }
    />
  );
}

export function MeetingSettings({ meet, update, meetings }: MeetSettingsProps & KeptMeetings) {
  const t = useTranslate();
  const { selfName, headsUpText } = meet;
  const headsUp = headsUpText.replace('{name}', () => selfName || 'Someone');
  return (
    <SettingsCard>
      <DetectionRows meet={meet} update={update} />
      <MeetCaptureSettings meet={meet} update={update} />
      <WriteUpRows meet={meet} update={update} />
      <ToggleRow
        title="Tell the room"
        description={
          <>
            {t('Posts one line in the chat of a Google Meet:')}{' '}
            <bdi>{t('“{words}”', { words: headsUp })}</bdi>
          </>
        }
        enabled={meet.headsUp}
        onChange={(enabled) => update({ headsUp: enabled })}
      />
      <ToggleRow
        title="Keep the audio"
        description="Off by default. The transcript is what you need; the recording is the liability. What is not transcribed yet is kept, encrypted, until it is."
        enabled={meet.keepAudio}
        onChange={(keepAudio) => update({ keepAudio })}
      />
      <SettingsRow
        title="Your name in meetings"
        description="So the roster never has to guess which one is you."
        control={
          <SettingsTextField
            label={t('Your name in meetings')}
            hideLabel
            placeholder={t('Nora')}
            value={selfName}
            onChange={(name) => update({ selfName: name })}
          />
        }
      />
      <OwnVoice />
      <RetentionRow meet={meet} update={update} meetings={meetings} />
      <SettingsRow
        title={
          <Muted>
            {t(
              "Recording laws differ by country and by US state, and some require everyone's consent. Check what applies where you are before you record a call.",
            )}
          </Muted>
        }
      />
    </SettingsCard>
  );
}

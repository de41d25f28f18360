// The settings for the daily goal, tips, reminders and e-mails. They live with the progress, not in the settings.
import { useState } from 'react';
import { HOURS, type GrowPrefs } from '../../../shared/grow/notification-rules.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Select } from '../../kit/controls/fields.tsx';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Row } from '../../kit/layout/stack.tsx';
import { MoreSettingsFold, SettingsRow, ToggleRow } from '../../kit/settings/settings-rows.tsx';
import { DailyGoalPicker } from './goal/goal-options.tsx';
import { useGrowSnapshot, type SnapshotProps } from '../../kit/data/use-grow-snapshot.ts';

const HOUR_OPTIONS = HOURS.map((hour) => ({
  value: String(hour),
  label: `${String(hour).padStart(2, '0')}:00`,
}));
const PER_DAY_LABELS = [phrase('Once a day'), phrase('Up to twice a day'), phrase('Up to three times a day')];
const EMAIL_LINES = {
  usual: phrase('A welcome, a few tips in your first week, and a short summary of your week on Wednesdays.'),
  failed: phrase("That didn't save. Check your connection and try again."),
  hostedOnly: phrase('Emails need a hosted Dorvane service. This copy runs on your computer alone.'),
};

function EmailsRow({ snapshot, onChange }: SnapshotProps) {
  const [line, setLine] = useState<string>(EMAIL_LINES.usual);
  const isLocal = useIsLocal();

  async function save(on: boolean) {
    const answer = await dorvane.grow.setEmails(on).catch(() => null);
    if (answer) onChange(answer.snapshot);
    if (answer?.ok) setLine(EMAIL_LINES.usual);
    else setLine(answer?.hostedOnly ? EMAIL_LINES.hostedOnly : EMAIL_LINES.failed);
  }

  return (
    <ToggleRow
      title={phrase('Emails from Dorvane')}
      description={isLocal ? EMAIL_LINES.hostedOnly : line}
      enabled={snapshot.view.emails && !isLocal}
      disabled={isLocal}
      onChange={(on) => void save(on)}
    />
  );
}

function NotificationRows({ prefs, save }: { prefs: GrowPrefs; save: (patch: Partial<GrowPrefs>) => void }) {
  const t = useTranslate();
  const perDayOptions = PER_DAY_LABELS.map((label, index) => ({ value: String(index + 1), label: t(label) }));
  const numberSelect = (name: 'perDay' | 'quietFrom' | 'quietTo', label: string, options = HOUR_OPTIONS) => (
    <Select
      hideLabel
      label={label}
      options={options}
      value={String(prefs[name])}
      disabled={!prefs.tips}
      onChange={(value) => save({ [name]: Number(value) })}
    />
  );
  return (
    <>
      <SettingsRow
        title="How many notifications"
        description="Never closer than three hours apart."
        control={numberSelect('perDay', t('How many notifications'), perDayOptions)}
      />
      <SettingsRow
        title="Quiet hours"
        description="No tips or streak reminders between these times. Reminders and alarms that you set still come."
        control={
          <Row dir="ltr" align="center">
            {numberSelect('quietFrom', t('From'))}–{numberSelect('quietTo', t('Until'))}
          </Row>
        }
      />
      <ToggleRow
        title={phrase('Streak reminder')}
        description={phrase("In the evening, if you haven't used Dorvane that day and have a streak going.")}
        enabled={prefs.streakReminder && prefs.tips}
        disabled={!prefs.tips}
        onChange={(streakReminder) => save({ streakReminder })}
      />
    </>
  );
}

export function GrowSettings() {
  const [snapshot, setSnapshot] = useGrowSnapshot();
  if (!snapshot) return null;
  const save = (patch: Partial<GrowPrefs>) => void dorvane.grow.setPrefs(patch).then(setSnapshot, () => {});
  return (
    <>
      <SettingsRow
        title="Daily goal"
        description="XP a day. Reach it and a chest opens. Changing it counts from today."
      >
        <DailyGoalPicker goal={snapshot.view.play.goal.id} onChange={setSnapshot} />
      </SettingsRow>
      <ToggleRow
        title={phrase('Daily tips and reminders')}
        description={phrase(
          "One short tip a day about something you haven't tried, as a notification and on Home, plus a reminder when your streak is about to end.",
        )}
        enabled={snapshot.prefs.tips}
        onChange={(tips) => save({ tips })}
      />
      {snapshot.signedIn && <EmailsRow snapshot={snapshot} onChange={setSnapshot} />}
      <MoreSettingsFold>
        <NotificationRows prefs={snapshot.prefs} save={save} />
      </MoreSettingsFold>
    </>
  );
}

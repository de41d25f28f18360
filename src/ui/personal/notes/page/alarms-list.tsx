// The alarms, changed in place. Every change is answered with the new list.
import { X } from 'lucide-react';
import { useState } from 'react';
import { calendarDistance, shortDate } from '../../../../shared/notes/due-text.ts';
import type { AlarmInput, AlarmView } from '../../../../shared/notes/reminder.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { isOneOf } from '../../../../shared/basics/records.ts';
import { hourMinute } from '../../../../shared/basics/time.ts';
import { REPEATS } from '../../../../shared/notes/repeat.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { Select, TextField } from '../../../kit/controls/fields.tsx';
import { TimeField } from '../../../kit/controls/time-field.tsx';
import { deleteWithUndo } from '../../../kit/controls/deletions.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useDraft } from '../../../kit/data/use-draft.ts';
import { useToday } from '../../../kit/data/use-timers.ts';
import { useCanSay } from '../../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { movedTo, nextTimeAt } from './alarm-times.ts';
import styles from './notes.module.css';

const FOLLOW_MS = 20_000;
const FIRST_TIME = '07:00';

const alarmRepeatChoices = [
  { value: 'none', label: phrase('Once') },
  { value: 'daily', label: phrase('Every day') },
  { value: 'weekdays', label: phrase('Weekdays') },
  { value: 'weekly', label: phrase('Every week') },
] as const;
/** Offered only for an alarm that was set so by voice. */
const spokenRepeatChoices = [
  { value: 'fortnightly', label: phrase('Every two weeks') },
  { value: 'monthly', label: phrase('Every month') },
] as const;

interface AlarmRowProps {
  alarm: AlarmView;
  onChange: (patch: AlarmInput) => void;
  onCancel: () => void;
}

function AlarmRow({ alarm, onChange, onCancel }: AlarmRowProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const shown = hourMinute(alarm.nextAt);
  const [time, setTime] = useDraft(shown);
  const [label, setLabel] = useDraft(alarm.label);
  const near = [phrase('Today'), phrase('Tomorrow')][calendarDistance(alarm.nextAt)];
  const choices = [
    ...alarmRepeatChoices,
    ...spokenRepeatChoices.filter(({ value }) => value === alarm.repeat),
  ];

  function saveTime(): void {
    const dueAt = time === shown ? null : movedTo(alarm, time);
    if (dueAt !== null) onChange({ dueAt });
    else setTime(shown);
  }

  return (
    <li className={styles.alarm}>
      <Row justify="space-between" className={styles.alarmHead}>
        <Row>
          <TimeField label={t('Time')} hideLabel value={time} onChange={setTime} onLeave={saveTime} />
          <span>{near ? t(near) : shortDate(alarm.nextAt, code)}</span>
          {alarm.snoozed && <Badge tone="warning">{t('Snoozed')}</Badge>}
        </Row>
        <IconButton quiet label={t('Cancel alarm')} onClick={onCancel}>
          <X size={16} aria-hidden />
        </IconButton>
      </Row>
      <div className={styles.alarmFields}>
        <TextField
          label={t('Name')}
          hideLabel
          placeholder={t('Alarm')}
          value={label}
          onChange={setLabel}
          onBlur={() => label.trim() !== alarm.label && onChange({ label: label.trim() })}
        />
        <Select
          label={t('Repeat')}
          hideLabel
          value={alarm.repeat}
          options={choices.map((choice) => ({ ...choice, label: t(choice.label) }))}
          onChange={(repeat) => isOneOf(repeat, REPEATS) && onChange({ repeat })}
        />
      </div>
    </li>
  );
}

export function AlarmsList() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const canSay = useCanSay();
  useToday();
  const alarms = useBridgeData(() => dorvane.alarms.list(), {
    onFocus: true,
    everyMs: FOLLOW_MS,
    // A note that says "wake me up at 7" has set one.
    reloadOn: (reload) => dorvane.notes.onChange(() => reload()),
    area: 'alarms',
  });
  const [newTime, setNewTime] = useState(FIRST_TIME);
  /** The last time asked for, if there was such an alarm already. */
  const [takenTime, setTakenTime] = useState<string>();
  const change = useAction(async (work: () => Promise<AlarmView[]>) => {
    try {
      alarms.set(await work());
    } catch (error) {
      alarms.reload();
      throw error;
    }
  });

  function add(): void {
    const dueAt = nextTimeAt(newTime);
    if (dueAt === null) return;
    change.run(async () => {
      const known = alarms.data?.length;
      const list = await dorvane.alarms.add({ label: '', dueAt, repeat: 'none' });
      setTakenTime(list.length === known ? newTime : undefined);
      return list;
    });
  }

  return (
    <Section title={t('Alarms')}>
      <Card>
        <Stack>
          {alarms.data?.length === 0 && (
            <Muted>
              {t(canSay ? 'No alarms. Say “wake me up at 7” or “alarm in 10 minutes”.' : 'No alarms.')}
            </Muted>
          )}
          <ul className={styles.alarms}>
            {alarms.data?.map((alarm) => (
              <AlarmRow
                key={alarm.id}
                alarm={alarm}
                onChange={(patch) => change.run(() => dorvane.alarms.update(alarm.id, patch))}
                onCancel={() =>
                  deleteWithUndo({
                    id: alarm.id,
                    name: alarm.label || timeOfDay(alarm.nextAt, code),
                    remove: async () => alarms.set(await dorvane.alarms.cancel(alarm.id)),
                    onUndone: alarms.reload,
                  })
                }
              />
            ))}
          </ul>
          <Row>
            <TimeField label={t('New alarm time')} hideLabel value={newTime} onChange={setNewTime} />
            <Button disabled={change.busy} onClick={add}>
              {t('Add alarm')}
            </Button>
          </Row>
          {takenTime === newTime && (
            <Muted role="status">{t('There is an alarm at that time already.')}</Muted>
          )}
          {change.error && <Notice tone="danger">{t("That didn't work. Try again.")}</Notice>}
        </Stack>
      </Card>
    </Section>
  );
}

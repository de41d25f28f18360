// Makes or changes an agent routine.
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import {
  type AgentRoutine,
  DEFAULT_SCHEDULE_TIME,
  MIN_INSTRUCTION_CHARS,
  ROUTINE_APPS,
  type RoutineDraft,
  TAIL_SLOT,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { ToggleSwitch } from '../../../kit/controls/choices.tsx';
import { Select, TextArea } from '../../../kit/controls/fields.tsx';
import { TimeField } from '../../../kit/controls/time-field.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { type Editing, useDraftForm } from '../editing.ts';
import { EditorCard } from '../editor-card.tsx';
import styles from '../voice-shortcuts.module.css';
import { agentRoutineExamples } from './examples.ts';
import { SCHEDULE_CHOICES, scheduleChoice, scheduleFor, shortDayNames } from './schedule-choices.ts';

interface AgentRoutineEditorProps {
  editing: Editing<RoutineDraft>;
  onSaved: (routines: AgentRoutine[]) => void;
  onCancel: () => void;
}

function toggled<Item>(list: readonly Item[], item: Item): Item[] {
  return list.includes(item) ? list.filter((other) => other !== item) : [...list, item];
}

function ScheduleFields({
  schedule,
  onChange,
}: {
  schedule: Schedule | null;
  onChange: (schedule: Schedule | null) => void;
}) {
  const t = useTranslate();
  const choice = scheduleChoice(schedule);
  const days = schedule?.days ?? [];
  return (
    <Stack gap={2}>
      <Row align="end">
        <Select
          label={t('Also run it on a schedule')}
          options={SCHEDULE_CHOICES.map(({ value, label }) => ({ value, label: t(label) }))}
          value={choice}
          onChange={(chosen) => onChange(scheduleFor(chosen, schedule))}
        />
        {choice !== 'none' && (
          <TimeField
            hideLabel
            label={t('Time')}
            value={schedule?.time ?? DEFAULT_SCHEDULE_TIME}
            onChange={(time) => onChange(scheduleFor(choice, { time, days }))}
          />
        )}
      </Row>
      {choice === 'weekly' && (
        <Row>
          {shortDayNames.map((name, day) => (
            <Chip
              key={name}
              selected={days.includes(day)}
              onClick={() => onChange(scheduleFor(choice, { ...schedule, days: toggled(days, day) }))}
            >
              {t(name)}
            </Chip>
          ))}
        </Row>
      )}
      {choice !== 'none' && (
        <p className={styles.hint}>{t('Scheduled runs are also listed on the Scheduled page.')}</p>
      )}
    </Stack>
  );
}

export function AgentRoutineEditor({ editing, onSaved, onCancel }: AgentRoutineEditorProps) {
  const t = useTranslate();
  const { id } = editing;
  const form = useDraftForm(
    editing.draft,
    (draft) =>
      id ? dorvane.voiceShortcuts.routines.edit(id, draft) : dorvane.voiceShortcuts.routines.add(draft),
    ({ routines }) => onSaved(routines),
  );
  const { instruction, apps, askFirst, schedule } = form.draft;
  const askLabel = t('Ask me before it sends anything');
  const texts = {
    heading: id ? t('Edit agent routine') : t('New agent routine'),
    examplePhrase: t("e.g. send today's summary"),
    footnote: t('Runs through the agent, with its tools and your settings.'),
    add: t('Add routine'),
  };
  return (
    <EditorCard
      form={form}
      texts={texts}
      examples={agentRoutineExamples}
      isComplete={instruction.trim().length >= MIN_INSTRUCTION_CHARS}
      onCancel={id ? onCancel : undefined}
    >
      <TextArea
        label={t('What should the agent do?')}
        placeholder={t("Say it the way you'd ask a colleague — e.g. send today's summary to #team on Slack.")}
        hint={t('{slot} is whatever you say after the phrase.', { slot: TAIL_SLOT })}
        value={instruction}
        onChange={(text) => form.change({ instruction: text })}
      />
      <Stack gap={2} role="group" aria-label={t('Apps it should use')}>
        <p className={styles.label}>{t('Apps it should use')}</p>
        <Row>
          {ROUTINE_APPS.map((app) => (
            <Chip
              key={app}
              selected={apps.includes(app)}
              onClick={() => form.change({ apps: toggled(apps, app) })}
            >
              {t(app)}
            </Chip>
          ))}
        </Row>
        <p className={styles.hint}>{t('None chosen: it uses whatever the job needs.')}</p>
      </Stack>
      <Row gap={3}>
        <ToggleSwitch
          on={askFirst}
          label={askLabel}
          title={askLabel}
          onChange={() => form.change({ askFirst: !askFirst })}
        />
        <div className={styles.grow}>
          <p className={styles.label}>{askLabel}</p>
          <p className={styles.hint}>
            {t('It shows you the message or change first, and waits for your yes.')}
          </p>
        </div>
      </Row>
      <ScheduleFields schedule={schedule} onChange={(chosen) => form.change({ schedule: chosen })} />
    </EditorCard>
  );
}

// The fields of one step, by its kind.
import { type KeyboardEvent, useState } from 'react';
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import {
  APP_SLOT_LABELS,
  APP_SLOTS,
  type AppSlot,
  appSlotOf,
  defaultAppLabel,
} from '../../../../shared/commands/default-apps.ts';
import {
  DEFAULT_WAIT_MS,
  MAX_REPEAT,
  MAX_WAIT_MS,
  TAIL_SLOT,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { Select, TextArea, TextField } from '../../../kit/controls/fields.tsx';
import { ShortcutKeys } from '../../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import shared from '../voice-shortcuts.module.css';
import { comboFromKeyEvent } from './key-combos.ts';
import styles from './steps.module.css';
import type { StepSurroundings } from './steps.ts';

export const COMMON_APPS_LIST = 'dorvane-common-apps';

interface StepEditorProps {
  step: ActionStep;
  surroundings: StepSurroundings;
  onChange: (step: ActionStep) => void;
}

function KeyComboRecorder({ combo, onChange }: { combo: string; onChange: (combo: string) => void }) {
  const t = useTranslate();
  const [recording, setRecording] = useState(false);

  function record(event: KeyboardEvent) {
    if (!recording) return;
    event.preventDefault();
    event.stopPropagation();
    const pressed = comboFromKeyEvent(event);
    if (!pressed) return;
    onChange(pressed);
    setRecording(false);
  }

  const atRest = combo ? <ShortcutKeys combo={combo} /> : <bdi>{t('Click, then press the keys')}</bdi>;
  return (
    <Button
      dir="ltr"
      className={styles.recorder}
      aria-pressed={recording}
      onClick={() => setRecording(true)}
      onBlur={() => setRecording(false)}
      onKeyDown={record}
    >
      {recording ? <bdi>{t('Press the keys…')}</bdi> : atRest}
    </Button>
  );
}

/** What is no number counts as the least. */
function NumberField(props: {
  label: string;
  value: number;
  min: number;
  max: number;
  step?: number;
  onChange: (value: number) => void;
}) {
  const { value, onChange, ...limits } = props;
  const hold = (typed: string) => onChange(clamp(Math.round(Number(typed)) || 0, props.min, props.max));
  return (
    <TextField
      hideLabel
      type="number"
      dir="ltr"
      className={styles.number}
      value={String(value)}
      onChange={hold}
      {...limits}
    />
  );
}

function AppFields({ step, surroundings, onChange }: StepEditorProps) {
  const t = useTranslate();
  const chosen = appSlotOf(step.target);
  const nameOf = (slot: AppSlot, between: string) =>
    `${t(APP_SLOT_LABELS[slot])} ${between} ${defaultAppLabel(slot, surroundings.settings)}`;
  return (
    <Stack gap={2}>
      <TextField
        hideLabel
        label={t('Open app')}
        list={COMMON_APPS_LIST}
        placeholder={chosen ? nameOf(chosen, '—') : t('App name — e.g. Notepad')}
        value={chosen ? '' : (step.target ?? '')}
        onChange={(target) => onChange({ ...step, target })}
      />
      <Row>
        <span className={shared.hint}>{t('Or your default:')}</span>
        {APP_SLOTS.map((slot) => (
          <Chip key={slot} selected={slot === chosen} onClick={() => onChange({ ...step, target: slot })}>
            {nameOf(slot, '·')}
          </Chip>
        ))}
      </Row>
    </Stack>
  );
}

export function StepEditor(props: StepEditorProps) {
  const { step, surroundings } = props;
  const t = useTranslate();
  const change = (patch: Partial<ActionStep>) => props.onChange({ ...step, ...patch });
  switch (step.kind) {
    case 'launch':
    case 'focus':
      return <AppFields {...props} />;
    case 'url':
      return (
        <TextField
          hideLabel
          label={t('Open link')}
          dir="ltr"
          placeholder="https://"
          value={step.target ?? ''}
          onChange={(target) => change({ target })}
        />
      );
    case 'keys':
      return (
        <Row>
          <KeyComboRecorder combo={step.combo ?? ''} onChange={(combo) => change({ combo })} />
          <span className={shared.hint}>{t('times')}</span>
          <NumberField
            label={t('times')}
            min={1}
            max={MAX_REPEAT}
            value={step.repeat ?? 1}
            onChange={(repeat) => change({ repeat })}
          />
        </Row>
      );
    case 'text':
      return (
        <TextArea
          hideLabel
          label={t('Type text')}
          rows={2}
          placeholder={t('What to type. {slot} is what you said after the phrase.', { slot: TAIL_SLOT })}
          value={step.text ?? ''}
          onChange={(text) => change({ text })}
        />
      );
    case 'wait':
      return (
        <Row>
          <NumberField
            label={t('Wait')}
            min={0}
            max={MAX_WAIT_MS}
            step={100}
            value={step.ms ?? DEFAULT_WAIT_MS}
            onChange={(ms) => change({ ms })}
          />
          <span className={shared.hint}>{t('milliseconds, so the window before it can open')}</span>
        </Row>
      );
    case 'snippet': {
      const snippets = surroundings.snippets.map(({ id, triggerPhrase }) => ({
        value: id,
        label: triggerPhrase,
      }));
      const options = [{ value: '', label: t('Choose a snippet'), disabled: true }, ...snippets];
      const chosen = snippets.find(({ value }) => value === step.target)?.value ?? '';
      return (
        <Select
          hideLabel
          label={t('Type a snippet')}
          options={options}
          value={chosen}
          onChange={(target) => change({ target })}
        />
      );
    }
    default:
      return null;
  }
}

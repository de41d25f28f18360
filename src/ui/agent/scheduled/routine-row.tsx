// One routine: when it runs, how its last run went, and the controls that change it.
import { Play, Trash2 } from 'lucide-react';
import { useState } from 'react';
import {
  awaitsYes,
  isPast,
  type ListedRoutine,
  type RoutineChange,
} from '../../../shared/agent/routines/routine.ts';
import { describeSchedule } from '../../../shared/agent/routines/schedule.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { inOneLine } from '../../../shared/markdown/plain-text.ts';
import { ApprovalModeSelect } from '../agent-page/approval-mode-select.tsx';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../kit/controls/choices.tsx';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { TextArea } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { LocalTime } from './local-time.tsx';
import { useRoutineNow } from './routine-now.ts';
import { RunHistory } from './run-history.tsx';
import styles from './scheduled.module.css';

const EDITOR_ROWS = 8;

interface RoutineRowProps {
  routine: ListedRoutine;
  editing: boolean;
  onEditing: (editing: boolean) => void;
  onChange: (change: Omit<RoutineChange, 'id'>) => void;
  onRun: () => void;
  onDelete: () => void;
}

interface InstructionEditorProps {
  instruction: string;
  onSave: (instruction: string) => void;
  onCancel: () => void;
}

function InstructionEditor({ instruction, onSave, onCancel }: InstructionEditorProps) {
  const t = useTranslate();
  const [text, setText] = useState(instruction);
  return (
    <Stack gap={2}>
      <TextArea
        label={t('Edit the instruction')}
        hideLabel
        autoFocus
        dir="auto"
        rows={EDITOR_ROWS}
        value={text}
        onChange={setText}
      />
      <Row gap={2}>
        <Button size="sm" variant="primary" disabled={!text.trim()} onClick={() => onSave(text)}>
          {t('Save')}
        </Button>
        <Button size="sm" onClick={onCancel}>
          {t('Cancel')}
        </Button>
      </Row>
    </Stack>
  );
}

function Standing({ routine }: { routine: ListedRoutine }) {
  const t = useTranslate();
  const { name, schedule, unattended, enabled, nextRunAt } = routine;
  const { lastRunAt, lastOk, lastResult, lastClosing, history } = routine;
  const isOver = isPast(routine);
  const rightNow = useRoutineNow(routine);
  return (
    <div className={styles.standing}>
      <strong>
        <Words text={name} />
      </strong>
      <p className={styles.line}>
        <bdi>
          {describeSchedule(schedule, t)}
          {unattended && enabled && nextRunAt !== undefined && ` · ${t('runs by itself')}`}
          {isOver && ` · ${t('its time is past, so it will not run again')}`}
          {rightNow && ` · ${rightNow}`}
          {enabled && nextRunAt !== undefined && !rightNow && (
            <>
              {` · ${t('next')} `}
              <LocalTime at={nextRunAt} />
            </>
          )}
        </bdi>
      </p>
      {awaitsYes(routine) && (
        <p className={styles.lastRun}>{t('You have not said yes to it yet. Switch it on, and it runs.')}</p>
      )}
      {lastRunAt && (
        <p className={styles.lastRun} data-failed={!lastOk && !history?.[0]?.endedAs}>
          {t('Last run')} <LocalTime at={lastRunAt} />
          {' — '}
          <Words
            text={
              inOneLine(runAnswer({ result: lastResult, closing: lastClosing }, t)) || t('no result recorded')
            }
          />
        </p>
      )}
    </div>
  );
}

export function RoutineRow({ routine, editing, onEditing, onChange, onRun, onDelete }: RoutineRowProps) {
  const t = useTranslate();
  const { name, instruction, enabled, approvalMode = null, running } = routine;
  return (
    <li className={styles.routine}>
      <div className={styles.head}>
        <Standing routine={routine} />
        <Row gap={2}>
          <Button size="sm" icon={Play} disabled={running} onClick={onRun}>
            {t('Run now')}
          </Button>
          <ToggleSwitch on={enabled} label={name} onChange={() => onChange({ enabled: !enabled })} />
          <IconButton label={t('Delete')} onClick={onDelete}>
            <Trash2 size={16} aria-hidden />
          </IconButton>
        </Row>
      </div>
      <div className={styles.approvals}>
        <ApprovalModeSelect value={approvalMode} onChange={(mode) => onChange({ approvalMode: mode })} />
      </div>
      <RunHistory routine={routine} />
      {editing ? (
        <InstructionEditor
          instruction={instruction}
          onSave={(text) => onChange({ instruction: text })}
          onCancel={() => onEditing(false)}
        />
      ) : (
        <>
          <div className={styles.instruction}>
            <Words as="p" text={instruction} />
            <CopyButton text={instruction} label="Copy the instruction" reveal />
          </div>
          <button type="button" className={styles.link} onClick={() => onEditing(true)}>
            {t('Edit the instruction')}
          </button>
        </>
      )}
    </li>
  );
}

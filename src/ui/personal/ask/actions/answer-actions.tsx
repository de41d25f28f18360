// What can be done with an answer, under it: the actions that fit it best, and a menu with the others.
import {
  Bell,
  Bot,
  CalendarPlus,
  FileText,
  ListChecks,
  type LucideIcon,
  Mail,
  NotebookPen,
} from 'lucide-react';
import { type FormEvent, useMemo, useState } from 'react';
import { ASK_ACTION_MESSAGES, type AskAction, type AskActionResult } from '../../../../shared/ask/actions.ts';
import { fittingActions } from '../../../../shared/ask/fitting-actions.ts';
import type { AskTurn } from '../../../../shared/ask/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { CopyAnswerButton } from '../answer/answer-text.tsx';
import { ActionResultLine } from './action-result-line.tsx';
import styles from './actions.module.css';
import { MoreActionsMenu } from './more-actions-menu.tsx';

const ACTIONS: Record<AskAction, { label: string; icon: LucideIcon }> = {
  note: { label: phrase('Save as a note'), icon: NotebookPen },
  todos: { label: phrase('Make tasks'), icon: ListChecks },
  reminder: { label: phrase('Remind me'), icon: Bell },
  email: { label: phrase('Email it'), icon: Mail },
  calendar: { label: phrase('Add to calendar'), icon: CalendarPlus },
  agent: { label: phrase('Ask Dorvane to do it'), icon: Bot },
  gdoc: { label: phrase('Save to Google Docs'), icon: FileText },
};

interface ActionInput {
  placeholder: string;
  submit: string;
  isRequired: boolean;
}

/** Those that first ask for one thing. */
const actionInputs: Partial<Record<AskAction, ActionInput>> = {
  reminder: {
    placeholder: phrase('When? For example: tomorrow at 9'),
    submit: phrase('Set reminder'),
    isRequired: true,
  },
  email: {
    placeholder: phrase('To whom? A name or an email address'),
    submit: phrase('Write the email'),
    isRequired: true,
  },
  calendar: {
    placeholder: phrase("When? Leave empty to use the answer's own date"),
    submit: phrase('Add to calendar'),
    isRequired: false,
  },
};

interface ActionFormProps {
  input: ActionInput;
  busy: boolean;
  value: string;
  onChange: (value: string) => void;
  onSubmit: () => void;
  onCancel: () => void;
}

function ActionForm({ input, busy, value, onChange, onSubmit, onCancel }: ActionFormProps) {
  const t = useTranslate();
  const isMissing = input.isRequired && !value.trim();
  function submit(event: FormEvent): void {
    event.preventDefault();
    if (!isMissing && !busy) onSubmit();
  }
  return (
    <form
      className={styles.form}
      onSubmit={submit}
      onKeyDown={(event) => {
        if (event.key === 'Escape') onCancel();
      }}
    >
      <input
        autoFocus
        dir={value ? 'auto' : undefined}
        aria-label={t(input.placeholder)}
        placeholder={t(input.placeholder)}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      <Button size="sm" variant="primary" type="submit" busy={busy} disabled={isMissing}>
        {t(input.submit)}
      </Button>
      <Button size="sm" onClick={onCancel}>
        {t('Cancel')}
      </Button>
    </form>
  );
}

interface AnswerActionsProps {
  chatId: string;
  turn: AskTurn;
  disabled: boolean;
}

export function AnswerActions({ chatId, turn, disabled }: AnswerActionsProps) {
  const t = useTranslate();
  const fitting = useMemo(() => fittingActions(turn.text), [turn.text]);
  const [running, setRunning] = useState<AskAction | null>(null);
  const [asking, setAsking] = useState<AskAction | null>(null);
  const [arg, setArg] = useState('');
  const [result, setResult] = useState<AskActionResult | null>(null);
  const isHeld = disabled || running !== null;
  const input = asking && actionInputs[asking];

  async function run(kind: AskAction): Promise<void> {
    setRunning(kind);
    setResult(null);
    const request = { kind, chatId, turnId: turn.id, arg: actionInputs[kind] ? arg.trim() : '' };
    const answer = await dorvane.meet
      .askAct(request)
      .catch(() => ({ ok: false, message: ASK_ACTION_MESSAGES.failed }));
    setResult(answer);
    if (answer.ok) closeForm();
    setRunning(null);
  }

  function closeForm(): void {
    setAsking(null);
    setArg('');
  }

  function press(kind: AskAction): void {
    if (!actionInputs[kind]) void run(kind);
    else if (asking === kind) setAsking(null);
    else {
      setAsking(kind);
      setArg('');
    }
  }

  const button = (kind: AskAction, close?: () => void) => (
    <Button
      key={kind}
      size="sm"
      variant="ghost"
      role={close && 'menuitem'}
      icon={ACTIONS[kind].icon}
      busy={running === kind}
      disabled={isHeld}
      onClick={() => {
        close?.();
        press(kind);
      }}
    >
      {t(ACTIONS[kind].label)}
    </Button>
  );

  return (
    <div className={styles.actions}>
      <div className={styles.buttons}>
        <CopyAnswerButton text={turn.text} />
        {fitting.shown.map((kind) => button(kind))}
        <MoreActionsMenu disabled={isHeld}>
          {(close) => fitting.more.map((kind) => button(kind, close))}
        </MoreActionsMenu>
      </div>
      {asking && input && (
        <ActionForm
          input={input}
          busy={isHeld}
          value={arg}
          onChange={setArg}
          onSubmit={() => void run(asking)}
          onCancel={closeForm}
        />
      )}
      {result && <ActionResultLine result={result} />}
    </div>
  );
}

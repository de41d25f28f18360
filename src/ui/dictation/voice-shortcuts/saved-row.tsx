// A saved command or routine: its phrases, what it does, and switching, trying, editing and deleting it.
import { Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { hasTailSlot, type TestReply } from '../../../shared/commands/voice-shortcuts.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../kit/controls/choices.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { deleteWithUndo } from '../../kit/controls/deletions.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { ListItem } from '../../kit/layout/card.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import styles from './voice-shortcuts.module.css';

const NO_REASON = phrase('nothing happened');

interface Trial {
  run: (tail: string) => Promise<TestReply>;
  /** Shown until there is a result. */
  note?: string;
  /** The note is worth a line of its own. */
  alwaysNote?: boolean;
  succeeded: string;
  failed: (reason: string) => string;
}

interface SavedRowProps {
  item: { id: string; phrases: string[]; enabled: boolean };
  summary: ReactNode;
  trial: Trial;
  onToggle: () => Promise<unknown>;
  onEdit: () => void;
  onDelete: () => Promise<void>;
  /** It is there again. */
  onUndone: () => Promise<void>;
}

function TestResultLine({ text, failed }: { text: string; failed: boolean }) {
  return (
    <p role="status" className={failed ? styles.failed : styles.hint}>
      {text}
    </p>
  );
}

export function SavedRow({ item, summary, trial, onToggle, onEdit, onDelete, onUndone }: SavedRowProps) {
  const t = useTranslate();
  const [tail, setTail] = useState('');
  const [reply, setReply] = useState<Pick<TestReply, 'ok' | 'error'>>();
  const change = useAction((work: () => Promise<unknown>) => work());
  const tryIt = useAction(async () => {
    setReply(undefined);
    setReply(
      await trial
        .run(tail)
        .catch((thrown: unknown) => ({ ok: false, error: ipcErrorText(thrown, NO_REASON) })),
    );
  });

  const takesTail = item.phrases.some(hasTailSlot);
  const tailLabel = t("What you'd say after the phrase, to try it with");
  const switchLabel = item.enabled ? t('Turn this off') : t('Turn this on');
  // The sentence around the reason brings its own full stop.
  const reason = t(reply?.error || NO_REASON).replace(/\.$/, '');
  const dimmed = classNames(!item.enabled && styles.dimmed);

  return (
    <ListItem
      title={
        <bdi className={dimmed}>{item.phrases.map((words) => t('“{words}”', { words })).join(' · ')}</bdi>
      }
      description={<span className={classNames(styles.summary, dimmed)}>{summary}</span>}
      actions={
        <>
          <span className={styles.hint}>{item.enabled ? t('On') : t('Off')}</span>
          <ToggleSwitch
            on={item.enabled}
            label={switchLabel}
            title={switchLabel}
            onChange={() => change.run(onToggle)}
          />
          <Button size="sm" disabled={tryIt.busy || (takesTail && !tail.trim())} onClick={() => tryIt.run()}>
            {t('Try it')}
          </Button>
          <Button size="sm" onClick={onEdit}>
            {t('Edit')}
          </Button>
          <IconButton
            label={t('Delete')}
            onClick={() =>
              deleteWithUndo({ id: item.id, name: item.phrases[0] ?? '', remove: onDelete, onUndone })
            }
          >
            <Trash2 size={15} aria-hidden />
          </IconButton>
        </>
      }
    >
      {(takesTail || trial.alwaysNote || reply || change.error) && (
        <Row gap={3}>
          {takesTail && (
            <TextField
              hideLabel
              label={tailLabel}
              placeholder={tailLabel}
              className={styles.tail}
              value={tail}
              onChange={setTail}
            />
          )}
          {!reply && trial.note && <p className={styles.hint}>{trial.note}</p>}
          {reply && (
            <TestResultLine failed={!reply.ok} text={reply.ok ? trial.succeeded : trial.failed(reason)} />
          )}
          {change.error && <TestResultLine failed text={t(change.error)} />}
        </Row>
      )}
    </ListItem>
  );
}

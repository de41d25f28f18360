// One conversation with the agent: what was asked, how far it has come, what it waits for, and what it made.
import { Check, FileText, Folder, FolderOpen } from 'lucide-react';
import { Fragment, type SyntheticEvent } from 'react';
import { lastWords } from '../../../shared/agent/answered-task.ts';
import { questionOf, wholeDetail } from '../../../shared/agent/confirm-card.ts';
import { folderOfTask } from '../../../shared/agent/folder-opening.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { type AgentRun, stepText } from '../../../shared/agent/run.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { wordsDirection } from '../../../shared/language/direction.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { ReadyAnswers, RunQuestionAnswers } from '../../kit/controls/ready-answers.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { dateAndTime } from '../../../shared/language/local-times.ts';
import { Words } from '../../kit/language/words.tsx';
import { Eyebrow } from '../../kit/layout/page.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { LanguageModelNotice } from '../providers/provider-notices.tsx';
import { Answer, Bubble, Typing } from './bubbles.tsx';
import {
  earlierExchanges,
  isBusy,
  liveViewOf,
  taskItemId,
  taskItemTask,
  type AgentTaskItem,
  type TaskSources,
} from './task-items.ts';
import styles from './thread.module.css';
import { UnconnectedBrowser } from './unconnected-browser.tsx';

const STEPS_SHOWN = 8;

/**
 * A recording that was written while it was made does not say how long it is. The browser finds out by looking for its end.
 */
function findLength({ currentTarget: audio }: SyntheticEvent<HTMLAudioElement>): void {
  if (audio.duration !== Infinity) return;
  audio.addEventListener('durationchange', () => (audio.currentTime = 0), { once: true });
  audio.currentTime = Number.MAX_SAFE_INTEGER;
}

/** Give it the run's id as its key too, so that no run shows another's note. */
function VoiceNotePlayer({ runId }: { runId: string }) {
  const t = useTranslate();
  const { data: note } = useBridgeData(() => dorvane.agent.voiceNote(runId));
  if (!note) return null;
  // oxlint-disable-next-line jsx-a11y/media-has-caption -- the request above it is its transcript
  return (
    <audio
      controls
      preload="metadata"
      onLoadedMetadata={findLength}
      aria-label={t('Your voice note')}
      src={`data:${note.mime};base64,${note.data}`}
    />
  );
}

function Progress({ view: { todo = [], steps } }: { view: AgentRun }) {
  const t = useTranslate();
  const reached = steps.filter(({ ok, summary }) => ok && summary).slice(-STEPS_SHOWN);
  return (
    <>
      {todo.length > 0 && (
        <div className={styles.block}>
          <Eyebrow>{t('The plan')}</Eyebrow>
          {todo.map(({ text, done, skipped }, index) => (
            <p key={index} dir={wordsDirection(text)} data-done={done} data-skipped={Boolean(skipped)}>
              <span>{done ? '✓ ' : '○ '}</span>
              {text}
            </p>
          ))}
        </div>
      )}
      {reached.length > 0 && (
        <div className={styles.block}>
          <Eyebrow>{t('Reached so far')}</Eyebrow>
          {reached.map((step, index) => (
            <p key={index} dir="auto" data-done>
              <Check size={13} strokeWidth={2.6} aria-hidden />
              {stepText(step, t)}
            </p>
          ))}
        </div>
      )}
    </>
  );
}

/** What the run waits for, or the dots while it works. */
function Pending({ view }: { view: AgentRun }) {
  const t = useTranslate();
  const { language } = useWhatWorks();
  const { id, phase, confirm, question, options, closing } = view;
  if (phase === 'confirm' && confirm) {
    const asked = questionOf(confirm, t);
    const detail = wholeDetail({ ...confirm, ...asked });
    const answer = (approved: boolean) => void dorvane.agent.confirm(confirm.id, approved);
    return (
      <Bubble kind="waiting">
        <Words as="h3" text={asked.title} />
        {detail && <Words as="p" text={detail} />}
        <div className={styles.choices}>
          <Button variant="primary" onClick={() => answer(true)}>
            {t(confirm.confirmLabel || 'Go ahead')}
          </Button>
          <Button onClick={() => answer(false)}>{t('Not now')}</Button>
        </div>
      </Bubble>
    );
  }
  if (phase === 'ask' && question) {
    const text = runAnswer({ result: question, closing }, t);
    return (
      <Bubble kind="waiting">
        <Words as="h3" text={text} />
        <ReadyAnswers
          question={text}
          options={options}
          onAnswer={(answer) => void dorvane.agent.answer(id, answer)}
        />
      </Bubble>
    );
  }
  if (!isBusy(view) || phase === 'confirm' || phase === 'ask') return null;
  return (
    <>
      <Typing />
      {language.trouble && (
        <Bubble kind="waiting">
          <p>{t('Your request waits, and goes on by itself once the language model answers.')}</p>
        </Bubble>
      )}
      <LanguageModelNotice />
    </>
  );
}

/** Where a request came to nothing: what the agent lacks, and another try. */
function AfterFailure({ onAgain }: { onAgain: () => void }) {
  const t = useTranslate();
  const { agentWorks } = useWhatWorks();
  return (
    <>
      <LanguageModelNotice />
      <UnconnectedBrowser />
      <Button disabled={!agentWorks} onClick={onAgain}>
        {t('Try again')}
      </Button>
    </>
  );
}

function MadeFiles({ runId, names }: { runId: string; names: string[] }) {
  const t = useTranslate();
  const open = useAction(async (name: string, inFolder?: boolean) => ({
    ok: await dorvane.agent.openMade(runId, name, inFolder),
    message: SYSTEM_TROUBLES.gone,
  }));
  return (
    <div className={styles.files}>
      <Eyebrow>{t('Files it made')}</Eyebrow>
      {names.map((name, index) => (
        <span key={index} className={styles.file}>
          <button type="button" title={t('Open')} onClick={() => open.run(name)}>
            <FileText size={16} aria-hidden />
            <Words text={name} />
          </button>
          <IconButton quiet label={t('Show in folder')} onClick={() => open.run(name, true)}>
            <FolderOpen size={15} aria-hidden />
          </IconButton>
        </span>
      ))}
      {open.error && <Notice tone="danger">{t(open.error)}</Notice>}
    </div>
  );
}

function Outcome({ run }: { run: RunRow }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const startedAt = Date.parse(run.startedAt);
  const when = startedAt ? dateAndTime(startedAt, code) : '';
  return <p className={styles.outcome}>{[t(run.outcomeLabel ?? ''), when].filter(Boolean).join(' · ')}</p>;
}

interface TaskThreadProps {
  item: AgentTaskItem;
  made: string[];
  sources: TaskSources;
  onAgain: () => void;
}

export function TaskThread({ item, made, sources, onAgain }: TaskThreadProps) {
  const t = useTranslate();
  const runId = taskItemId(item);
  const task = taskItemTask(item);
  const folder = folderOfTask(task);
  const view = liveViewOf(item);
  const ended = item.kind === 'live' ? item.view : item.run;
  const failed = view?.phase === 'error' && Boolean(view.error) && !view.endedAs;
  const isUnfinished = item.kind === 'past' && ['unfinished', 'limit'].includes(item.run.outcome ?? '');
  const cameToNothing = failed || isUnfinished;
  const files = made.length > 0 ? made : (view?.made ?? []);
  return (
    <div className={styles.thread}>
      {earlierExchanges(item, sources).map((exchange, index) => (
        <Fragment key={index}>
          <Bubble kind="user">
            <Words as="p" text={lastWords(exchange.said)} />
          </Bubble>
          {exchange.answer && (
            <Bubble kind="agent">
              <Answer text={runAnswer({ ...exchange, task: exchange.said, result: exchange.answer }, t)} />
            </Bubble>
          )}
        </Fragment>
      ))}
      <Bubble kind="user">
        {folder && (
          <span className={styles.folder}>
            <Folder size={13} aria-hidden />
            <Words text={folder} />
          </span>
        )}
        <Words as="p" text={lastWords(task)} />
        <VoiceNotePlayer key={runId} runId={runId} />
      </Bubble>
      {view && <Progress view={view} />}
      {view && <Pending view={view} />}
      {ended.result && !failed && (
        <Bubble kind="agent">
          <Answer text={runAnswer(ended, t)} />
        </Bubble>
      )}
      {item.kind === 'past' && <RunQuestionAnswers run={item.run} />}
      {failed && (
        <Bubble kind="error">
          <Words as="p" text={runAnswer(view, t)} />
        </Bubble>
      )}
      {cameToNothing && <AfterFailure onAgain={onAgain} />}
      {files.length > 0 && <MadeFiles runId={runId} names={files} />}
      {item.kind === 'past' && <Outcome run={item.run} />}
    </div>
  );
}

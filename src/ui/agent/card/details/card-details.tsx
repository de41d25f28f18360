// The opened part of the card: what the run in front waits for, what it has done, and the way to talk to it.
import { AppWindow, FileText, TriangleAlert } from 'lucide-react';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { KeyCap } from '../../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { isFinished, type CardView } from '../card-state.ts';
import { terminalsView, videoView } from '../slots.ts';
import type { ChangeCard } from '../use-card-desk.ts';
import { Reply } from './answer.tsx';
import { Composer, Question } from './composer.tsx';
import { Confirmation } from './confirmation.tsx';
import styles from './details.module.css';
import { Foot, KeyTraceButton } from './foot.tsx';
import { OtherRuns } from './other-runs.tsx';
import { NowLine, Progress } from './progress.tsx';
import type { PanelState } from './use-panel-state.ts';

/** As they are shown. The empty text is a shortcut that is not set. */
interface CardKeys {
  agent: string;
  followUp: string;
}

interface DetailsProps {
  run: AgentRun;
  view: CardView;
  panel: PanelState;
  keys: CardKeys;
  change: ChangeCard;
}

function Whereabouts({ run: { tab, surfaces = [] } }: { run: AgentRun }) {
  const t = useTranslate();
  return (
    <>
      {tab && (
        <p className={styles.aside}>
          <AppWindow size={13} aria-hidden />
          <span>
            <TemplateText
              text={t('working in the {tab} tab')}
              slots={{ tab: <Words as="b" text={tab.label} /> }}
            />
          </span>
        </p>
      )}
      {surfaces.map(({ label, state, reason }) => (
        <p key={label} className={styles.aside} data-state={state}>
          <TriangleAlert size={13} aria-hidden />
          <span dir="auto">
            {t(label)}: {t(reason)}
          </span>
        </p>
      ))}
    </>
  );
}

function MadeFiles({ names }: { names: string[] }) {
  const t = useTranslate();
  return (
    <div className={styles.made}>
      <p className={styles.label}>{t('Made')}</p>
      <ul>
        {names.map((name, index) => (
          <li key={index}>
            <FileText size={13} aria-hidden />
            <Words as="span" text={name} />
          </li>
        ))}
      </ul>
    </div>
  );
}

function CodingQuestion({
  coding,
  followUpKey,
}: {
  coding: NonNullable<AgentRun['coding']>;
  followUpKey: string;
}) {
  const t = useTranslate();
  return (
    <div className={styles.well}>
      <p className={styles.label}>{coding.agent}</p>
      <Words as="p" text={coding.question} />
      {coding.canReply && followUpKey && (
        <p className={styles.note} dir="auto">
          <TemplateText text={t('Press {key} to reply')} slots={{ key: <KeyCap>{followUpKey}</KeyCap> }} />
        </p>
      )}
    </div>
  );
}

function RunSections({ run, view, panel, keys }: DetailsProps) {
  const t = useTranslate();
  const { phase, finished, peeking, now } = view;
  const { current: Video } = videoView;
  const { current: Terminals } = terminalsView;
  const terminals = run.terminals?.filter(({ visible }) => visible) ?? [];
  const answerSpeaksForItself = run.phase === 'done' && Boolean(run.result?.trim()) && !run.error;
  return (
    <>
      {phase === 'ask' && <Question run={run} panel={panel} />}
      <Progress run={run} view={view} panel={panel} />
      {peeking && !finished && <NowLine run={run} now={now} />}
      {!finished && <Whereabouts run={run} />}
      {(run.result || run.error) && <Reply run={run} now={now} />}
      {!peeking && run.made && run.made.length > 0 && <MadeFiles names={run.made} />}
      {Video && run.video && <Video video={run.video} />}
      {run.coding && <CodingQuestion coding={run.coding} followUpKey={keys.followUp} />}
      {Terminals && terminals.length > 0 && <Terminals terminals={terminals} />}
      {finished && <Foot key={run.id + phase} run={run} peeking={peeking} />}
      {run.resolvedBy && !answerSpeaksForItself && (
        <p className={styles.note} dir="auto">
          {t('Recognised on this computer')} · <Words text={run.resolvedBy} />
        </p>
      )}
      {!peeking && panel.keyEvents > 0 && <KeyTraceButton />}
      {!peeking && <Composer run={run} view={view} panel={panel} />}
    </>
  );
}

export function CardDetails({ view: shown, ...props }: DetailsProps) {
  const { run, panel, keys, change } = props;
  // The card may be listening, and the run has ended all the same.
  const view = { ...shown, finished: isFinished(run.phase) };
  return (
    <div className={styles.details}>
      {view.phase === 'confirm' ? (
        run.confirm && (
          <Confirmation
            key={run.confirm.id}
            card={run.confirm}
            draft={panel.draft}
            onDraft={panel.setDraft}
            agentKey={keys.agent}
            endInput={panel.endInput}
          />
        )
      ) : (
        <RunSections {...props} view={view} />
      )}
      {!view.peeking && view.others.length > 0 && (
        <OtherRuns
          shown={run}
          runs={view.others}
          now={view.now}
          onChoose={(chosenId) => change({ chosenId })}
        />
      )}
    </div>
  );
}

// The card's bar: what the run in front is doing, and the controls that go with its phase.
import {
  Check,
  ChevronDown,
  MessageCircleReply,
  Pause,
  Play,
  RotateCw,
  Square,
  VolumeX,
  X,
} from 'lucide-react';
import type { AgentRun } from '../../../shared/agent/run.ts';
import { indicatorState, indicatorText } from '../../../shared/agent/views/indicator.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { IncognitoBadge } from '../../kit/incognito/incognito.tsx';
import { KeyCap } from '../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { TemplateText } from '../../kit/language/template-text.tsx';
import { Words } from '../../kit/language/words.tsx';
import { isFinished, needsAnswer, type CardShape, type CardView } from './card-state.ts';
import {
  automationLine,
  briefLine,
  elapsedText,
  frontStatusLine,
  listeningLine,
  shortAnswer,
} from './card-texts.ts';
import { CardWave } from './card-wave.tsx';
import styles from './card.module.css';
import type { ChangeCard } from './use-card-desk.ts';
import type { AgentSpeech } from './voice/use-agent-speech.ts';
import type { Microphone } from './voice/use-voice-capture.ts';

const MODE_CHIPS = {
  ask: {
    label: phrase('Ask mode'),
    title: phrase('Only reads and answers. It never clicks, types, sends or changes a file.'),
  },
  agent: {
    label: phrase('Agent mode'),
    title: phrase('Does the work: opens, types, sends and saves for you.'),
  },
};

export function BarStart() {
  const t = useTranslate();
  return (
    <>
      <span className={styles.chip}>{t('Do')}</span>
      <IncognitoBadge />
    </>
  );
}

export function RestingBar({ agentKey }: { agentKey: string }) {
  const t = useTranslate();
  return (
    <>
      <BarStart />
      <p className={styles.hint} dir="auto">
        {agentKey ? (
          <TemplateText
            text={t('Hold {keys} and say what to do')}
            slots={{ keys: <KeyCap>{agentKey}</KeyCap> }}
          />
        ) : (
          t('Your tasks show here')
        )}
      </p>
    </>
  );
}

function BackgroundMarker({ runs }: { runs: AgentRun[] }) {
  const t = useTranslate();
  const { label, background } = indicatorState(runs);
  if (label === 'none' || label === 'needs-you') return null;
  const text = t(indicatorText({ label }));
  const title = background > 1 ? t('{n} in the background', { n: background }) : text;
  return (
    <span role="img" className={styles.marker} data-state={label} aria-label={text} title={title}>
      {label !== 'background' && <bdi>{text}</bdi>}
    </span>
  );
}

/** The small print under the status line. */
function RunFacts({ run, view }: { run: AgentRun; view: CardView }) {
  const t = useTranslate();
  const { mode, automation } = run;
  const answer = shortAnswer(view, t);
  const elapsed = view.working && elapsedText(run.startedAt, view.now, t);
  return (
    <div className={styles.facts}>
      {answer && <Words as="strong" className={styles.answer} text={answer} />}
      {elapsed && <span>{elapsed}</span>}
      {view.working && <BackgroundMarker runs={[run, ...view.others]} />}
      {mode && (
        <span className={styles.mode} data-mode={mode} title={t(MODE_CHIPS[mode].title)}>
          {t(MODE_CHIPS[mode].label)}
        </span>
      )}
      {automation && (
        <button
          type="button"
          className={styles.link}
          title={automationLine(automation.when, t)}
          onClick={() => void dorvane.jobs.turnAutomationOff(automation.id)}
        >
          {t('Turn this off')}
        </button>
      )}
    </div>
  );
}

function RecordingControls({ microphone }: { microphone: Microphone }) {
  const t = useTranslate();
  return (
    <>
      {microphone.heardSpeech && (
        <IconButton className={styles.confirm} label={t('Send it now')} onClick={microphone.stop}>
          <Check size={16} strokeWidth={2.6} aria-hidden />
        </IconButton>
      )}
      <IconButton label={t('Discard')} onClick={microphone.cancel}>
        <X size={15} aria-hidden />
      </IconButton>
    </>
  );
}

function StopControl({ runId, stopKey }: { runId: string; stopKey: string }) {
  const t = useTranslate();
  const label = stopKey ? t('Stop this task (or press {key})', { key: stopKey }) : t('Stop this task');
  return (
    <>
      {stopKey && <KeyCap>{stopKey}</KeyCap>}
      <IconButton className={styles.stop} label={label} onClick={() => void dorvane.agent.cancel(runId)}>
        <Square size={11} fill="currentColor" aria-hidden />
      </IconButton>
    </>
  );
}

function VoiceControls({ speech }: { speech: AgentSpeech }) {
  const t = useTranslate();
  const PauseIcon = speech.paused ? Play : Pause;
  function hush(): void {
    speech.stop();
    void dorvane.agent.hush();
  }
  return (
    <div role="group" className={styles.voice} aria-label={t('Voice controls')}>
      <IconButton
        quiet
        label={speech.paused ? t('Carry on') : t('Pause the voice')}
        onClick={speech.togglePause}
      >
        <PauseIcon size={13} fill="currentColor" aria-hidden />
      </IconButton>
      <IconButton quiet label={t('Stop talking')} onClick={hush}>
        <VolumeX size={15} aria-hidden />
      </IconButton>
    </div>
  );
}

function FinishedControls(props: { run: AgentRun; followUpKey: string; change: ChangeCard }) {
  const { run, followUpKey, change } = props;
  const runId = run.id;
  const t = useTranslate();
  const label = followUpKey
    ? t('Ask a follow-up — or press {key} from anywhere', { key: followUpKey })
    : t('Ask a follow-up');
  function followUp(): void {
    change({ chosenId: runId, pinned: true });
    void dorvane.agent.listen(runId);
  }
  return (
    <>
      {run.phase === 'error' && !run.endedAs && (
        <IconButton
          label={t('Try again')}
          // What could be said instead. It goes on from where the run broke, if it can.
          onClick={() => void dorvane.agent.message(runId, t('Try again'))}
        >
          <RotateCw size={15} aria-hidden />
        </IconButton>
      )}
      <IconButton label={label} onClick={followUp}>
        <MessageCircleReply size={15} aria-hidden />
      </IconButton>
      <IconButton label={t('Dismiss')} onClick={() => void dorvane.agent.dismiss(runId)}>
        <X size={15} aria-hidden />
      </IconButton>
    </>
  );
}

function OtherRunsButton({ others, onOpen }: { others: AgentRun[]; onOpen: () => void }) {
  const t = useTranslate();
  const running = others.filter((other) => !isFinished(other.phase)).length;
  const title =
    running === 1
      ? t('1 other task running — open the list')
      : t('{n} other tasks running — open the list', { n: running });
  return (
    <button
      type="button"
      className={styles.more}
      title={running > 0 ? title : t('Other jobs')}
      onClick={onOpen}
    >
      +{others.length}
    </button>
  );
}

interface LiveBarProps {
  view: CardView;
  shape: CardShape;
  pinned: boolean;
  microphone: Microphone;
  speech: AgentSpeech;
  /** A line from the main process, which comes before anything about the run. */
  hearing: Sayable;
  keys: { followUp: string; stop: string };
  change: ChangeCard;
}

export function LiveBar({ view, shape, pinned, microphone, speech, hearing, keys, change }: LiveBarProps) {
  const t = useTranslate();
  const { phase, others, open, finished } = view;
  const { recording, live, error } = microphone;
  const isListening = recording && !error && !(live && hearing);
  const notice = t(isListening ? listeningLine(microphone) : error || hearing);
  const brief = notice ? '' : briefLine(view, keys.followUp, t);
  const run = recording ? undefined : view.run;

  return (
    <>
      <BarStart />
      <CardWave shape={shape} />
      <div className={styles.texts}>
        <Words
          as="p"
          role="status"
          className={styles.status}
          data-brief={brief !== ''}
          data-notice={notice !== ''}
          text={notice || brief || frontStatusLine(view, t)}
        />
        {run && <RunFacts run={run} view={view} />}
      </div>
      {others.length > 0 && <OtherRunsButton others={others} onOpen={() => change({ pinned: true })} />}
      {recording && <RecordingControls microphone={microphone} />}
      {run && !finished && <StopControl runId={run.id} stopKey={keys.stop} />}
      {speech.speaking && <VoiceControls speech={speech} />}
      {run && finished && <FinishedControls run={run} followUpKey={keys.followUp} change={change} />}
      {phase !== 'listening' && !needsAnswer(phase) && (
        <IconButton
          quiet
          className={styles.chevron}
          label={open ? t('Hide the details') : t('Show the details')}
          aria-expanded={open}
          onClick={() => change({ pinned: !pinned })}
        >
          <ChevronDown size={16} aria-hidden />
        </IconButton>
      )}
    </>
  );
}

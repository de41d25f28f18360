// Jobs that named agents do on other computers, as far as the workspace reports them.
import { Square } from 'lucide-react';
import { askedFor, lastWords } from '../../../../shared/agent/answered-task.ts';
import { AGENT_MASCOT_NAME, type MascotMood } from '../../../../shared/mascot/moods.ts';
import type { OrgAgent, OrgJob } from '../../../../shared/team/agents.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import pageStyles from '../../agent-page/agent-page.module.css';
import { Answer, Bubble, Typing } from '../../agent-page/bubbles.tsx';
import threadStyles from '../../agent-page/thread.module.css';
import { AgentAvatar } from './agent-list.tsx';
import styles from './agents.module.css';

const MOST_SHOWN = 20;

const STATES: Record<string, { text: string; mood: MascotMood }> = {
  queued: { text: phrase('Waiting for its computer'), mood: 'focused' },
  running: { text: phrase('Working'), mood: 'focused' },
  done: { text: phrase('Done'), mood: 'happy' },
  stopped: { text: phrase('Stopped'), mood: 'worried' },
};
const UNFINISHED = { text: phrase("Didn't finish"), mood: 'worried' } as const;

const SENT_FROM: Record<string, string> = { phone: phrase('from phone'), web: phrase('from web') };

interface JobListProps {
  jobs: readonly OrgJob[];
  agents: readonly OrgAgent[];
  chosenId: string | undefined;
  onChoose: (id: string) => void;
}

export function RemoteJobList({ jobs, agents, chosenId, onChoose }: JobListProps) {
  const t = useTranslate();
  if (jobs.length === 0) return null;
  return (
    <div className={styles.jobs}>
      <Eyebrow className={styles.heading}>{t('On other computers')}</Eyebrow>
      {jobs.slice(0, MOST_SHOWN).map(({ id, agent, task, status, progress }) => {
        const { text, mood } = STATES[status] ?? UNFINISHED;
        const name = agent || t(AGENT_MASCOT_NAME);
        const look = agents.find((known) => known.name === agent)?.look ?? '';
        return (
          <button
            key={id}
            type="button"
            className={pageStyles.task}
            aria-current={id === chosenId}
            onClick={() => onChoose(id)}
          >
            <span>
              <AgentAvatar agent={{ name, look }} size={36} mood={mood} />
            </span>
            <Words as="b" text={askedFor(task)} />
            <Words as="small" text={progress || t(text)} />
          </button>
        );
      })}
    </div>
  );
}

export function RemoteJobThread({ job, onStop }: { job: OrgJob; onStop: () => void }) {
  const t = useTranslate();
  const { agent, task, status, progress, by, via, result, files } = job;
  const isActive = status === 'queued' || status === 'running';
  const sent = via && via !== 'desktop' && t(SENT_FROM[via] ?? phrase('from telegram'));
  const facts = [agent, by && t('asked by {name}', { name: by }), sent].filter(Boolean);
  return (
    <div className={threadStyles.thread}>
      <Bubble kind="user">
        <Words as="p" text={lastWords(task)} />
      </Bubble>
      <Muted>{facts.join(' · ')}</Muted>
      {isActive && progress && (
        <div className={threadStyles.block}>
          <Eyebrow>{t('Reached so far')}</Eyebrow>
          <Words as="p" text={progress} />
        </div>
      )}
      {isActive && <Typing />}
      {result && (
        <Bubble kind="agent">
          <Answer text={result} />
        </Bubble>
      )}
      {files.length > 0 && (
        <div className={threadStyles.block}>
          <Eyebrow>{t('Files it made')}</Eyebrow>
          <p>
            <Words text={files.join(' · ')} />
          </p>
          <Muted>{t('They are on the computer that ran it.')}</Muted>
        </div>
      )}
      {isActive && (
        <Button variant="danger" icon={Square} onClick={onStop}>
          {t('Stop')}
        </Button>
      )}
    </div>
  );
}

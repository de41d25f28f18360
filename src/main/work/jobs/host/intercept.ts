// Offered every spoken or typed request before it becomes a run.
import { boundsToPassOn } from '../../../../shared/agent/safety/run-bounds.ts';
import { ALL_APPROVALS } from '../../../../shared/jobs/views.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { speechLink } from '../../../agent/loop/links.ts';
import { toldLast } from '../../../agent/runs/desk/desk.ts';
import type { SpokenRequest } from '../../../agent/runs/request.ts';
import { answerTo } from '../../../agent/runs/routing/spoken-task.ts';
import { withReferences } from '../../../agent/runs/start/start-run.ts';
import { openApprovals } from '../record/model.ts';
import type { JobHost } from './job-host.ts';
import { ACCEPT_AUTOMATION, answerToAll, jobAskedFor, KEEP_GOING } from './phrases.ts';

const log = logger('jobs');

/** Gives the line to say when it has dealt with the sentence. */
type Command = (host: JobHost, sentence: string, request: SpokenRequest) => Said | null;

/** Words that name no job apply only when there is just one that they can mean. */
function onlyOne<T>(candidates: readonly T[]): T | undefined {
  return candidates.length === 1 ? candidates[0] : undefined;
}

const keepGoing: Command = ({ engine }, sentence) => {
  const paused = KEEP_GOING(sentence) && onlyOne(engine.list().filter(({ job }) => job.status === 'paused'));
  if (!paused) return null;
  engine.resume(paused.job.id);
  return said('Carrying on with the job.');
};

const answerAll: Command = ({ engine }, sentence) => {
  const asking = onlyOne(engine.list().filter((record) => openApprovals(record).length > 0));
  const waiting = asking ? openApprovals(asking).length : 0;
  const answer = answerToAll(sentence, waiting);
  const told = toldLast(Date.now()) ?? [];
  if (!answer || !asking || told.length !== waiting || !told.every(({ confirm }) => confirm)) return null;
  engine.answer(asking.job.id, ALL_APPROVALS, answer);
  return answer === 'yes' ? said('Sending them.') : said('Not sending them.');
};

const acceptProposal: Command = ({ automations }, sentence) => {
  const proposed =
    ACCEPT_AUTOMATION(sentence) && onlyOne(automations.all().filter(({ status }) => status === 'proposed'));
  const view = proposed && automations.accept(proposed.id);
  return view ? said('Done. Every time {when}, I will {then}.', { when: view.when, then: view.then }) : null;
};

const startJob: Command = (host, sentence, request) => {
  const text = jobAskedFor(sentence);
  if (!text) return null;
  host
    .createJob(text, boundsToPassOn(request))
    .catch((error: unknown) => log.error('could not start a job:', error));
  return said('Planning that as a job. It is on the Jobs page.');
};

function sayLine(text: string): void {
  const { agentVoice, agentVoiceName } = getSettings();
  if (agentVoice !== false) speechLink.current?.speak(text, agentVoiceName || undefined, { priority: true });
}

/** True when the sentence was about jobs, and needs no run. */
export function intercept(host: JobHost, sentence: string, request: SpokenRequest): boolean {
  if (request.screen) return false;
  for (const command of [keepGoing, answerAll, acceptProposal, startJob]) {
    const line = command(host, sentence, request);
    if (!line) continue;
    sayLine(answerTo(sentence, line).answer);
    return true;
  }
  if (getSettings().watchNotifications)
    host.observe({ kind: 'run', at: Date.now(), task: withReferences(sentence) });
  return false;
}

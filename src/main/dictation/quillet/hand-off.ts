// Hands a request to a coding agent, which works in a terminal window in the project's folder.
import { said, type Said } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import type { QuilletContext } from './context.ts';
import { lastRoot, rootFor } from './project/root.ts';
import { couldNot, done, type QuilletRequest, type QuilletResult } from './request.ts';
import { type CodingJob, codingJobs } from './slots.ts';
import type { CodeHandoff } from './speech/handoff-phrases.ts';

const log = logger('quillet');

function startedLine(agent: string, { status, windowTitle }: CodingJob): Said {
  if (status === 'failed') return said("{agent} didn't start.", { agent });
  return windowTitle
    ? said("Handed to {agent} — it's working in the terminal window.", { agent })
    : said('Handed to {agent}.', { agent });
}

export async function handOff(
  request: QuilletRequest,
  context: QuilletContext,
  handoff: CodeHandoff,
): Promise<QuilletResult> {
  const root = context.title ? await rootFor(context) : lastRoot();
  if (!root) {
    const sentence = said(
      "Quillet couldn't tell which project this is. Open its folder in your editor, then ask again.",
    );
    return couldNot(request, sentence, 'Quillet hand-off: no project folder');
  }
  const jobs = codingJobs.current;
  const choice = await jobs?.chooseAgent(handoff.agent);
  if (!jobs || !choice?.ok) {
    const sentence =
      choice?.ok === false && choice.text.includes('NO_CODING_AGENT')
        ? said('No coding agent is installed on this computer.')
        : said("Your coding agent can't take work right now.");
    return couldNot(request, sentence, 'Quillet hand-off: no agent able to take it');
  }
  const { kind, label, path } = choice.agent;
  const job = await jobs.startCodingJob({ kind, prompt: handoff.brief, cwd: root, path });
  log.info(
    `handed to ${label} in ${root} — job ${job.id}, ${job.windowTitle ? `window "${job.windowTitle}"` : 'no window'}`,
  );
  const reason = `Quillet hand-off to ${label} (job ${job.id})`;
  const outcome = startedLine(label, job);
  return job.status === 'failed' ? couldNot(request, outcome, reason) : done(outcome, reason);
}

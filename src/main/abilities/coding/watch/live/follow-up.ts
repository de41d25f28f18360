// Has the agent check an ended job, and carry it on where something is left.
import { randomUUID } from 'node:crypto';
import type { ToolCall } from '../../../../../shared/agent/action.ts';
import {
  type JobWatchView,
  MAX_FOLLOW_UP_ROUNDS,
  reasonsText,
} from '../../../../../shared/agent/tasks/coding-watch.ts';
import { ONLY_SETTINGS } from '../../../../../shared/agent/safety/run-bounds.ts';
import { toText } from '../../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { joinNotes } from '../../../../agent/loop/channels.ts';
import { finishedRunContext } from '../../../../agent/runs/routing/conversation.ts';
import { startRun } from '../../../../agent/runs/start/start-run.ts';
import { resolvePath } from '../../../../core/files/resolve-path.ts';
import { logger } from '../../../../core/log/logger.ts';
import { serverPrompt } from '../../../../core/routes/server-prompts.ts';
import { textOf } from '../../../../core/store/file-facts.ts';
import { getSettings } from '../../../../core/store/settings.ts';
import { noteUse } from '../../../../core/telemetry/usage.ts';
import type { TerminalJob } from '../../records/processes.ts';
import { noteFollowUpRun } from '../follow-up-runs.ts';
import { jobPhone } from '../slots.ts';
import type { JobVerdict } from '../verdict/judge.ts';
import { inScopeOf } from './continue-job.ts';
import { jobNotify } from './phone.ts';
import { personIsAway } from './presence.ts';
import { watcher } from './watcher.ts';

const log = logger('jobwatch');

const INSTRUCTIONS = serverPrompt('agent-block-jobwatch-followup', 1);
const JOB_FILE_CHARS = 10_000;
const RESULT_CHARS = 1500;

function endOf(text: string, limit: number): string {
  return text.length > limit ? `…(earlier part omitted)\n${text.slice(-limit)}` : text;
}

function requestFor(job: TerminalJob, round: number, { verdict, reasons }: JobVerdict): string {
  const { id, label, cwd, status, exitCode, jobFile } = job;
  const more = JSON.stringify({ continue: id, brief: 'continue: …' });
  const why = reasons.length > 0 ? ` — ${reasonsText(reasons)}` : '';
  const written = (jobFile && textOf(jobFile)) || '(not on disk)';
  return joinNotes([
    INSTRUCTIONS,
    `CODING JOB ${id} (${label}) in ${cwd} ended: ${status}, exit ${exitCode ?? 'none'}. Follow-up round ${round} of ${MAX_FOLLOW_UP_ROUNDS}: to give it more work, code.start ${more}.`,
    `DORVANE'S CHECK: ${verdict}${why}`,
    `JOB.md (${jobFile ?? 'none'}):\n${endOf(written, JOB_FILE_CHARS)}`,
  ]);
}

/** The person agreed to the job, and so to its being carried on where it was. */
function givesMoreWork({ tool, args }: ToolCall, { id, cwd }: TerminalJob): boolean {
  const folder = toText(args.cwd ?? args.folder ?? args.path).trim();
  const goesOn = args.continue === undefined ? resolvePath(folder) === cwd : args.continue === id;
  return tool === 'code.start' && goesOn;
}

async function runFor(
  job: TerminalJob,
  view: JobWatchView,
  verdict: JobVerdict,
  quiet: boolean,
): Promise<string> {
  const { id, label, runId, bounds = ONLY_SETTINGS } = job;
  const round = view.round + 1;
  const follows = runId ? finishedRunContext(runId) : null;
  log.info(
    `${id}: starting a follow-up run (round ${round} of ${MAX_FOLLOW_UP_ROUNDS})${follows ? ' in the same conversation' : ''}`,
  );
  noteUse('coding_job', `followup:${Math.min(round, MAX_FOLLOW_UP_ROUNDS)}`);
  const arabic = getSettings().uiLanguage === 'ar';
  const ownId = randomUUID();
  noteFollowUpRun(ownId, view.chain);
  try {
    const ended = await inScopeOf(job, () =>
      startRun(requestFor(job, round, verdict), bounds, {
        follows,
        job: {
          id: ownId,
          label: arabic ? `التحقق من عمل ${label} (${id})` : `Checking ${label}'s work (${id})`,
          quiet,
          quotes: true,
          allows: (call) => givesMoreWork(call, job),
          onFinished() {},
        },
      }),
    );
    return ended?.result.trim() ?? '';
  } catch (error) {
    log.warn('the follow-up run failed:', errorMessage(error));
    return '';
  }
}

/** Resolves when the run has ended. The run decides itself whether the job goes on. */
export async function followUp(job: TerminalJob, view: JobWatchView, verdict: JobVerdict): Promise<void> {
  const fromPhone = view.origin === 'telegram';
  const result = await runFor(job, view, verdict, fromPhone || personIsAway());
  watcher()?.setPhase(job.id, 'finished');
  if (result && (fromPhone || personIsAway()) && jobPhone.current?.telegramReady())
    await jobNotify(`${job.label} (${job.id}) — ${endOf(result, RESULT_CHARS)}`);
}

// Tells the chat how a task ended, and sends the files that it made.
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { closedWith } from '../../../../shared/agent/tasks/run-answer.ts';
import { roughDuration } from '../../../../shared/agent/time-saved/human-time.ts';
import { joined, said } from '../../../../shared/language/said.ts';
import { isCommandJob, isLive, processesFor } from '../../../abilities/coding/records/processes.ts';
import { isInChat } from '../../../abilities/services/chat/telegram.ts';
import { boundsOfRun } from '../../../agent/runs/bounds-of-run.ts';
import { deskEntry } from '../../../agent/runs/desk/desk.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { outputsOf } from '../../../agent/store/work-tally.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { addButton } from '../chat/buttons.ts';
import { chatState, person } from '../chat/person.ts';
import { callQuietly } from '../relay/call.ts';
import { filesToSend, type ProducedFile, tooLargeToSend } from '../routing/files.ts';
import { expectsFileArtifact } from '../routing/task-texts.ts';
import { reportButtons } from '../texts/buttons.ts';
import { reportText } from '../texts/report.ts';
import { sendFile, sendTelegramReply } from './reply.ts';

const NOT_VERIFIED = said(
  'NOT VERIFIED: I could not confirm that the requested file was created, so I will not report this as finished.',
);

/** A run that began and never gave a result. */
export interface BrokenRun {
  runId: string;
  view: AgentRun | null;
  startedAt: number;
}

export function filesOf(runId: string): string[] {
  return outputsOf(runId).map(resolvePath).filter(Boolean);
}

/** `delivered` counts those that the agent has sent into the chat itself. */
async function producedFiles({ id, startedAt }: RunRecord) {
  const since = Date.parse(startedAt);
  const produced: ProducedFile[] = [];
  let delivered = 0;
  for (const path of new Set(filesOf(id))) {
    const facts = await stat(path).catch(() => null);
    if (facts && isInChat(path, facts.mtimeMs, since)) delivered++;
    else produced.push({ path, bytes: facts?.isFile() ? facts.size : null });
  }
  return { produced, delivered };
}

async function sendFiles(paths: readonly string[]): Promise<{ sent: string[]; failed: string[] }> {
  const [sent, failed]: [string[], string[]] = [[], []];
  if (paths.length > 0) callQuietly('typing', { action: 'upload_document' });
  for (const path of paths) ((await sendFile(path)) ? sent : failed).push(path);
  return { sent, failed };
}

function attachmentLines(sent: readonly string[], failed: readonly string[], ar: boolean): string[] {
  const names = sent.map((path) => basename(path)).join(ar ? '، ' : ', ');
  return [
    ...(names ? [ar ? `أرفقت ${names} هنا.` : `Attached ${names} here.`] : []),
    ...failed.map((path) =>
      ar
        ? `تعذر إرفاق ${basename(path)}؛ ما زال محفوظًا على جهازك في ${path}.`
        : `I couldn't attach ${basename(path)}; it's still on your computer at ${path}.`,
    ),
  ];
}

async function reportBroken({ runId, view, startedAt }: BrokenRun, ar: boolean, runKey?: string) {
  const task = view?.task ?? '';
  const summary = {
    outcome: 'unfinished',
    ok: false,
    result: view?.error ?? '',
    closing: view?.closing,
    ms: Date.now() - startedAt,
  };
  const key = runKey ?? addButton({ runId, task });
  const buttons = reportButtons('unfinished', key, ar);
  await sendTelegramReply(reportText(summary, {}, ar, person().name), { buttons, reliable: true });
  noteUse('telegram', 'out:broke');
}

/** A coding agent that the run set to work goes on after it, and its end is told by itself. */
function leftAgentAtWork(runId: string): boolean {
  return processesFor(runId).some((job) => isLive(job) && !isCommandJob(job));
}

/** `broke` is of a run that began without giving a result; without either, the run never started. */
export async function report(
  result: RunRecord | null,
  ar: boolean,
  broke: BrokenRun | null,
  runKey?: string,
): Promise<void> {
  if (!result && broke) return reportBroken(broke, ar, runKey);
  const { name } = person();
  if (!result) {
    await sendTelegramReply(reportText(null, {}, ar, name), { reliable: true });
    return noteUse('telegram', 'out:not-started');
  }

  const { id: runId, task, outcome, ok } = result;
  const asked = outcome === 'asked' ? result.result : null;
  chatState().last = { runId, task, endedAt: Date.now(), asked, bounds: boundsOfRun(runId) };

  const hasFiles = outcome === 'done' || outcome === 'partly';
  const { produced, delivered } = hasFiles ? await producedFiles(result) : { produced: [], delivered: 0 };
  const { sent, failed } = await sendFiles(filesToSend(produced));
  // A file that is too large was made all the same, so the user is told where it lies.
  const unsent = sent.length + failed.length > 0 ? failed : tooLargeToSend(produced);
  const standing = outcome === 'done' && leftAgentAtWork(runId) ? 'handed-off' : outcome;
  const isDoubtful =
    standing === 'done' && expectsFileArtifact(task) && sent.length + unsent.length + delivered === 0;
  const shown = isDoubtful ? 'partly' : standing;
  const text = reportText(
    {
      outcome: shown,
      ok: shown === 'done' && ok,
      ...(isDoubtful
        ? closedWith(joined([result.closing ?? result.result, NOT_VERIFIED], '\n\n'))
        : { result: result.result, closing: result.closing }),
      ms: result.ms,
      options: deskEntry(runId)?.view.options,
    },
    { saved: roughDuration(listRuns().find(({ id }) => id === runId)?.savedMs ?? 0) },
    ar,
    name,
  );
  const key = runKey ?? addButton({ runId, task });
  await sendTelegramReply([text, ...attachmentLines(sent, unsent, ar)].join('\n\n'), {
    buttons: reportButtons(shown, key, ar),
    reliable: true,
  });
  noteUse('telegram', `out:${shown}`);
}

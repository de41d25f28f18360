// Coding agents in terminals: handing work to them, showing and stopping it, and proving that it arrived.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { codingJobs } from '../../dictation/quillet/slots.ts';
import { hasCodingAgent } from '../../core/account/slots.ts';
import { afterBatch, briefingSteps, doneChecks, earlySetUp } from '../../agent/loop/slots.ts';
import { codingLink } from '../../agent/runs/slots.ts';
import { visibleShell } from '../../agent/tools/core/shell-tools.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { chooseAgent, installedCodingAgents } from './agents/choose-agent.ts';
import { resumeCodeAgent } from './agents/run-agent.ts';
import { codingView, noteCodingSession, readCodingStatus, waitingCodingSession } from './handoff/waiting.ts';
import { registerCodingHandlers } from './handlers.ts';
import { startCodingJob, stopRunProcesses } from './jobs/coding-jobs.ts';
import {
  chooseRoute,
  followTerminals,
  keepUsableHints,
  lookUpAgents,
  refuseClaim,
  showQuestion,
} from './run-steps.ts';
import { codeTools } from './tools.ts';
import { runVisibleShell, wantsVisibleShell } from './tools/shell.ts';
import { flushProcesses, loadProcesses, pruneJobFolders } from './records/saved-record.ts';
import { startJobWatch, stopJobWatch, watchForTools } from './watch/live/job-watch.ts';
import { liveWatch } from './watch/live-watch.ts';

export function stopCoding(): void {
  stopJobWatch();
  flushProcesses();
}

export function registerCoding(): Unsubscribe {
  registerCodingHandlers();
  const undos = [
    registerTools(codeTools),
    visibleShell.fill({ wantsVisibleShell, runVisibleShell }),
    earlySetUp.fill('terminals', followTerminals),
    earlySetUp.fill('codingLookup', lookUpAgents),
    briefingSteps.fill('codingHints', keepUsableHints),
    briefingSteps.fill('codingRoute', chooseRoute),
    afterBatch.fill('codingView', showQuestion),
    liveWatch.fill(watchForTools),
    doneChecks.fill('codingClaim', refuseClaim),
    codingLink.fill({
      waitingCodingSession,
      noteCodingSession,
      resumeCodeAgent,
      readCodingStatus,
      codingView,
      stopProcessesOf: stopRunProcesses,
    }),
    hasCodingAgent.fill(() =>
      installedCodingAgents().then(
        ({ length }) => length > 0,
        () => true,
      ),
    ),
    codingJobs.fill({
      async chooseAgent(name) {
        const choice = await chooseAgent(name);
        return choice.ok ? { ok: true, agent: { ...choice, path: choice.exe } } : choice;
      },
      async startCodingJob({ path, ...job }) {
        const { entry } = await startCodingJob({ ...job, exe: path });
        return { id: entry.id, status: entry.status, ...(entry.visible && { windowTitle: entry.title }) };
      },
    }),
  ];
  return combinedUndo(undos);
}

/** Finds the jobs again that have outlived the last run of the program, and watches them and all later ones. */
export async function startCoding(): Promise<void> {
  loadProcesses();
  startJobWatch();
  await pruneJobFolders();
}

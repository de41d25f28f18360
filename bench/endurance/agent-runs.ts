// One run of the agent, from the typed request to its card being put away, and what each fault does to it.
import fs from 'node:fs';
import path from 'node:path';
import type { AgentRun } from '../../src/shared/agent/run.ts';
import type { PageBridge } from '../../src/shared/bridge/contract.ts';
import { fillPlaceholders } from '../../src/shared/language/said.ts';
import { OUTAGE_STATUS } from '../../src/main/agent/model/failures.ts';
import { done, step } from '../../test/support/agent/replies.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { PROJECT_ROOT } from '../../test/support/fake-host/fake-app.ts';
import type { FakeWindow } from '../../test/support/fake-host/fake-window.ts';
import type { ScriptedReply } from '../../test/support/local-api/scripted-reply.ts';
import type { PlannedRun, RunFault } from './plan.ts';
import type { Program } from './program.ts';

const REPORT = path.join(PROJECT_ROOT, 'src/main/abilities/documents/fixtures/report.pdf');
const SILENT: ScriptedReply = { ending: 'stall' };
/** Long enough for the request to have reached the reader. */
const KILL_READER_AFTER_MS = 15;

/** After these a run cannot be done. It must end all the same, or wait for a provider that is down. */
const FATAL: readonly RunFault[] = ['provider down', 'stopped'];

type Turn = () => ScriptedReply;

/** The turns that the fault adds. */
function faultTurns(program: Program, agent: PageBridge['agent'], report: string): Record<RunFault, Turn[]> {
  const after = (action: () => unknown, reply: ScriptedReply) => () => {
    action();
    return reply;
  };
  const killReader = () => setTimeout(() => program.worker('documents')?.kill(), KILL_READER_AFTER_MS);
  return {
    none: [],
    '503 once': [() => ({ status: 503 })],
    'stream cut once': [() => ({ chunks: ['{"steps":['], ending: 'cut' })],
    'nonsense once': [() => ({ text: '{"steps": [{"tool": 7, ' })],
    'silent once': [() => SILENT],
    'stream stalls once': [() => ({ chunks: ['{"steps":['], ending: 'stall' })],
    'provider down': Array.from({ length: 100 }, () => () => ({ status: 503 })),
    'local API killed': [after(() => program.worker('local-api')?.kill(), SILENT)],
    'document reader killed': [after(killReader, step('pdf.fields', { path: report }))],
    'card crashes': [],
    stopped: [after(() => agent.cancel(), SILENT)],
  };
}

/** Says yes to every card, as long as there is a page to show it. */
async function followToItsEnd(
  card: FakeWindow,
  agent: PageBridge['agent'],
  fault: RunFault,
): Promise<AgentRun> {
  let crashes = fault === 'card crashes';
  return until('the run to end', async () => {
    if (card.isCrashed() || card.isLoading()) return undefined;
    const [run] = (await agent.desk()).runs;
    if (run?.confirm && crashes) {
      crashes = false;
      card.crash();
    } else if (run?.confirm) await agent.confirm(run.confirm.id, true);
    const waits = fault === 'provider down' && run && fillPlaceholders(run.status) === OUTAGE_STATUS.text;
    return waits || run?.phase === 'done' || run?.phase === 'error' ? run : undefined;
  });
}

/** Throws when the run does not end, or ends otherwise than it should. */
export async function runOnce(program: Program, { number, fault, faultAfter }: PlannedRun): Promise<void> {
  const card = await program.window('notch');
  const { agent } = program.host.openPage(card);
  const report = path.join(program.host.app.paths.documents, `report-${number}.pdf`);
  const summary = path.join(program.host.app.paths.documents, `summary-${number}.txt`);
  fs.copyFileSync(REPORT, report);
  const title = `Shelf ${number} is tidy`;
  const turns = [
    step('time.now', {}, { say: 'Looking at the date' }),
    step('files.read', { path: report }, { say: 'Reading the report' }),
    step('files.write', { path: summary, text: `Shelf ${number} is in order.` }),
    step('files.read', { path: summary }),
    step('mcp.tasks.file', { title }),
  ]
    .map(
      (reply): Turn =>
        () =>
          reply,
    )
    .toSpliced(faultAfter, 0, ...faultTurns(program, agent, report)[fault]);
  program.script.turn = () => turns.shift()?.() ?? done('It is tidy.');

  console.log(`[endurance] run ${number}: ${fault}`);
  const startedAt = Date.now();
  await agent.start(`tidy shelf ${number}`, 'every');
  try {
    const { phase, error } = await followToItsEnd(card, agent, fault);
    const filed = program.filedTasks().filter((call) => call.includes(`"${title}"`)).length;
    if (filed > 1) throw new Error(`It filed its task ${filed} times.`);
    const worked = phase === 'done' && fs.existsSync(summary) && filed === 1;
    if (worked && FATAL.includes(fault)) throw new Error('It says that it is done.');
    // A dictation's fault may take the local API away for longer than a run keeps trying.
    const mayFail = FATAL.includes(fault) || program.apiWasDownSince(startedAt);
    if (!worked && !mayFail) throw new Error(`It ended as "${phase}" without its file or its task: ${error}`);
  } finally {
    await agent.cancel();
    await until('the desk to be clear', async () => {
      await agent.dismiss();
      return (await agent.desk()).runs.length === 0;
    });
  }
}

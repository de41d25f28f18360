// A long day in one process: 300 dictations, with faults mixed in. Beside them go 50 agent runs with faults of their own,
// and ten rounds of all else: a reminder, a meeting, a question to Ask, and a page that is read aloud.
//
// Real: the whole start-up of src/main/app as on Windows, its hotkeys, stores and time limits (no clock is faked);
// the local API, the grammar checker, the document reader, the index and the voice in their own processes; a tool server
// made with the official SDK; the Windows helper's process and line protocol; the agent's tools on real files; and the
// bar's state machine, talking through the bridge.
// Scripted: the provider, on loopback; the windows, which draw nothing; the keyboard hook, the clipboard and what
// the helper answers; the voice's model; and the microphones, whose "audio" only names a sentence. So the pages' own
// memory, the recorders and the offline recogniser are not measured here.
//
// DORVANE_SEED chooses the order of the faults and all that is said. The same seed replays the same day, though
// not to the millisecond. A day with a problem prints it and leaves its data folder, with the log, behind.
import { runOnce } from '../endurance/agent-runs.ts';
import { dictateOnce } from '../endurance/dictations.ts';
import { Ledger } from '../endurance/ledger.ts';
import { measureUse, type Use } from '../endurance/memory.ts';
import { auditErrands, runErrand, scriptErrands } from '../endurance/errands.ts';
import { DICTATIONS, ERRANDS, planDay, RUNS, type DayPlan } from '../endurance/plan.ts';
import { startProgram, type Program } from '../endurance/program.ts';
import { pendingDictations } from '../../src/main/dictation/pending/jobs.ts';
import { sweep } from '../../src/main/dictation/pending/sweep.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { until } from '../../test/support/e2e/processes.ts';
import type { Benchmark, Figure } from '../measure.ts';

const SEED = Number(process.env.DORVANE_SEED ?? 1);
/** Memory after this many dictations is what the end is compared with. */
const EARLY = 50;
const DICTATIONS_PER_RUN = DICTATIONS / RUNS;
const DICTATIONS_PER_ERRAND = DICTATIONS / ERRANDS;

interface Day extends DayPlan {
  program: Program;
  ledger: Ledger;
}

/** The runs take their turns one after another, each starting no sooner than its dictation. So do the errands. */
async function liveThrough(
  { program, ledger, dictations, runs, errands }: Day,
  from: number,
  to: number,
): Promise<void> {
  let agent = Promise.resolve();
  let others = Promise.resolve();
  for (const dictation of dictations.slice(from, to)) {
    const run = runs[dictation.number / DICTATIONS_PER_RUN];
    if (run) {
      agent = agent
        .then(() => runOnce(program, run))
        .catch((error: unknown) =>
          ledger.note('run', `run ${run.number} (${run.fault})`, errorMessage(error)),
        );
    }
    const errand = errands[dictation.number / DICTATIONS_PER_ERRAND];
    if (errand) {
      others = others
        .then(() => runErrand(program, errand))
        .catch((error: unknown) => ledger.note('errand', `errand ${errand.number}`, errorMessage(error)));
    }
    await dictateOnce(program, dictation, ledger);
  }
  await agent;
  await others;
}

/** The next sweep may be minutes away by now. */
function recoverWhatIsKept(): Promise<unknown> {
  return until('the kept dictations to be recovered', async () => {
    void sweep();
    return pendingDictations() === 0;
  });
}

function growth(name: string, early: number, late: number, goal?: number): Figure[] {
  return [
    { name: `${name} after the first ${EARLY}`, value: early, unit: 'MB' },
    { name: `${name} after the last`, value: late, unit: 'MB' },
    { name: `${name}, growth`, value: (late / early - 1) * 100, unit: '%', goal },
  ];
}

function useFigures(early: Use, late: Use): Figure[] {
  return [
    ...growth('heap and buffers', early.liveMb, late.liveMb, 15),
    ...growth('resident memory', early.residentMb, late.residentMb, 15),
    { name: 'open files and sockets, growth', value: late.descriptors - early.descriptors, unit: '' },
    { name: 'open windows, growth', value: late.windows - early.windows, unit: '' },
  ];
}

const endurance: Benchmark = async () => {
  const startedAt = performance.now();
  const ledger = new Ledger();
  for (const event of ['unhandledRejection', 'uncaughtException']) {
    process.on(event, (error: unknown) =>
      ledger.note('unhandled', event, error instanceof Error ? `${error.stack}` : errorMessage(error)),
    );
  }
  const program = await startProgram();
  scriptErrands(program);
  const day = { ...planDay(SEED), program, ledger };

  await liveThrough(day, 0, EARLY);
  const early = await measureUse(program);
  await liveThrough(day, EARLY, DICTATIONS);
  await recoverWhatIsKept().catch((error: unknown) =>
    ledger.note('stuck', 'the end of the day', errorMessage(error)),
  );
  await auditErrands(program, day.errands).catch((error: unknown) =>
    ledger.note('errand', 'the end of the day', errorMessage(error)),
  );
  const late = await measureUse(program);
  ledger.audit(program.desktop);

  await program.quit({ keepFolder: ledger.problems.length > 0 });
  if (ledger.problems.length > 0) {
    const lines = ledger.problems.map(({ kind, text }) => `${kind}: ${text}`);
    process.stderr.write(`${lines.join('\n')}\nDORVANE_SEED=${SEED}; the data is in ${program.folder}\n`);
  }
  return [
    ...ledger.figures(),
    ...useFigures(early, late),
    { name: 'the whole day', value: (performance.now() - startedAt) / 1000, unit: 's' },
  ];
};

export default endurance;

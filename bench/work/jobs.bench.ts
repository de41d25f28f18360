// Saving a job with a long log: rendering, sealing and durably writing the files that changed.
import { JobEngine } from '../../src/main/work/jobs/engine/engine.ts';
import { notStarted } from '../../src/main/work/jobs/engine/ports.ts';
import { jobFolders } from '../../src/main/work/jobs/host/stores.ts';
import { singleMilestonePlan } from '../../src/main/work/jobs/planning/plan.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Figure, median, timeRuns } from '../measure.ts';

const LOG_LINES = 5000;
const RUNS = 40;
const SENTENCE = 'Gather the figures for every month';

export default async function jobs(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  try {
    const store = jobFolders(dataPath('jobs'));
    const engine = new JobEngine({
      store,
      now: Date.now,
      runMilestone: async () => notStarted(''),
      replan: async () => null,
    });
    const record = engine.create(SENTENCE, singleMilestonePlan(SENTENCE), { bounds: {} });
    function addLine(): void {
      const claim = `figures-${record.log.length}.xlsx is on this machine in the Documents folder`;
      record.log.push({
        kind: 'evidence',
        at: Date.now(),
        milestoneId: 'm1',
        proves: 'file',
        source: 'filesystem',
        claim,
      });
    }
    while (record.log.length < LOG_LINES) addLine();

    const started = performance.now();
    store.save(record);
    const firstSave = performance.now() - started;
    const saves = await timeRuns(RUNS, () => {
      addLine();
      // As every change in the engine does.
      record.job.updatedAt++;
      store.save(record);
    });
    return [
      { name: 'saving a job with 5,000 log lines', value: median(saves), unit: 'ms', goal: 20 },
      { name: 'its first save after a start', value: firstSave, unit: 'ms' },
    ];
  } finally {
    remove();
  }
}

// Long jobs, their triggers and automations. See docs/work/jobs.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { hasEnded } from '../../../shared/jobs/views.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { onBrowserEvent } from '../../abilities/browser/bridge/helpers-present.ts';
import { longJobs } from '../../abilities/coding/records/activity.ts';
import { workForExport } from '../../core/account/slots.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { stopNotificationWatch } from '../../abilities/desktop/system/notification-watch.ts';
import { afterBatch } from '../../agent/loop/slots.ts';
import { interceptors } from '../../agent/runs/slots.ts';
import { listTasks } from '../../agent/store/routines.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { registerJobIpc } from './handlers.ts';
import { takeHandoff } from './host/handoff.ts';
import { intercept } from './host/intercept.ts';
import { JobHost } from './host/job-host.ts';
import { jobTools } from './tools.ts';

const TICK_MS = 30 * SECOND_MS;

let host: JobHost | undefined;
/** Empty while the host is stopped. */
let stops: Unsubscribe[] = [];

/** Undefined until jobs have started. It outlasts `stopJobs`, and its `views()` are the list of jobs. */
export function jobHost(): JobHost | undefined {
  return host;
}

export function registerJobs(): Unsubscribe {
  const running = () => (stops.length > 0 ? host : undefined);
  const undos = [
    ...registerJobIpc(jobHost),
    registerTools(jobTools(running)),
    afterBatch.fill('handoff', (run) => void (run.handoff = takeHandoff(run.task.id))),
    interceptors.fill('jobs', (sentence, request) => {
      const jobs = running();
      return jobs ? intercept(jobs, sentence, request) : false;
    }),
    longJobs.fill(async () => {
      await host?.jobsRead;
      const underWay = host?.views().filter((job) => !hasEnded(job)) ?? [];
      return underWay.map(({ sentence, statusLine }) => ({ sentence, status: fillPlaceholders(statusLine) }));
    }),
    workForExport.fill(async () => ({
      ...(await host?.forExport()),
      scheduled: listTasks().map(({ createdAt, name, instruction, schedule, enabled }) => ({
        at: createdAt,
        name,
        instruction,
        schedule,
        enabled,
      })),
    })),
    settingsEffects.fill('notificationWatch', () => running()?.syncWatcher()),
  ];
  return combinedUndo(undos);
}

/** Once for a data folder. The jobs of earlier days are taken up between other work. */
export async function startJobs(): Promise<void> {
  const root = dataPath('jobs');
  if (host?.root === root) return;
  const started = (host = new JobHost(root));
  const ticking = setInterval(() => {
    void started.hub.tick();
    started.syncWatcher();
  }, TICK_MS).unref();
  stops = [
    () => clearInterval(ticking),
    stopNotificationWatch,
    onBrowserEvent((name, data) => started.onBrowserEvent(name, data)),
  ];
  started.syncWatcher();
  await started.restore();
}

/** Milestone runs that are under way are left to the run loop. */
export function stopJobs(): void {
  for (const stop of stops.splice(0)) stop();
}

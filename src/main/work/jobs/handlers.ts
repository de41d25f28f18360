// What the Jobs page asks. Before the host has started, every answer is empty.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { toText } from '../../../shared/basics/records.ts';
import type { JobView } from '../../../shared/jobs/views.ts';
import { handle } from '../../core/bridge/handle.ts';
import { notificationWatchState } from '../../abilities/desktop/system/notification-watch.ts';
import type { AutomationHost } from './automations/automation-host.ts';
import type { JobHost } from './host/job-host.ts';

export function registerJobIpc(host: () => JobHost | undefined): Unsubscribe[] {
  async function jobs(): Promise<JobView[]> {
    await host()?.jobsRead;
    return host()?.views() ?? [];
  }
  const automations = () => host()?.automations.views() ?? [];
  const thenListed = (change: (all: AutomationHost, id: string) => unknown) => (id: unknown) => {
    const all = host()?.automations;
    if (all) change(all, toText(id));
    return automations();
  };
  return [
    handle('jobs:list', jobs),
    handle('jobs:get', async (jobId) => (await jobs()).find(({ id }) => id === jobId) ?? null),
    handle('jobs:create', (sentence) => host()?.createJob(toText(sentence)) ?? null),
    handle('jobs:stop', (jobId) => host()?.engine.stop(toText(jobId)) ?? false),
    handle('jobs:delete', (jobId) => host()?.remove(toText(jobId)) ?? false),
    handle('jobs:resume', (jobId) => host()?.engine.resume(toText(jobId)) ?? false),
    handle(
      'jobs:answer',
      (jobId, questionId, text) => host()?.answer(toText(jobId), toText(questionId), toText(text)) ?? false,
    ),
    // The files are sealed, so there is nothing in the folder for a person to read.
    handle('jobs:open-folder', () => false),
    handle('jobs:automations', automations),
    handle('jobs:automation-accept', (id) => host()?.automations.accept(toText(id)) ?? null),
    handle(
      'jobs:automation-dismiss',
      thenListed((all, id) => all.dismiss(id)),
    ),
    handle(
      'jobs:automation-off',
      thenListed((all, id) => all.turnOff(id)),
    ),
    handle(
      'jobs:automation-pause',
      thenListed((all, id) => all.setStatus(id, 'paused')),
    ),
    handle(
      'jobs:automation-resume',
      thenListed((all, id) => all.setStatus(id, 'accepted')),
    ),
    handle('jobs:watch-state', notificationWatchState),
  ];
}

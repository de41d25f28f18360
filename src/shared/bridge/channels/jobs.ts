// Channels of background jobs, automations and long tasks.
import type { TaskEventsSince, TaskState, TaskStateEvent } from '../../agent/tasks/task-state.ts';
import type { AutomationView, JobView, WatchView } from '../../jobs/views.ts';
import { call, subscription } from '../member.ts';

export const jobs = {
  list: call('jobs:list').typed<[], JobView[]>(),
  get: call('jobs:get', 'jobId').typed<[jobId: string], JobView | null>(),
  create: call('jobs:create', 'jobText').typed<[sentence: string], JobView | null>(),
  stop: call('jobs:stop', 'jobId').typed<[jobId: string], boolean>(),
  delete: call('jobs:delete', 'jobId').typed<[jobId: string], boolean>(),
  resume: call('jobs:resume', 'jobId').typed<[jobId: string], boolean>(),
  answer: call('jobs:answer', 'jobId', 'questionId', 'answer').typed<
    [jobId: string, questionId: string, answer: string],
    boolean
  >(),
  openFolder: call('jobs:open-folder', 'jobId').typed<[jobId: string], boolean>(),
  automations: call('jobs:automations').typed<[], AutomationView[]>(),
  turnAutomationOff: call('jobs:automation-off', 'automationId').typed<
    [automationId: string],
    AutomationView[]
  >(),
  acceptAutomation: call('jobs:automation-accept', 'automationId').typed<
    [automationId: string],
    AutomationView | null
  >(),
  dismissAutomation: call('jobs:automation-dismiss', 'automationId').typed<
    [automationId: string],
    AutomationView[]
  >(),
  pauseAutomation: call('jobs:automation-pause', 'automationId').typed<
    [automationId: string],
    AutomationView[]
  >(),
  resumeAutomation: call('jobs:automation-resume', 'automationId').typed<
    [automationId: string],
    AutomationView[]
  >(),
  watchState: call('jobs:watch-state').typed<[], WatchView>(),
  onChanged: subscription('jobs:changed').typed<[jobs: JobView[]]>(),
  onAutomations: subscription('jobs:automations').typed<[automations: AutomationView[]]>(),
};

export const taskState = {
  list: call('taskstate:list').typed<[], TaskState[]>(),
  since: call('taskstate:since', 'sequenceNumber').typed<[seq: number], TaskEventsSince>(),
  onEvent: subscription('taskstate:event').typed<[event: TaskStateEvent]>(),
};

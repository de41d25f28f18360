// Channels of background jobs, automations and long tasks.
import type { TaskEventsSince, TaskState, TaskStateEvent } from '../../agent/task-state.ts';
import { call, subscription } from '../member.ts';

export const jobs = {
  list: call('jobs:list'),
  get: call('jobs:get', 'jobId'),
  create: call('jobs:create', 'jobText'),
  stop: call('jobs:stop', 'jobId'),
  delete: call('jobs:delete', 'jobId'),
  resume: call('jobs:resume', 'jobId'),
  answer: call('jobs:answer', 'jobId', 'questionId', 'answer'),
  openFolder: call('jobs:open-folder', 'jobId'),
  automations: call('jobs:automations'),
  turnAutomationOff: call('jobs:automation-off', 'automationId').typed<[automationId: string], unknown>(),
  acceptAutomation: call('jobs:automation-accept', 'automationId'),
  dismissAutomation: call('jobs:automation-dismiss', 'automationId'),
  pauseAutomation: call('jobs:automation-pause', 'automationId'),
  resumeAutomation: call('jobs:automation-resume', 'automationId'),
  watchState: call('jobs:watch-state'),
  onChanged: subscription('jobs:changed'),
  onAutomations: subscription('jobs:automations'),
};

export const taskState = {
  list: call('taskstate:list').typed<[], TaskState[]>(),
  since: call('taskstate:since', 'sequenceNumber').typed<[seq: number], TaskEventsSince>(),
  onEvent: subscription('taskstate:event').typed<[event: TaskStateEvent]>(),
};

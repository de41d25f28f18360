// Tells the person, once, that a saved task has finished while they were not watching.
import { platform } from '../../../platform/current.ts';
import type { AgentDesk, AgentRun } from '../../../shared/agent/run.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { RUN_FAILURES } from '../../../shared/agent/tasks/run-failures.ts';
import { asSaid } from '../../../shared/language/said.ts';
import { markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { logger } from '../../core/log/logger.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { getSettings } from '../../core/store/settings.ts';
import { findTask } from '../../work/routines/routine-list.ts';
import { openFollowUp } from './listening.ts';

const BODY_CHARS = 220;

const inWords = wordedBy({ ...RUN_FAILURES, 'Scheduled task': 'مهمة مجدولة' });

const announced = new Set<string>();

function announce(run: AgentRun): void {
  const { task, error, status } = run;
  const answer = runAnswer(run, inWords);
  try {
    platform().notifications.show({
      title: task || inWords('Scheduled task'),
      body: cutText(error ? answer.trim() : markdownToPlain(answer || inWords(asSaid(status))), BODY_CHARS),
      silent: false,
      onClick: () => openFollowUp(),
    });
  } catch (failure) {
    logger('agent').warn('could not show a notification:', failure);
  }
}

export function announceFinishedRuns({ runs }: AgentDesk): void {
  const { agentNotify, agentDesktop } = getSettings();
  if (!(agentNotify || agentDesktop === 'own') || !platform().notifications.isSupported()) return;
  for (const run of runs) {
    if ((run.phase !== 'done' && run.phase !== 'error') || announced.has(run.id)) continue;
    announced.add(run.id);
    // A routine that is still there tells of its run itself.
    if (run.taskId && !findTask(run.taskId)) announce(run);
  }
  for (const id of announced) if (!runs.some((run) => run.id === id)) announced.delete(id);
}

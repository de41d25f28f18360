// Tells the person, once, that a saved task has finished while they were not watching.
import { platform } from '../../../platform/current.ts';
import type { AgentDesk, AgentRun } from '../../../shared/agent/run.ts';
import { fillPlaceholders } from '../../../shared/language/whole-sentences.ts';
import { markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { logger } from '../../core/log/logger.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { getSettings } from '../../core/store/settings.ts';
import { findTask } from '../../work/routines/routine-list.ts';
import { openFollowUp } from './listening.ts';

const BODY_CHARS = 220;

const inWords = wordedBy({ 'Scheduled task': 'مهمة مجدولة' });

const announced = new Set<string>();

function announce({ task, error, result, status }: AgentRun): void {
  try {
    platform().notifications.show({
      title: task || inWords('Scheduled task'),
      body: cutText(error ? error.trim() : markdownToPlain(result || fillPlaceholders(status)), BODY_CHARS),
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

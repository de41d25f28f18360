// The worker that reads what is too long to be read here.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { IdleWorker } from '../../core/workers/idle-worker.ts';
import type { SkillsApi } from './skills.worker.ts';

export const skillsWorker = new IdleWorker<SkillsApi>('skills', {
  startMs: 30 * SECOND_MS,
  answerMs: 60 * SECOND_MS,
  idleMs: 30 * SECOND_MS,
});

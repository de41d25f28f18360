// Bridge handlers of the Skills page, and of the fixes that the agent has learned.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { orFailed } from '../../../shared/basics/failures.ts';
import { asBytes, asRecord, asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { fetchSkillUrl } from './import/address.ts';
import { forgetLearned, learnedView } from './learning/conclusions.ts';
import { skillStatus, submitUserSkill } from './own/review.ts';
import { skillsWorker } from './worker.ts';

export function registerSkillHandlers(): Unsubscribe[] {
  return [
    handle('skills:submit', (skill) => orFailed(() => submitUserSkill(asRecord(skill)))),
    handle('skills:status', skillStatus),
    handle('skills:fetch-url', (url) => orFailed(() => fetchSkillUrl(asString(url)))),
    handle('skills:read-package', (bytes, fileName) =>
      orFailed(() =>
        skillsWorker.ask('readSkillPackage', { bytes: asBytes(bytes), fileName: asString(fileName) }),
      ),
    ),
    handle('agent:learned', learnedView),
    handle('agent:learned-forget', (id) => forgetLearned(asString(id))),
  ];
}

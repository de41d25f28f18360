// Channels of the agent's skills and of learning a job.
import type { LearnBrief, LearnEvidence } from '../../agent/skills/learn-evidence.ts';
import type {
  EvidenceExclusions,
  LearnState,
  ProcedureDraft,
  SavedProcedure,
  SentReview,
} from '../../agent/skills/learn-session.ts';
import type { SkillEntry, SkillStatus } from '../../agent/skills/skill-entry.ts';
import type { OkResult } from '../../basics/errors.ts';
import type { FailedResult } from '../../basics/failures.ts';
import type { Sayable } from '../../language/said.ts';
import { call, ifNullish, subscription } from '../member.ts';

export const skills = {
  submit: call('skills:submit', 'skill').typed<
    [skill: Partial<SkillEntry>],
    { added: true; sent: boolean } | FailedResult
  >(),
  status: call('skills:status').typed<[], SkillStatus | null>(),
  fetchUrl: call('skills:fetch-url', 'url').typed<[url: string], SkillEntry | FailedResult>(),
  readPackage: call('skills:read-package', 'packageBytes', 'fileName').typed<
    [bytes: Uint8Array, fileName: string],
    SkillEntry | FailedResult
  >(),
};

export const learn = {
  state: call('learn:state').typed<[], LearnState>(),
  start: call('learn:start', ifNullish('options', {})).typed<
    [options?: { brief?: LearnBrief; listen?: boolean }],
    OkResult
  >(),
  stop: call('learn:stop').typed<[], OkResult>(),
  review: call('learn:review').typed<[], LearnEvidence | null>(),
  drafts: call('learn:drafts').typed<[], ProcedureDraft[] | null>(),
  send: call('learn:send', 'review').typed<[removed: EvidenceExclusions], SentReview>(),
  saveSkill: call('learn:save-skill', 'draft').typed<[draft: ProcedureDraft], SavedProcedure>(),
  schedule: call('learn:schedule', 'plan')
    .from((_page, skillId: string, time: string) => [{ skillId, time }])
    .typed<[plan: { skillId: string; time: string }], OkResult<Sayable>>(),
  /** Runs a procedure that was just saved, while the user watches. */
  practise: call('learn:practise', 'title').typed<[title: string], void>(),
  discard: call('learn:discard').typed<[], void>(),
  dismissDrafts: call('learn:dismiss-drafts').typed<[], void>(),
  pause: call('learn:pause', 'paused').typed<[paused: boolean], void>(),
  onState: subscription('learn:state').typed<[state: LearnState]>(),
};

// Channels of the agent's skills and of learning a job.
import type { SkillEntry, SkillStatus } from '../../agent/skills/skill-entry.ts';
import { call, ifNullish, subscription } from '../member.ts';

export const skills = {
  submit: call('skills:submit', 'skill').typed<
    [skill: Partial<SkillEntry>],
    { added: true; sent: boolean }
  >(),
  status: call('skills:status').typed<[], SkillStatus | null>(),
  fetchUrl: call('skills:fetch-url', 'url').typed<[url: string], SkillEntry>(),
  readPackage: call('skills:read-package', 'packageBytes', 'fileName').typed<
    [bytes: Uint8Array, fileName: string],
    SkillEntry
  >(),
};

export const learn = {
  state: call('learn:state'),
  start: call('learn:start', ifNullish('options', {})),
  stop: call('learn:stop'),
  review: call('learn:review'),
  drafts: call('learn:drafts'),
  send: call('learn:send', 'review'),
  saveSkill: call('learn:save-skill', 'draft'),
  schedule: call('learn:schedule', 'plan').from((_page, skillId: string, time: string) => [
    { skillId, time },
  ]),
  discard: call('learn:discard'),
  dismissDrafts: call('learn:dismiss-drafts'),
  pause: call('learn:pause', 'paused'),
  onState: subscription('learn:state'),
};

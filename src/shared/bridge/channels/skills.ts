// Channels of the agent's skills and of learning a job.
import { call, ifNullish, subscription } from '../member.ts';

export const skills = {
  submit: call('skills:submit', 'skill'),
  status: call('skills:status'),
  fetchUrl: call('skills:fetch-url', 'url'),
  readPackage: call('skills:read-package', 'packageBytes', 'fileName'),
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

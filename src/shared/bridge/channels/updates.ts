// Channels of updates and release notes.
import { call, subscription } from '../member.ts';

export const update = {
  check: call('update:check'),
  state: call('update:state'),
  download: call('update:download'),
  install: call('update:install'),
  seen: call('update:seen'),
  now: call('update:now'),
  page: call('update:page'),
  onState: subscription('update:state'),
};

export const changelog = {
  releases: call('changelog:releases'),
  current: call('changelog:current'),
};

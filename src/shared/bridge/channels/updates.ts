// Channels of updates and release notes.
import type { Release } from '../../updates/release.ts';
import type { UpdateOffer, UpdateOutcome, UpdatePage, UpdateState } from '../../updates/update-state.ts';
import { call, subscription } from '../member.ts';

export const update = {
  check: call('update:check').typed<[], UpdateOffer | null>(),
  state: call('update:state').typed<[], UpdateState>(),
  download: call('update:download').typed<[], UpdateOutcome>(),
  install: call('update:install').typed<[], UpdateOutcome>(),
  seen: call('update:seen').typed<[]>(),
  now: call('update:now').typed<[], UpdateOutcome>(),
  page: call('update:page').typed<[], UpdatePage>(),
  onState: subscription('update:state').typed<[state: UpdateState]>(),
};

export const changelog = {
  releases: call('changelog:releases').typed<[], Release[]>(),
  current: call('changelog:current').typed<[], string>(),
};

// Channels of progress, the day card and onboarding.
import type { PracticeLanding } from '../../account/account.ts';
import type { OnboardingEvent } from '../../onboarding/events.ts';
import { call, signal, subscription, truthValue } from '../member.ts';

export const grow = {
  get: call('grow:get', truthValue('refresh')),
  setPrefs: call('grow:prefs', 'patch'),
  setEmails: call('grow:emails', 'on'),
  tip: call('grow:tip', 'tipId', 'outcome'),
  celebrated: call('grow:celebrated', 'celebrationKey'),
  board: call('grow:board', 'tab'),
  hideFromBoard: call('grow:boardHide', 'hidden'),
  setGoal: call('grow:goal', 'goal'),
  startWager: call('grow:wager'),
  onChanged: signal('grow:changed'),
  onXp: subscription('grow:xp'),
};

export const day = {
  get: call('day:get'),
  used: call('day:used', 'use'),
  onChanged: subscription('day:changed'),
};

export const onboarding = {
  event: call('onboarding:event', 'onboardingEvent').typed<[event: OnboardingEvent], boolean>(),
  practiceField: call('onboarding:practice-field', 'on').typed<[on: boolean], boolean>(),
  onLanded: subscription('onboarding:landed').typed<[landing: PracticeLanding]>(),
};

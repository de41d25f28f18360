// Channels of progress, the day card and onboarding.
import type { PracticeLanding } from '../../account/account.ts';
import type { BoardAnswer, BoardTab } from '../../grow/board.ts';
import type { DayState } from '../../grow/day-card/card.ts';
import type { GrowPrefs } from '../../grow/notification-rules.ts';
import type { GoalId } from '../../grow/play/goals.ts';
import type { EmailsAnswer, GrowSnapshot, WagerAnswer, XpEvent } from '../../grow/snapshot.ts';
import type { OnboardingEvent } from '../../onboarding/events.ts';
import { call, signal, subscription, truthValue } from '../member.ts';

export const grow = {
  get: call('grow:get', truthValue('refresh')).typed<[refresh?: boolean], GrowSnapshot>(),
  setPrefs: call('grow:prefs', 'patch').typed<[patch: Partial<GrowPrefs>], GrowSnapshot>(),
  setEmails: call('grow:emails', 'on').typed<[on: boolean], EmailsAnswer>(),
  tip: call('grow:tip', 'tipId', 'outcome').typed<
    [tipId: string, outcome: 'opened' | 'dismissed'],
    GrowSnapshot
  >(),
  celebrated: call('grow:celebrated', 'celebrationKey').typed<[key: string], boolean>(),
  board: call('grow:board', 'tab').typed<[tab: BoardTab], BoardAnswer>(),
  hideFromBoard: call('grow:boardHide', 'hidden').typed<[hidden: boolean], boolean>(),
  setGoal: call('grow:goal', 'goal').typed<[goal: GoalId | null], GrowSnapshot>(),
  startWager: call('grow:wager').typed<[], WagerAnswer>(),
  onChanged: signal('grow:changed'),
  onXp: subscription('grow:xp').typed<[event: XpEvent]>(),
};

export const day = {
  get: call('day:get').typed<[], DayState>(),
  used: call('day:used', 'use').typed<[use: 'ask' | 'tip'], boolean>(),
  onChanged: subscription('day:changed').typed<[state: DayState]>(),
};

export const onboarding = {
  event: call('onboarding:event', 'onboardingEvent').typed<[event: OnboardingEvent], boolean>(),
  practiceField: call('onboarding:practice-field', 'on').typed<[on: boolean], boolean>(),
  onLanded: subscription('onboarding:landed').typed<[landing: PracticeLanding]>(),
};

// The words for goals, challenges, achievements and milestones, the same on every page.
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { TYPING_WPM } from '../../../shared/grow/counts.ts';
import type { AchievementId } from '../../../shared/grow/play/achievements.ts';
import type { Challenge, TryFeature } from '../../../shared/grow/play/challenges.ts';
import type { GoalId } from '../../../shared/grow/play/goals.ts';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { shortDuration } from '../../kit/language/time-texts.ts';

export const tierNumerals = ['', 'I', 'II', 'III', 'IV', 'V'];

type Described = [title: string, description: string];

const GOAL_TEXTS: Record<GoalId, Described> = {
  casual: [phrase('Casual'), phrase('About five dictations of 20 words a day')],
  regular: [phrase('Regular'), phrase('About ten dictations of 20 words, or five and two agent tasks')],
  serious: [phrase('Serious'), phrase('A working day of dictation and a task or two')],
  intense: [phrase('Intense'), phrase('Dorvane is how you work, all day')],
};

const CHALLENGE_TITLES: Partial<Record<string, string>> = {
  d_dictate5: phrase('Dictate 5 times today'),
  d_words200: phrase('Dictate 200 words today'),
  d_agent1: phrase('Finish an agent task today'),
  d_kinds2: phrase('Use two different features today'),
  w_days5: phrase('Use Dorvane on 5 days this week'),
  w_goal3: phrase('Reach your daily goal on 3 days'),
  w_agent3: phrase('Finish 3 agent tasks this week'),
  w_row3: phrase('Dictate 3 days in a row'),
  w_words1000: phrase('Dictate 1,000 words this week'),
  w_try_ask: phrase('Try Ask: one question across your notes and meetings'),
  w_try_shortcut: phrase('Try a voice shortcut'),
  w_try_read_aloud: phrase('Have something read aloud to you'),
  w_try_fix: phrase('Try Fix on something you wrote'),
  w_try_note: phrase('Say a note or a reminder'),
  w_try_meeting: phrase('Record a meeting to the end'),
};

const FEATURE_ROUTES: Record<TryFeature, string> = {
  ask: 'ask',
  shortcut: 'voice-shortcuts',
  read_aloud: 'reader',
  fix: 'settings/keys',
  note: 'notes',
  meeting: 'meetings',
};

const ACHIEVEMENT_TEXTS: Record<AchievementId, Described> = {
  dictations: [phrase('Dictations'), phrase('Dictations, all of them written down for you.')],
  words: [phrase('Words'), phrase("Words you didn't have to type.")],
  saved: [
    phrase('Time saved'),
    phrase("Time you didn't spend typing at {wpm} wpm, from your own dictations."),
  ],
  agent: [phrase('Tasks done'), phrase('Agent tasks that finished.')],
  streak: [phrase('Streak'), phrase('Your longest run of days in a row.')],
  days: [phrase('Days used'), phrase('Days you used Dorvane.')],
  goals: [phrase('Goals met'), phrase('Days you reached your daily goal.')],
  challenges: [phrase('Challenges'), phrase('Daily and weekly challenges done.')],
  explorer: [phrase('Explorer'), phrase("Different features you've earned XP with.")],
  level: [phrase('Level'), phrase('The level your XP has reached.')],
};

const MILESTONE_TEXTS: Partial<Record<string, Described>> = {
  first_dictation: [
    phrase('Your first dictation'),
    phrase("Your words, written down for you. That's the whole trick."),
  ],
  first_agent_task: [phrase('Your first agent task'), phrase('Dorvane did something for you. Ask for more.')],
  first_service: [phrase('Your first connected service'), phrase('The agent can work in it for you now.')],
};

export const goalLabel = (goal: GoalId | null, t: Translate) => t(goal ? GOAL_TEXTS[goal][0] : 'No goal yet');
export const goalDescription = (goal: GoalId, t: Translate) => t(GOAL_TEXTS[goal][1]);
export const achievementTitle = (id: AchievementId, t: Translate) => t(ACHIEVEMENT_TEXTS[id][0]);
export const achievementDescription = (id: AchievementId, t: Translate) =>
  t(ACHIEVEMENT_TEXTS[id][1], { wpm: TYPING_WPM });
export const milestoneTitle = (id: string, t: Translate) => t(MILESTONE_TEXTS[id]?.[0] ?? 'A new milestone');

export function milestoneLine(id: string, t: Translate): string {
  const line = MILESTONE_TEXTS[id]?.[1];
  return line ? t(line) : '';
}

export function challengeText(challenge: Challenge | null, t: Translate): string {
  return t(CHALLENGE_TITLES[challenge?.id ?? ''] ?? 'A challenge');
}

/** The page of the feature that a challenge asks for. */
export function featureRoute({ feature }: Challenge): string | null {
  return feature ? FEATURE_ROUTES[feature] : null;
}

/** English digit grouping, in every language. */
export function grouped(value: number): string {
  return Math.round(value).toLocaleString('en-US');
}

export function achievementValueText(id: AchievementId, value: number, t: Translate): string {
  if (id !== 'saved') return grouped(value);
  const hours = Math.round(value / MINUTE_MS) / 60;
  return hours > 0 && Number.isInteger(hours)
    ? t('{hours}h', { hours })
    : shortDuration(Math.max(0, value), t);
}

// Keeps this computer and the server in step. A choice counts at once, and waits here until the server has it.
import { isRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { tzOffsetMinutes } from '../../../shared/grow/days.ts';
import { cleanGoal, DEFAULT_GOAL, type GoalId } from '../../../shared/grow/play/goals.ts';
import type { EmailsAnswer, WagerAnswer } from '../../../shared/grow/snapshot.ts';
import { isServerGrowState } from '../../../shared/grow/view.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { getSettings } from '../../core/store/settings.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { growFile, saveAndAnnounce, saveGrowFile, type GoalChoice, type WagerChoice } from './grow-file.ts';
import { dayAt, progressView, serverFacts } from './progress.ts';
import { askServer, HOSTED_ONLY, isSignedIn, type GrowAnswer } from './requests.ts';

const REFRESH_AT_MOST_EVERY_MS = 5 * MINUTE_MS;
const WAGER_REFUSED = 409;

let triedAt = 0;
let inFlight: Promise<void> | undefined;

const language = () => uiLanguageOf(getSettings());

export function resetSync(): void {
  triedAt = 0;
  inFlight = undefined;
}

/** The user left. What the server had of them goes, and comes back with its answer if they do. */
export function forgetServerProgress(): void {
  resetSync();
  const file = growFile();
  file.server = null;
  file.fetchedAt = 0;
  file.goals = file.goals.filter(({ synced }) => !synced);
  file.wagers = file.wagers.filter(({ synced }) => !synced);
  saveAndAnnounce();
}

/** The next account chooses a goal of its own. */
export function askForGoalAgain(): void {
  growFile().goalAsked = false;
  saveGrowFile();
}

function accept({ ok, body }: GrowAnswer): void {
  if (!ok || !isServerGrowState(body)) return;
  const file = growFile();
  file.server = body;
  file.fetchedAt = Date.now();
  const { goals = [], wagers = [] } = serverFacts() ?? {};
  for (const mine of file.goals)
    mine.synced ||= goals.some(({ day, goal }) => day === mine.day && goal === mine.goal);
  for (const mine of file.wagers) mine.synced ||= wagers.includes(mine.day);
  file.goalAsked ||= goals.length > 0;
  saveAndAnnounce();
}

async function sendGoal(choice: GoalChoice): Promise<void> {
  const body = { dailyGoal: choice.goal, goalDay: choice.day, tzOffsetMin: tzOffsetMinutes() };
  if (!(await askServer('/api/grow/prefs', body)).ok) return;
  choice.synced = true;
  saveGrowFile();
}

async function sendWager(choice: WagerChoice): Promise<GrowAnswer> {
  const answer = await askServer('/api/grow/wager', { day: choice.day, tzOffsetMin: tzOffsetMinutes() });
  if (answer.ok) {
    choice.synced = true;
    saveGrowFile();
  } else if (answer.status === WAGER_REFUSED) {
    growFile().wagers = growFile().wagers.filter(({ day }) => day !== choice.day);
    saveAndAnnounce();
  }
  return answer;
}

async function exchange(): Promise<void> {
  const { goals, wagers } = growFile();
  for (const choice of goals) if (!choice.synced) await sendGoal(choice);
  for (const choice of wagers) if (!choice.synced) await sendWager(choice);
  accept(await askServer(`/api/grow?lang=${language()}&tz=${tzOffsetMinutes()}`));
}

/** Never rejects. A caller joins the refresh that is under way. */
export async function refreshGrow({ force = false } = {}): Promise<void> {
  if (!inFlight && isSignedIn() && (force || Date.now() - triedAt >= REFRESH_AT_MOST_EVERY_MS)) {
    triedAt = Date.now();
    inFlight = exchange().finally(() => (inFlight = undefined));
  }
  await inFlight;
}

async function setGoal(goal: GoalId): Promise<void> {
  const file = growFile();
  const choice = { day: dayAt(), goal, synced: false };
  file.goals = [...file.goals.filter(({ day }) => day !== choice.day), choice];
  file.goalAsked = true;
  saveAndAnnounce();
  await sendGoal(choice);
  if (choice.synced) void refreshGrow({ force: true });
}

/** Anything but a goal skips the question, which leaves a user without a goal with the default one. */
export async function chooseGoal(answer: unknown): Promise<void> {
  const goal = cleanGoal(answer);
  const file = growFile();
  if (!goal && (file.goals.length > 0 || serverFacts()?.goals.length)) {
    file.goalAsked = true;
    return saveGrowFile();
  }
  await setGoal(goal ?? DEFAULT_GOAL);
  noteUse('habit', `goal:${goal ?? 'skipped'}`);
}

export async function startWager(): Promise<Omit<WagerAnswer, 'snapshot'>> {
  const { canWager, today } = progressView().play;
  if (!canWager) return { ok: false, reason: 'cannot' };
  const file = growFile();
  const choice = { day: today, synced: false };
  file.wagers = [...file.wagers.filter(({ day }) => day !== today), choice];
  saveAndAnnounce();
  const answer = await sendWager(choice);
  if (answer.status === WAGER_REFUSED) return { ok: false, reason: 'refused' };
  accept(answer);
  noteUse('habit', 'wager_started');
  return { ok: true };
}

export async function setEmails(on: boolean): Promise<Omit<EmailsAnswer, 'snapshot'>> {
  const request = { emails: on, uiLanguage: language(), tzOffsetMin: tzOffsetMinutes() };
  const { ok, status, body } = await askServer('/api/grow/prefs', request);
  if (!ok) return { ok, hostedOnly: status === HOSTED_ONLY };
  const file = growFile();
  if (file.server && isRecord(body)) file.server = { ...file.server, emails: body.emails !== false };
  saveAndAnnounce();
  return { ok };
}

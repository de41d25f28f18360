// The answer that every page about progress draws from.
import { momentsOf, planMoments } from '../../../shared/grow/moments.ts';
import type { GrowSnapshot } from '../../../shared/grow/snapshot.ts';
import { visibleMainWindow } from '../../core/windows/main-window.ts';
import { getSettings } from '../../core/store/settings.ts';
import { growFile, saveGrowFile } from './grow-file.ts';
import { progressView } from './progress.ts';
import { isSignedIn } from './requests.ts';
import { tipOnHome, wordTip } from './tip-of-day.ts';

function asksGoal(goal: string | null): boolean {
  const { goals, goalAsked } = growFile();
  return goal === null && goals.length === 0 && !goalAsked && getSettings().onboarding.done !== false;
}

/** The main window shows the tour's invitation or the question for a goal, which nothing else should cover. */
export function asksFirstQuestions(): boolean {
  if (!visibleMainWindow() || getSettings().onboarding.done === false) return false;
  return !getSettings().tour || asksGoal(progressView(Date.now()).play.goal.id);
}

export function snapshot(now = Date.now()): GrowSnapshot {
  const file = growFile();
  const view = progressView(now);
  const { today, goal } = view.play;
  const { queue, quiet } = planMoments(momentsOf(view, now), new Set(file.celebrated));
  if (quiet.length > 0) {
    file.celebrated.push(...quiet);
    saveGrowFile();
  }
  const tip = tipOnHome(today);
  return {
    view,
    prefs: file.prefs,
    tip: tip && { id: tip.id, route: tip.route, ...wordTip(tip) },
    moments: queue,
    celebrate: queue[0] ?? null,
    askGoal: asksGoal(goal.id),
    signedIn: isSignedIn(),
  };
}

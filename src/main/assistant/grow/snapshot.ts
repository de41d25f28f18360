// The answer that every page about progress draws from.
import { momentsOf, planMoments } from '../../../shared/grow/moments.ts';
import type { GrowSnapshot } from '../../../shared/grow/snapshot.ts';
import { getSettings } from '../../core/store/settings.ts';
import { growFile, saveGrowFile } from './grow-file.ts';
import { progressView } from './progress.ts';
import { isSignedIn } from './requests.ts';
import { tipOfDay, wordTip } from './tip-of-day.ts';

export function snapshot(now = Date.now()): GrowSnapshot {
  const file = growFile();
  const view = progressView(now);
  const { today, goal } = view.play;
  const { queue, quiet } = planMoments(momentsOf(view, now), new Set(file.celebrated));
  if (quiet.length > 0) {
    file.celebrated.push(...quiet);
    saveGrowFile();
  }
  const tip = file.cardDismissedDay === today ? null : tipOfDay(today);
  const hasChosen = goal.id !== null || file.goals.length > 0 || file.goalAsked;
  return {
    view,
    prefs: file.prefs,
    tip: tip && { id: tip.id, route: tip.route, ...wordTip(tip) },
    moments: queue,
    celebrate: queue[0] ?? null,
    askGoal: !hasChosen && getSettings().onboarding.done !== false,
    signedIn: isSignedIn(),
  };
}

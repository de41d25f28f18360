// The pages' calls about progress and the day card.
import { focusRefreshDue } from '../../../shared/basics/cached-call.ts';
import { asRecord } from '../../../shared/basics/records.ts';
import { momentKind } from '../../../shared/grow/moments.ts';
import { cleanPrefs } from '../../../shared/grow/notification-rules.ts';
import { handle } from '../../core/bridge/handle.ts';
import { nextTurn } from '../../core/process/pacer.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { fetchBoard, hideFromBoard } from './board.ts';
import { fetchDayCard } from './day-card/service.ts';
import { growFile, saveAndAnnounce, saveGrowFile } from './grow-file.ts';
import { dayAt, historyDays } from './progress.ts';
import { snapshot } from './snapshot.ts';
import { chooseGoal, refreshGrow, setEmails, startWager } from './sync.ts';
import { answerTipCard } from './tip-of-day.ts';

function noteCelebrated(key: unknown): boolean {
  const { celebrated } = growFile();
  if (typeof key === 'string' && !celebrated.includes(key)) {
    celebrated.push(key);
    saveGrowFile();
    noteUse('habit', `celebrated:${momentKind(key)}`);
  }
  return true;
}

export function installGrowHandlers(): void {
  handle('grow:get', async (hasFocus) => {
    if (hasFocus && focusRefreshDue(growFile().fetchedAt, Date.now(), dayAt)) void refreshGrow();
    // Years of days hold the loop for less when the history is counted in a turn of its own.
    historyDays();
    await nextTurn();
    return snapshot();
  });
  handle('grow:prefs', (patch: unknown) => {
    growFile().prefs = cleanPrefs({ ...growFile().prefs, ...asRecord(patch) });
    saveAndAnnounce();
    return snapshot();
  });
  handle('grow:emails', async (on: unknown) => ({ ...(await setEmails(on === true)), snapshot: snapshot() }));
  handle('grow:tip', (id, outcome) => {
    answerTipCard(id, outcome);
    return snapshot();
  });
  handle('grow:celebrated', noteCelebrated);
  handle('grow:board', fetchBoard);
  handle('grow:boardHide', (hidden: unknown) => hideFromBoard(hidden === true));
  handle('grow:goal', async (goal) => {
    await chooseGoal(goal);
    return snapshot();
  });
  handle('grow:wager', async () => ({ ...(await startWager()), snapshot: snapshot() }));

  handle('day:get', fetchDayCard);
  handle('day:used', (use) => {
    if (use === 'ask') noteUse('day_card', 'asked');
    if (use === 'tip') noteUse('day_card', 'tip_opened');
    return true;
  });
}

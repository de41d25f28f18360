// Requests that need no run: starting live mode, incognito, alarms and reminders, opening an app, and songs.
import type { ActionPlan } from '../../../shared/commands/action-plan.ts';
import { incognitoCommand } from '../../../shared/settings/incognito-command.ts';
import { startRealtime } from './live/live-mode.ts';
import { isRealtimeStart } from './live/phrases.ts';
import type { TakenAnswer } from '../../agent/runs/slots.ts';
import { triageSlots } from '../../agent/reasoning/triage/slots.ts';
import { commandContext } from '../commands/recognise/context.ts';
import { parseAction } from '../commands/recognise/decide.ts';
import { runAction } from '../commands/run/run-action.ts';
import { logger } from '../../core/log/logger.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { getSettings } from '../../core/store/settings.ts';
import { dictationState } from '../../dictation/session/state.ts';
import { barStatus } from '../../dictation/session/surroundings.ts';
import { handleSpokenAlarm, handleSpokenReminder } from '../../personal/notes/spoken-alarms/run.ts';
import { namesPlayingSong, playsNamedSong } from '../../studio/music/spoken/take-requests.ts';

const alarmLog = logger('alarm');
const openLog = logger('open');

function startsLiveMode(sentence: string): boolean {
  if (!isRealtimeStart(sentence)) return false;
  startRealtime('asked for in a task');
  return true;
}

function switchesIncognito(sentence: string): boolean {
  const wanted = incognitoCommand(sentence);
  if (!wanted) return false;
  setIncognito(wanted === 'on');
  barStatus(
    wanted === 'on' ? 'Incognito: nothing is saved, memory is read-only.' : 'Incognito is off.',
    'done',
  );
  return true;
}

function asksToBeTold(sentence: string): boolean | TakenAnswer {
  try {
    const result = handleSpokenAlarm(sentence) ?? handleSpokenReminder(sentence);
    if (!result) return false;
    alarmLog.info(`the agent was asked for an alarm or a reminder — ${result.ok ? 'done' : 'not done'}`);
    barStatus(result.text, result.ok ? 'done' : 'failed');
    return { ok: result.ok, answer: result.text };
  } catch (error) {
    alarmLog.warn('could not handle that alarm or reminder; the agent will:', error);
    return false;
  }
}

async function openApp(action: ActionPlan): Promise<void> {
  const startedAt = Date.now();
  barStatus(action.label, 'working');
  try {
    const { ok, error } = await runAction(action);
    openLog.info(
      `fast path: "${action.label}" in ${Date.now() - startedAt}ms — ${ok ? 'done' : error || 'failed'}`,
    );
    if (ok) barStatus(action.label, 'done');
    else barStatus(`That didn't open — ${error || 'nothing happened'}`, 'failed');
  } catch (error) {
    openLog.warn('fast path failed:', error);
    barStatus("That didn't open", 'failed');
  }
}

function opensApp(sentence: string): boolean {
  // "Open the snippets page" names no app: the agent shows Dorvane's own pages.
  if (!getSettings().voiceActionsEnabled || triageSlots.dorvaneIntent.current?.(sentence)) return false;
  try {
    const action = parseAction(sentence, commandContext(dictationState.lastFocusContext));
    if (action?.kind !== 'open') return false;
    void openApp(action);
    return true;
  } catch (error) {
    openLog.warn('could not read that as an app to open; the agent will:', error);
    return false;
  }
}

/** What it set off is not waited for. */
export function songInterceptor(sentence: string): boolean | TakenAnswer {
  const takers = [
    startsLiveMode,
    switchesIncognito,
    asksToBeTold,
    opensApp,
    playsNamedSong,
    namesPlayingSong,
  ];
  for (const takes of takers) {
    const taken = takes(sentence);
    if (taken) return taken;
  }
  return false;
}

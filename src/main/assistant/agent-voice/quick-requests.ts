// Requests that need no run: starting live mode, incognito, meeting notes, alarms and reminders, opening an app, and songs.
import { said } from '../../../shared/language/said.ts';
import { incognitoCommand } from '../../../shared/settings/incognito-command.ts';
import { startRealtime } from './live/live-mode.ts';
import { isRealtimeStart } from './live/phrases.ts';
import type { SpokenRequest } from '../../agent/runs/request.ts';
import type { TakenAnswer } from '../../agent/runs/slots.ts';
import { triageSlots } from '../../agent/reasoning/triage/slots.ts';
import { commandContext } from '../commands/recognise/context.ts';
import { parseAction } from '../commands/recognise/decide.ts';
import { doneText } from '../commands/tables/done-texts.ts';
import { plainlyOpens } from '../commands/recognise/prepare.ts';
import { describeOutcome, runAction } from '../commands/run/run-action.ts';
import { logger } from '../../core/log/logger.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { getSettings } from '../../core/store/settings.ts';
import { dictationState } from '../../dictation/session/state.ts';
import { barStatus } from '../../dictation/session/surroundings.ts';
import { steersMeeting } from '../../personal/meetings/spoken/meeting-branch.ts';
import { handleSpokenAlarm, handleSpokenReminder } from '../../personal/notes/spoken-alarms/run.ts';
import { namesPlayingSong, playsNamedSong } from '../../studio/music/spoken/take-requests.ts';

const alarmLog = logger('alarm');
const openLog = logger('open');

type Asked = Partial<Pick<SpokenRequest, 'trigger' | 'heard'>>;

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
    wanted === 'on'
      ? said('Incognito: nothing is saved but what you set up, and memory is read-only.')
      : said('Incognito is off.'),
    'done',
  );
  return true;
}

function asksToBeTold(sentence: string, { trigger, heard = sentence }: Asked): boolean | TakenAnswer {
  try {
    const result =
      handleSpokenAlarm(heard) ??
      handleSpokenAlarm(sentence) ??
      handleSpokenReminder(sentence, { trigger, heard });
    if (!result) return false;
    alarmLog.info(`the agent was asked for an alarm or a reminder — ${result.ok ? 'done' : 'not done'}`);
    barStatus(result.text, result.ok ? 'done' : 'failed');
    return { ok: result.ok, answer: result.text };
  } catch (error) {
    alarmLog.warn('could not handle that alarm or reminder; the agent will:', error);
    return false;
  }
}

/** Only by name. What such a name does not open, the agent may know as a file, a page or a piece of work. */
async function opensApp(sentence: string): Promise<boolean | TakenAnswer> {
  // "Open the snippets page" names no app: the agent shows Dorvane's own pages.
  if (!getSettings().voiceActionsEnabled || triageSlots.dorvaneIntent.current?.(sentence)) return false;
  const action = plainlyOpens(sentence)
    ? parseAction(sentence, commandContext(dictationState.lastFocusContext))
    : null;
  if (action?.kind !== 'open' || action.precedingText) return false;
  const result = await runAction(action);
  openLog.info(`fast path: ${describeOutcome(result, result.label)}`);
  if (!result.ok) return false;
  const done = result.words ? doneText(result.words) : result.label;
  barStatus(done, 'done');
  return { ok: true, answer: `${done}.` };
}

export async function songInterceptor(sentence: string, request: Asked = {}): Promise<boolean | TakenAnswer> {
  const takers = [
    startsLiveMode,
    switchesIncognito,
    steersMeeting,
    asksToBeTold,
    opensApp,
    playsNamedSong,
    namesPlayingSong,
  ];
  for (const takes of takers) {
    const taken = await takes(sentence, request);
    if (taken) return taken;
  }
  return false;
}

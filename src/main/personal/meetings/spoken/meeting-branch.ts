// The part of meetings in a dictation: "take notes", "stop taking notes".
import type { SpokenBranch } from '../../../dictation/branches/spoken-dictation.ts';
import { logger } from '../../../core/log/logger.ts';
import { pauseMeeting, startMeeting } from '../session/start.ts';
import { meetState } from '../session/state.ts';
import { stopMeeting } from '../session/stop.ts';
import { meetCommand, type MeetCommand } from './meet-command.ts';

const COMMANDS: Record<MeetCommand, () => unknown> = {
  start: () => startMeeting(),
  stop: () => stopMeeting('the user said so'),
  pause: () => pauseMeeting(true),
  resume: () => pauseMeeting(false),
};

/**
 * Whether the words steer a meeting. Without one, "end notes" is a text like any other. Writing a meeting up takes minutes,
 * which whoever heard the command must not wait for.
 */
export function steersMeeting(text: string): boolean {
  const command = meetCommand(text);
  if (!command || (command !== 'start' && !meetState().live)) return false;
  logger('meet').info(`heard a meeting command: ${command}`);
  void COMMANDS[command]();
  return true;
}

export const meetingBranch: SpokenBranch = (dictation) => {
  if (!steersMeeting(dictation.text)) return undefined;
  dictation.showFinal('');
  return {};
};

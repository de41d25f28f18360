// The part of meetings in a dictation: "take notes", "stop taking notes".
import type { SpokenBranch } from '../../../dictation/branches/spoken-dictation.ts';
import { logger } from '../../../core/log/logger.ts';
import { pauseMeeting, startMeeting } from '../session/start.ts';
import { stopMeeting } from '../session/stop.ts';
import { meetCommand, type MeetCommand } from './meet-command.ts';

const COMMANDS: Record<MeetCommand, () => unknown> = {
  start: () => startMeeting(),
  stop: () => stopMeeting('the user said so'),
  pause: () => pauseMeeting(true),
  resume: () => pauseMeeting(false),
};

/** Writing a meeting up takes minutes, which whoever heard the command must not wait for. */
export function steerMeeting(command: MeetCommand): void {
  logger('meet').info(`heard a meeting command: ${command}`);
  void COMMANDS[command]();
}

export const meetingBranch: SpokenBranch = (dictation) => {
  const command = meetCommand(dictation.text);
  if (!command) return undefined;
  steerMeeting(command);
  dictation.showFinal('');
  return {};
};

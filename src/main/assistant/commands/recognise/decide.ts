// Decides whether a transcript is a command, words followed by a command, or just words.
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import type { CommandContext } from './context.ts';
import { sendPlan } from './keys.ts';
import { matchCommand } from './match-command.ts';
import { sendTail } from './send-tail.ts';
import { matchTrailingCommand } from './trailing.ts';

export function parseAction(utterance: string, context: CommandContext): ActionPlan | null {
  const transcript = utterance.trim();
  const whole = matchCommand(transcript, context);
  if (whole) return whole;
  const precedingText = sendTail(transcript);
  if (precedingText === null) return matchTrailingCommand(transcript, context);
  return { ...sendPlan(precedingText ? 'spoken send (trailing)' : 'spoken send'), precedingText };
}

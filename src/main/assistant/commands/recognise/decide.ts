// Decides whether a transcript is a command, words followed by a command, or just words.
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import type { CommandContext } from './context.ts';
import { sendPlan } from './keys.ts';
import { matchCommand } from './match-command.ts';
import { sendTail } from './send-tail.ts';
import { matchTrailingCommand } from './trailing.ts';

export interface CommandDecision {
  transcript: string;
  /** The words taken as the command. */
  phrase: string;
  treatedAs: 'command' | 'words';
  /** The text to type. */
  types: string;
  why: string;
}

function findCommand(transcript: string, context: CommandContext): ReturnType<typeof matchTrailingCommand> {
  const whole = matchCommand(transcript, context);
  if (whole) return { plan: whole, phrase: transcript, why: `${whole.reason}, the whole utterance` };
  const send = sendTail(transcript);
  if (!send) return matchTrailingCommand(transcript, context);
  const plan = sendPlan(send.text ? 'spoken send (trailing)' : 'spoken send');
  return {
    plan: { ...plan, precedingText: send.text },
    phrase: transcript.slice(send.text.length).trim(),
    why: send.why,
  };
}

export function decideAction(
  utterance: string,
  context: CommandContext,
): { plan: ActionPlan | null; decision: CommandDecision } {
  const transcript = utterance.trim();
  const found = findCommand(transcript, context);
  if (!found) {
    const why = 'no rule matched it as an instruction';
    return { plan: null, decision: { transcript, phrase: '', treatedAs: 'words', types: transcript, why } };
  }
  const { plan, phrase, why } = found;
  return { plan, decision: { transcript, phrase, treatedAs: 'command', types: plan.precedingText, why } };
}

export function parseAction(utterance: string, context: CommandContext): ActionPlan | null {
  return decideAction(utterance, context).plan;
}

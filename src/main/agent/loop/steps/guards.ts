// The reasons for which a step is not run, in the order in which they are looked for.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { said } from '../../../../shared/language/said.ts';
import { HIDDEN } from '../../../core/files/secret-text.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { checkTarget, describeTarget, targetKey } from '../../model/aim/targets.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { pressedInVain, timesAnswered } from '../../reasoning/limits/circle-watch.ts';
import { signatureOf } from '../../reasoning/limits/signature.ts';
import { askModeAllows, askModeRefusal } from '../../safety/ask-mode.ts';
import { readDocText } from '../../safety/editing/doc-text.ts';
import { checkEdit, copyFirst, type EditRefusal, noteSnapshot } from '../../safety/editing/edit-guard.ts';
import { readsConnector } from '../../tools/guards.ts';
import { closest } from '../../tools/closest.ts';
import { renderError } from '../../tools/failure.ts';
import { allToolNames, findTool } from '../../tools/registry.ts';
import { unaskedPress } from '../reply/approval.ts';
import { isFoundToLook } from '../reply/pressed-labels.ts';
import type { RunSession } from '../session.ts';
import { searchBudget, type StepGuard, type StepRefusal } from '../slots.ts';
import { stateFor, surfaceActedOn } from './batch.ts';
import { calendarGuard, recipientsGuard } from './routine-guards.ts';

const log = logger('agent');

const MAX_ATTEMPTS_PER_STEP = 2;
const MAX_SAME_ANSWERS = 3;
const DEAD_TARGET_PRESSES = 2;

const EDIT_ERRORS: Record<EditRefusal['code'], string> = {
  WOULD_REPLACE_ALL: 'Would have replaced the whole document; not run.',
  COPY_FIRST: 'Needs a copy of the document first; not run.',
};

function unknownTool(_run: RunSession, { tool }: ToolCall): StepRefusal | null {
  if (findTool(tool)) return null;
  const names = allToolNames();
  const near = closest(tool, names);
  return {
    code: 'NO_SUCH_TOOL',
    text: `FAILED [NO_SUCH_TOOL]: there is no tool called "${tool}".${near ? ` HINT: did you mean "${near}"?` : ''}\nThe tools are: ${names.join(', ')}`,
    error: near ? `No such tool. Did you mean ${near}?` : 'No such tool.',
    words: said('no tool called "{tool}"', { tool }),
  };
}

async function askModeOnly(run: RunSession, call: ToolCall): Promise<StepRefusal | null> {
  const { tool, args } = call;
  if (run.policy.mode !== 'ask') return null;
  const facts = { observation: isObservation(tool), connectorRead: readsConnector(tool, args) };
  if (askModeAllows(tool, args, facts) || (await isFoundToLook(run, call))) return null;
  return {
    code: 'ASK_MODE',
    text: askModeRefusal(call),
    error: 'Ask mode only reads and answers.',
    words: said('not run: Ask mode only reads'),
    carryOn: true,
  };
}

function repeatedCall(run: RunSession, call: ToolCall): StepRefusal | null {
  if (!FLAGS.retries) return null;
  const attempt = attemptOf(run, call);
  const times = timesAnswered(run.stepMemory.circle, signatureOf(call.tool, call.args));
  if (times >= MAX_SAME_ANSWERS) {
    return {
      code: 'GOING_IN_CIRCLES',
      text: `FAILED [GOING_IN_CIRCLES]: you have run this exact call ${times} times and got back the same thing every time. It will not be run again. The result is not going to change — get what you need another way, or finish with "done" and tell the user what you could not do.`,
      error: `Ran it ${times} times and got the same result each time; stopped repeating it.`,
    };
  }
  const presses = pressedInVain(run.stepMemory.circle, signatureOf(call.tool, call.args));
  if (presses !== null) {
    return {
      code: 'GOING_IN_CIRCLES',
      text: `FAILED [GOING_IN_CIRCLES]: you have made this exact press ${presses} times. It will not be made again. Get where you want another way, such as by an address, a search or a field to type into, or finish with "done" and tell the user how far you came.`,
      error: `Pressed it ${presses} times; stopped repeating it.`,
    };
  }
  if (attempt <= MAX_ATTEMPTS_PER_STEP) return null;
  return {
    code: 'GIVING_UP',
    text: `FAILED [GIVING_UP]: this exact call has now failed ${attempt - 1} times in a row. It will not be run again. Do something different: a different tool, a different target, or finish with "done" and tell the user plainly what you could not do.`,
    error: `Failed ${attempt - 1} times in a row; stopped repeating it.`,
  };
}

function missingTarget(run: RunSession, { tool, args }: ToolCall): StepRefusal | null {
  const { rejected } = run.stepMemory;
  const signature = signatureOf(tool, args);
  if (rejected.has(signature)) {
    return {
      code: 'NO_TARGET',
      text: 'FAILED [NO_TARGET]: this exact call was already refused because it does not say what to act on, and it has not changed. It will not be checked again. Send the target — a ref from the list you were given — or do something else entirely.',
      error: 'Called again with nothing to act on.',
    };
  }
  const state = stateFor(run, tool);
  const missing = checkTarget(tool, args, state);
  if (!missing) return null;
  rejected.add(signature);
  return {
    code: missing.code,
    text: renderError(missing, 0),
    error: missing.message,
  };
}

function deadTarget(run: RunSession, { tool, args }: ToolCall): StepRefusal | null {
  const state = stateFor(run, tool);
  const key = FLAGS.retries ? targetKey(tool, args, state) : null;
  if (!key || (run.stepMemory.dead.get(key) ?? 0) < DEAD_TARGET_PRESSES) return null;
  const target = describeTarget(args, state);
  const where = surfaceActedOn(tool) === 'screen' ? 'window' : 'page';
  return {
    code: 'DEAD_TARGET',
    text: `FAILED [DEAD_TARGET]: ${target} has been pressed twice and the ${where} did not change either time, so it is not going to change this time. Something else is needed: a different control, a different route to the same thing, or finish with "done" and say plainly what would not respond.`,
    error: `Pressed ${target} twice with no effect; stopped pressing it.`,
  };
}

/** Null once the document's text is safely kept. */
async function keepCopy(run: RunSession, docId: string): Promise<EditRefusal | null> {
  const { editGuard } = run.stepMemory;
  const text = await readDocText(docId, run.task.signal);
  if (text === null) return copyFirst(editGuard, docId);
  noteSnapshot(editGuard, docId, text);
  log.info(`kept a copy of the Google Doc's text before its first edit (${text.length} characters)`);
  return null;
}

async function destructiveEdit(run: RunSession, { tool, args }: ToolCall): Promise<StepRefusal | null> {
  const check = checkEdit(run.stepMemory.editGuard, tool, args);
  const refusal = check && 'snapshot' in check ? await keepCopy(run, check.snapshot) : check;
  return (
    refusal && {
      ...refusal,
      error: EDIT_ERRORS[refusal.code],
    }
  );
}

const withinBudget: StepGuard = (run, call) => searchBudget.current?.(run, call) ?? null;

/** What the model is given in place of a password or the like, said in the request or read on this computer. It says nothing to anybody. */
const REFERENCES = ['[SECRET_REF:', HIDDEN];

function sendsReference(_run: RunSession, { tool, args }: ToolCall): StepRefusal | null {
  const written = JSON.stringify(args);
  const reference = REFERENCES.find((mark) => written.includes(mark));
  if (factsOf(tool)?.sends === 'none' || !reference) return null;
  return {
    code: 'SECRET_REFERENCE',
    text: `FAILED [SECRET_REFERENCE]: the text holds ${reference.replace(/:$/, ':…]')}, which stands for a secret of the person's that you never see. It would go out as it stands. Leave that part out, and tell the person to add the secret themselves.`,
    error: 'It would have sent a placeholder in place of a secret.',
    words: said('not run: it would have sent a placeholder'),
  };
}

/** A step that these refuse does not count as an attempt. */
const ADMISSION: readonly StepGuard[] = [
  withinBudget,
  unknownTool,
  askModeOnly,
  sendsReference,
  unaskedPress,
];
const GUARDS: readonly StepGuard[] = [
  repeatedCall,
  missingTarget,
  deadTarget,
  calendarGuard,
  recipientsGuard,
  destructiveEdit,
];

async function firstRefusal(
  guards: readonly StepGuard[],
  run: RunSession,
  call: ToolCall,
): Promise<StepRefusal | null> {
  for (const guard of guards) {
    const refusal = await guard(run, call);
    if (refusal) return refusal;
  }
  return null;
}

/** Which try in a row of this exact call is under way; 0 when none is. */
export function attemptOf({ stepMemory }: RunSession, { tool, args }: ToolCall): number {
  return stepMemory.attempts.get(signatureOf(tool, args)) ?? 0;
}

export async function refusalOf(run: RunSession, call: ToolCall): Promise<StepRefusal | null> {
  const refusal = await firstRefusal(ADMISSION, run, call);
  if (refusal) return refusal;
  run.stepMemory.attempts.set(signatureOf(call.tool, call.args), attemptOf(run, call) + 1);
  return firstRefusal(GUARDS, run, call);
}

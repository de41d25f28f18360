// Recognises the user's own phrases in a dictation or in a request to the agent, and sets them off.
import { type ActionPlan, type ActionResult, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { COMMAND_FAILURES } from '../../../../shared/commands/command-failures.ts';
import {
  type AgentRoutine,
  routineTask,
  type VoiceShortcut,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { boundsForWritten } from '../../../../shared/agent/safety/run-bounds.ts';
import { flashCardLine } from '../../../agent/runs/desk/desk.ts';
import { authorityOf, type RunAuthority, type SpokenRequest } from '../../../agent/runs/request.ts';
import type { TakenAnswer } from '../../../agent/runs/slots.ts';
import { startRun } from '../../../agent/runs/start/start-run.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { describeOutcome, failureReason, runAction } from '../run/run-action.ts';
import { doneLabel } from '../tables/done-texts.ts';
import { matchRoutine, matchVoiceShortcut } from './match.ts';
import { shortcutLabel } from './phrases.ts';
import { shortcutPlan } from './plan.ts';
import { readLists } from './store.ts';
import { agreedTo } from './unseen.ts';

const log = logger('shortcuts');

const inWords = wordedBy({
  ...COMMAND_FAILURES,
  '{label} — done.': '{label} — تم.',
  "{label} didn't work: {reason}.": 'لم ينجح {label}: {reason}.',
});

/** Runs a voice command without its having been said. */
export function runVoiceCommand(shortcut: VoiceShortcut, tail = ''): Promise<ActionResult> {
  const plan = shortcutPlan({ item: shortcut, phrase: shortcut.phrases[0] ?? '', tail }, getSettings());
  return runAction({ ...plan, reason: 'voice command test' });
}

export function startRoutine(routine: AgentRoutine, tail: string, authority: RunAuthority): void {
  const { askFirst, byAgent } = routine;
  const held = byAgent ? boundsForWritten({ askFirst }) : { askFirst };
  log.info(`routine "${shortcutLabel(routine)}" → agent${askFirst ? ' (asks first)' : ''}`);
  startRun(routineTask(routine, tail), held, authority).catch((error: unknown) =>
    log.error("the routine's run failed to start:", error),
  );
}

interface SaidCommand {
  command: VoiceShortcut;
  plan: ActionPlan;
}

function commandSaid(transcript: string, shortcuts: readonly VoiceShortcut[]): SaidCommand | null {
  const match = matchVoiceShortcut(transcript, shortcuts);
  if (!match) return null;
  return { command: match.item, plan: shortcutPlan(match, getSettings()) };
}

/** For any plan. One of the user's own counts as a use of theirs once it has done something. */
export async function runSaid(plan: ActionPlan): Promise<ActionResult> {
  const result = await runAction(plan);
  if (plan.kind === 'custom' && result.ok && result.completed > 0) noteUse('shortcut', 'run');
  return result;
}

/** In place of a plan whose steps the user has to see first: nothing is left for whoever asked for it. */
function planOnceAgreed({ command, plan }: SaidCommand): ActionPlan {
  agreedTo(command)
    .then((agreed) => (agreed ? runSaid(plan) : null))
    .catch((error: unknown) => log.error('a new voice command failed:', error));
  return { ...plan, steps: [] };
}

function readListsOrLog(): ReturnType<typeof readLists> {
  try {
    return readLists();
  } catch (error) {
    log.error('could not read the voice commands:', error);
    return { shortcuts: [], routines: [] };
  }
}

/** For a dictation. A routine starts at once, and its plan only names it. */
export function resolveVoiceShortcut(transcript: string): ActionPlan | null {
  const startedAt = Date.now();
  const { shortcuts, routines } = readListsOrLog();
  const said = commandSaid(transcript, shortcuts);
  if (said) {
    const { command, plan } = said;
    log.info(`${plan.reason} — ${plan.steps.length} step(s), matched in ${Date.now() - startedAt}ms`);
    return command.unseen ? planOnceAgreed(said) : plan;
  }
  const match = matchRoutine(transcript, routines);
  if (!match) return null;
  noteUse('shortcut', 'routine');
  startRoutine(match.item, match.tail, { trigger: 'hotkey' });
  return rulePlan(
    'custom',
    doneLabel('Agent: {name}', { name: shortcutLabel(match.item, match.phrase) }),
    [],
    `agent routine "${match.phrase}"`,
  );
}

/** For a request to the agent. True when it was one of the user's phrases. */
export async function resolveForAgent(words: string, request: SpokenRequest): Promise<boolean | TakenAnswer> {
  const { shortcuts, routines } = readLists();
  const said = commandSaid(words, shortcuts);
  if (said) {
    const { command, plan } = said;
    if (!(await agreedTo(command))) return true;
    const result = await runSaid(plan);
    log.info(`${plan.reason} said to the agent — ${describeOutcome(result)}`);
    const { label } = plan;
    const answer = result.ok
      ? inWords('{label} — done.', { label })
      : inWords("{label} didn't work: {reason}.", { label, reason: failureReason(result) });
    if (request.trigger === 'typed') return { ok: result.ok, answer };
    flashCardLine(answer, { isError: !result.ok });
    return true;
  }
  const match = matchRoutine(words, routines);
  if (!match) return false;
  noteUse('shortcut', 'routine');
  startRoutine(match.item, match.tail, authorityOf(request));
  return true;
}

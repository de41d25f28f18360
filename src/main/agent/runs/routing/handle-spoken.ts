// What becomes of a fresh request, spoken or typed, before it is a run.
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { allowedScripts } from '../../../../shared/language/scripts.ts';
import { answeredTask } from '../../../../shared/agent/answered-task.ts';
import { isSpoken } from '../../../../shared/agent/run-trigger.ts';
import { boundsToPassOn } from '../../../../shared/agent/safety/run-bounds.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { isContinuationRequest } from '../../loop/checkpoints/continuation.ts';
import { nonRequestReason, noRequestLine } from '../../reasoning/triage/non-request.ts';
import { flashCardLine, isAgentRunning } from '../desk/desk.ts';
import { authorityOf, type SpokenRequest } from '../request.ts';
import { interceptors, routinesLink, spokenTasks, type TakenAnswer } from '../slots.ts';
import { startRun } from '../start/start-run.ts';
import { resumeRun } from './resume.ts';
import { showOwnAnswer } from './own-answer.ts';
import { saveSpokenTask, type SpokenAnswer } from './spoken-task.ts';

const log = logger('agent');

/** `otherwise` says what happens next, for the log. */
export async function intercepted(
  name: Parameters<typeof interceptors.get>[0],
  text: string,
  request: SpokenRequest,
  otherwise = 'treating the sentence as a task',
): Promise<boolean | TakenAnswer> {
  try {
    return (await interceptors.get(name)?.(text, request)) ?? false;
  } catch (error) {
    log.warn(`the ${name} interceptor threw; ${otherwise}:`, error);
    return false;
  }
}

function dismissedAsNoise(text: string, typed: boolean): boolean {
  const settings = getSettings();
  const reason = nonRequestReason(text, {
    scripts: allowedScripts(resolveChoice(settings.language)),
    typed,
  });
  if (!reason) return false;
  log.info(`ignored a non-request: ${reason}`);
  flashCardLine(noRequestLine(uiLanguageOf(settings) === 'ar', typed), { task: typed ? text : '' });
  return true;
}

function soundsScheduled(text: string, withScreen: boolean): boolean {
  const routines = routinesLink.current;
  return (
    routines !== undefined && routines.looksScheduled(text) && !(withScreen && routines.asksAboutScreen(text))
  );
}

function resumedByWords(text: string, request: SpokenRequest): boolean {
  if (!isContinuationRequest(text) || isAgentRunning()) return false;
  if (resumeRun({ spoken: text }, request)) return true;
  log.info(`${inQuotes(text)} looked like a continuation, but nothing saved matched it`);
  return false;
}

/** True when the words were something other than a new task. */
async function takenElsewhere(
  text: string,
  request: SpokenRequest,
  mustWait: boolean,
): Promise<boolean | TakenAnswer> {
  return (
    (!request.screen && (await intercepted('voice-command', text, request))) ||
    (!mustWait && (await intercepted('jobs', text, request))) ||
    intercepted('song', text, request)
  );
}

/**
 * Resolves when the request has been dealt with: to nothing when it needed neither a run nor an answer, and to null when
 * its run did not start.
 */
export async function handleSpoken(
  words: string,
  request: SpokenRequest,
): Promise<SpokenAnswer | null | undefined> {
  const text = words.trim();
  const bounds = boundsToPassOn(request);
  // A named agent's limits, and those on a stranger's words, hold only in a run of its own. A shortcut, a job or a
  // routine would be free of them.
  const divertible = !bounds.scopes && !bounds.sendsTo && !bounds.mode && !bounds.wordsGrantNothing;
  const withScreen = Boolean(request.screen);
  // Ahead of the test for noise, which a bare "okay" would not pass.
  if (text && divertible && routinesLink.current?.takeAnswer?.(text)) return undefined;
  if (!text || dismissedAsNoise(text, request.trigger === 'typed' || request.trigger === 'again'))
    return undefined;
  const waiting = isSpoken(request.trigger) && spokenTasks.current?.mustWait() ? spokenTasks.current : null;
  const taken = divertible && (await takenElsewhere(text, request, waiting !== null));
  if (taken === true) return undefined;
  if (taken) {
    // A chat shows it itself, and live mode what it does.
    if (!request.saidIn && !/^(?:chat|other)$/.test(request.trigger ?? ''))
      showOwnAnswer(text, { ...taken, trigger: request.trigger });
    return taken;
  }

  const { screen, follows, onStarted } = request;
  const isAnswer = follows?.asked === true;
  if (divertible && !isAnswer && soundsScheduled(text, withScreen)) {
    const saved = await saveSpokenTask(text, request);
    if (saved) return saved;
  }
  if (waiting) {
    waiting.keep(text);
    return undefined;
  }
  if (divertible && !withScreen && resumedByWords(text, request)) return undefined;
  // An earlier task that is run again may have been a routine's, or a job's.
  const userWords = request.trigger === 'again' || bounds.wordsGrantNothing ? undefined : text;
  const task = isAnswer ? answeredTask(follows.task, follows.result, text) : text;
  const finished = await startRun(task, bounds, {
    ...authorityOf(request),
    userWords,
    screen,
    follows,
    onStarted,
  });
  return finished && { ok: finished.ok, answer: finished.result, runId: finished.id };
}

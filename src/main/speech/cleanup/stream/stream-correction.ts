// Turns one transcript into cleaned text through a model. The result is never worse than the words as spoken:
// every failure and every refusal gives those.
import { abortError } from '../../../../shared/basics/errors.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { type CorrectionRoute, correctionRoutes } from '../../../core/routes/correction-routes.ts';
import { PROMPT_CLOSE, PROMPT_OPEN } from '../../../core/routes/server-prompts.ts';
import { POLISH_SYSTEM_PROMPT } from '../../../language/text/cues/polish.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { applyVoiceCommands } from '../../../language/text/format/voice-commands.ts';
import { knownPeople } from '../../../language/text/repair/people.ts';
import type { CleanupContext } from '../../transcription/clip.ts';
import { inAnotherScript, withoutMarkers } from '../calls/reply.ts';
import { mergeAnswer } from '../guards/merge/merge-answer.ts';
import { addedFacts, polishDroppedContent } from '../guards/polish-checks.ts';
import { scriptDrift } from '../guards/script-drift.ts';
import { misheardVocabulary } from '../misheard/vocabulary.ts';
import { basePrompt, withContinuation } from '../prompt/system-prompt.ts';
import { cleanOnce, type CleanupTiming } from './clean-once.ts';
import { type CleanupWindow, cleanupWindows, contextTail } from './windows.ts';

const log = logger('correction');
const polishLog = logger('polish');

const LOGGED_FACTS = 4;

export type CleanupSettings = Pick<
  Settings,
  'correctionMode' | 'voiceCommandsEnabled' | 'language' | 'emojiSkinTone'
>;

interface Job {
  routes: readonly CorrectionRoute[];
  /** Without a continuation note. */
  prompt: string;
  continuation?: string;
  polish: boolean;
  neededBy?: number;
  vocabulary: readonly string[];
  /** What names those whom the program knows: the people, and the place that the text goes to. */
  names: readonly string[];
  signal: AbortSignal;
  onDone?: (timing: CleanupTiming) => void;
}

const listFacts = (facts: readonly string[]) => facts.slice(0, LOGGED_FACTS).join(', ');

/** The answer, with what it lost put back, or the text as said. */
function vetAnswer(said: string, answer: string, { polish, vocabulary, names }: Job): string {
  if (inAnotherScript(answer, said)) {
    log.warn(`model answered in another language — delivering the words as spoken (${answer.length} chars)`);
    return said;
  }
  const drift = scriptDrift(said, answer);
  if (drift) {
    log.warn(`refused the cleanup — ${drift} (${answer.length} chars)`);
    return said;
  }
  if (polish) return answer;
  const { text, verdict, why } = mergeAnswer(said, answer, { vocabulary, names });
  if (verdict === 'restored') log.warn(`kept the cleanup but ${why}`);
  if (verdict === 'refused') log.warn(`refused the cleanup — ${why}`);
  return text;
}

/** Why a polish of the whole text cannot be used, or null. */
function polishFault(said: string, answer: string, { vocabulary }: Job): string | null {
  const added = addedFacts(said, answer, vocabulary);
  if (added.length > 0) return `it added ${added.length} thing(s) nobody said: ${listFacts(added)}`;
  return polishDroppedContent(said, answer);
}

function windowPolishFault(said: string, answer: string, { vocabulary }: Job): string | null {
  const added = addedFacts(said, answer, vocabulary);
  if (added.length > 0) return `added ${added.length} thing(s) nobody said (${listFacts(added)})`;
  const lost = polishDroppedContent(said, answer);
  return lost && `lost the dictation (${lost})`;
}

async function cleanWindow(said: string, job: Job): Promise<string> {
  const prompt = withContinuation(job.prompt, job.continuation);
  const { text } = await cleanOnce({ ...job, prompt, text: said, onToken: () => {} });
  const answer = withoutMarkers(text);
  if (!answer) return said;
  const fault = job.polish ? windowPolishFault(said, answer, job) : null;
  if (fault) polishLog.warn(`a window ${fault} — kept as said`);
  return fault ? said : vetAnswer(said, answer, job);
}

async function cleanInWindows(windows: readonly CleanupWindow[], job: Job): Promise<string> {
  const cleaned = windows.map(async ({ text, separator }, at) => {
    const previous = windows[at - 1];
    const own = previous ? { ...job, continuation: contextTail(previous.text), onDone: undefined } : job;
    return (await cleanWindow(text, own)) + separator;
  });
  return (await Promise.all(cleaned)).join('');
}

/** One streamed call for the whole text. Null when it was a polish and must be refused. */
async function cleanAtOnce(said: string, job: Job, onToken: (piece: string) => void): Promise<string | null> {
  const prompt = withContinuation(job.prompt, job.continuation);
  const streamed = await cleanOnce({ ...job, prompt, text: said, onToken });
  const answer = withoutMarkers(streamed.text);
  if (!answer) {
    if (!streamed.emitted) {
      log.error('all attempts failed — delivering voice-command text');
      onToken(said);
    }
    return said;
  }
  const fault = job.polish ? polishFault(said, answer, job) : null;
  if (!fault) return vetAnswer(said, answer, job);
  polishLog.warn(`refused the edit — ${fault} — cleaning instead`);
  return null;
}

function logPolish(said: string): void {
  const reference = POLISH_SYSTEM_PROMPT.slice(PROMPT_OPEN.length, -PROMPT_CLOSE.length);
  polishLog.info(`editing ${said.length} chars with ${reference}`);
}

/**
 * `text` is the transcript before the spoken formatting commands. What `onToken` receives is only a preview:
 * the caller replaces it with the result. Rejects only when the caller cancels.
 */
export async function streamCorrection(
  settings: CleanupSettings,
  dictionary: readonly { term: string }[],
  clip: CleanupContext,
  text: string,
  signal: AbortSignal,
  onToken: (piece: string) => void,
  onDone?: (timing: CleanupTiming) => void,
): Promise<string> {
  const { formatMode = 'prose', polish = false, continuation, neededBy } = clip;
  const { voiceCommandsEnabled, emojiSkinTone } = settings;
  const spoken = applyVoiceCommands(text, formatMode, voiceCommandsEnabled, { emojiSkinTone, dictionary });
  if (signal.aborted) throw abortError();
  if (formatMode === 'code') {
    log.info('code field — delivering as dictated, no cleanup');
    onToken(spoken);
    return spoken;
  }

  const routes = correctionRoutes(settings, 'dictation');
  if (!routes[0]) {
    log.warn('not signed in — delivering the transcript as spoken');
    return spoken;
  }
  if (polish) logPolish(spoken);
  const prompt = basePrompt(settings, dictionary, clip, spoken);
  const vocabulary = misheardVocabulary(clip.hints?.terms ?? []);
  const names = [...(clip.hints ? knownPeople(lexicon()) : []), clip.contextInstructions ?? ''];
  const job: Job = { routes, prompt, continuation, polish, neededBy, vocabulary, names, signal, onDone };

  const windows = cleanupWindows(spoken);
  if (windows.length > 1) {
    log.info(
      `${spoken.length} chars — ${polish ? 'polishing' : 'cleaning'} ${windows.length} windows at once so none is cut short`,
    );
    const joined = await cleanInWindows(windows, job);
    onToken(joined);
    return joined;
  }

  const cleaned = await cleanAtOnce(spoken, job, onToken);
  return (
    cleaned ??
    streamCorrection(settings, dictionary, { ...clip, polish: false }, text, signal, onToken, onDone)
  );
}

// Proofreads selected text, or edits it when it reads as raw dictation. The guards vet every reply.
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { answerCap } from '../../../core/routes/chat.ts';
import {
  candidatesOf,
  correctionRoutes,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { GroqAuthError, throwRefusal } from '../../../core/routes/retry-rules.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { FIX_EDITOR_PROMPT, looksUnpolished, polishScore } from '../../../language/text/cues/polish.ts';
import { tidyText } from '../../../language/text/tidy/tidy-text.ts';
import { mergeAnswer } from '../guards/merge/merge-answer.ts';
import { scriptDrift } from '../guards/script-drift.ts';
import { withLanguageRules } from '../prompt/system-prompt.ts';
import { askForText, type Question, type TextAnswer } from './ask-for-text.ts';
import { inAnotherScript } from './reply.ts';
import type { SelectionContext } from './rewrite-selection.ts';

const log = logger('fix');

const FIX_SYSTEM_PROMPT = serverPrompt('fix-proofread', 1);

interface Fix {
  text: string;
  system: string;
  user: string;
  editor: boolean;
  /** The answer of last resort: the local repairs, or "" when there were none. */
  local: string;
  isOnlyRoute: boolean;
  /** What each model that rewrote the text invented. */
  rewrote: { by: string; invented: string[] }[];
  /** The first such answer, without what was invented. */
  merged?: string;
}

/** A proofreader who writes this many words of his own rewrites. */
const FEWEST_INVENTED = 2;

/** Whether two answers invented the same words, give or take one. */
function sameInventions(first: readonly string[], second: readonly string[]): boolean {
  const [one, other] = [new Set(first), new Set(second)];
  const shared = one.intersection(other).size;
  return shared >= FEWEST_INVENTED && shared >= Math.max(one.size, other.size) - 1;
}

/** Whether to ask again with an older prompt. */
function learnOlderPrompt(system: string, missing: string): boolean {
  const isNews = learnMissing(missing).length > 0;
  const canRetry = isNews && compatibleText(system).unresolved.length === 0;
  const next = canRetry ? 'asking again with the version it has' : 'keeping the local repairs only';
  log.warn(`the server has no text for ${missing} — ${next}`);
  return canRetry;
}

async function ask(fix: Fix, candidate: TextCandidate, attempt: Attempt): Promise<Outcome<string>> {
  const { text: system, unresolved } = compatibleText(fix.system);
  if (unresolved.length > 0) {
    log.warn(`the server has no version of ${unresolved.join(', ')} — keeping the local repairs only`);
    return { kind: 'end' };
  }
  const question: Question = {
    request: { system, user: fix.user, answerTokens: answerCap(fix.text.length), effort: 'medium' },
    sent: fix.text,
    log,
    noun: 'reply',
    onKeyRefused: fix.isOnlyRoute ? throwRefusal : undefined,
    onPromptsMissing: (missing) => learnOlderPrompt(fix.system, missing),
  };
  const outcome = await askForText(question, candidate, attempt);
  if (outcome.kind !== 'answer') return outcome;
  const answer = vet(fix, outcome.answer);
  return answer === null ? { kind: 'next model' } : { kind: 'answer', answer };
}

/** The answer, or null when the next model should be asked. */
function vet(fix: Fix, { text: reply, by }: TextAnswer): string | null {
  if (inAnotherScript(reply, fix.text) || scriptDrift(fix.text, reply)) {
    log.warn('the model answered in another language — keeping the local repairs only');
    return fix.local;
  }
  // Misspellings and mishearings are what it is asked to put right. Names that it offers are not taken.
  const options = { grammar: true, editor: fix.editor, vocabulary: [] };
  const { text, verdict, why, invented } = mergeAnswer(fix.text, reply, options);
  const rewrote = verdict === 'refused' || (verdict === 'restored' && invented.length >= FEWEST_INVENTED);
  if (!rewrote) {
    if (verdict === 'restored') log.warn(`kept the correction but ${why}`);
    return text;
  }

  // A model that agrees with itself proves nothing.
  if (fix.rewrote.some((earlier) => earlier.by !== by && sameInventions(earlier.invented, invented))) {
    const agreed = mergeAnswer(fix.text, reply, { ...options, allowed: new Set(invented) });
    if (agreed.verdict !== 'refused') {
      log.info(
        `two models made the same ${invented.length} change(s) on their own — taking them as corrections`,
      );
      return agreed.text;
    }
  }
  fix.rewrote.push({ by, invented });
  if (verdict === 'restored') fix.merged ??= text;
  log.warn(`${by} rewrote rather than corrected — ${why}; asking the next model`);
  return null;
}

/**
 * The corrected text; the tidied text when only local repairs could be made; or "" when nothing could be done.
 * Rejects with a `GroqAuthError`.
 */
export async function fixSelection(
  settings: Pick<Settings, 'correctionMode' | 'language'>,
  selection: string,
  { process, surface = 'unknown' }: SelectionContext = {},
): Promise<string> {
  if (!selection.trim()) return '';
  const { text, changed } = tidyText(selection);
  if (changed.length > 0) log.info(`repaired locally before asking the model: ${changed.join(', ')}`);
  const local = text.trim() === selection.trim() ? '' : text;

  const routes = correctionRoutes(settings, 'fix');
  if (routes.length === 0) {
    if (!local) throw new GroqAuthError(SIGN_IN_FIRST);
    return local;
  }

  const editor = looksUnpolished(text);
  if (editor)
    log.info(`this reads as dictated speech (score ${polishScore(text)}) — editing rather than proofreading`);
  const place = process
    ? `The text is in "${process}" (${surface}). Match the conventions of that surface.\n`
    : '';
  const fix: Fix = {
    text,
    system: withLanguageRules(editor ? FIX_EDITOR_PROMPT : FIX_SYSTEM_PROMPT, text, settings),
    user: `${place}TEXT:\n<<<${text}>>>`,
    editor,
    local,
    isOnlyRoute: routes.length === 1,
    rewrote: [],
  };

  const answer = await askInTurn(candidatesOf(routes), ASK.fix, undefined, (candidate, attempt) =>
    ask(fix, candidate, attempt),
  );
  return answer ?? fix.merged ?? local;
}

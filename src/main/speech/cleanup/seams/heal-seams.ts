// Asks a model to repair words that were split, doubled or lost where two pieces meet.
import { logger } from '../../../core/log/logger.ts';
import {
  type CorrectionRoute,
  correctionRoute,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { promptsMissing, serverPrompt } from '../../../core/routes/server-prompts.ts';
import { answerCap, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { inAnotherScript, unwrapReply } from '../calls/reply.ts';

const log = logger('chunks');

const HEALING_SYSTEM_PROMPT = serverPrompt('dictation-heal', 1);
/** No further model is tried after this. A request in the air is bounded by the caller's signal alone. */
const HEAL_DEADLINE_MS = 2500;
const MAX_LENGTH_CHANGE = 0.25;

function vetted(repair: string, text: string): string {
  if (inAnotherScript(repair, text)) {
    log.warn('seam repair answered in another language — keeping the stitched text');
    return '';
  }
  const change = repair.length / text.length - 1;
  if (Math.abs(change) <= MAX_LENGTH_CHANGE) return repair;
  log.warn(`seam repair changed the length by ${Math.round(change * 100)}% — keeping the stitched text`);
  return '';
}

/** Null when another model should be asked. */
async function askForRepair(
  route: CorrectionRoute,
  model: string,
  text: string,
  signal?: AbortSignal,
): Promise<string | null> {
  const response = await postChat(
    {
      route,
      model,
      system: HEALING_SYSTEM_PROMPT,
      user: `TEXT:\n<<<${text}>>>`,
      answerTokens: answerCap(text.length),
      purpose: 'dictation-heal',
    },
    signal,
  );
  const missing = promptsMissing(response.headers);
  if (missing) {
    discard(response);
    log.warn(`the server has no text for ${missing} — keeping the stitched text`);
    return '';
  }
  if (!response.ok) {
    discard(response);
    log.warn(`seam repair on "${model}" returned ${response.status}`);
    return null;
  }
  const { content, cutOff } = await readCompletion(response);
  const repair = unwrapReply(content, text);
  return repair && !cutOff ? vetted(repair, text) : null;
}

/** The repaired text, or "" when the stitched text is to stay. Never rejects. */
export async function healSeams(
  settings: RouteSettings,
  stitched: string,
  signal?: AbortSignal,
): Promise<string> {
  const text = stitched.trim();
  const route = correctionRoute(settings);
  if (!text || !route.key) return '';
  const deadline = Date.now() + HEAL_DEADLINE_MS;
  for (const model of route.models) {
    try {
      const repair = await askForRepair(route, model, text, signal);
      if (repair !== null) return repair;
    } catch (error) {
      if (signal?.aborted) break;
      log.warn(`seam repair failed on "${model}":`, error);
    }
    if (Date.now() > deadline) break;
  }
  return '';
}

// Keeps today's card. A local one is made at once, and stays unless the model writes a usable one.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { cacheDecision, cleanCache } from '../../../../shared/grow/day-card/cache.ts';
import {
  candidateTips,
  fallbackCard,
  modelCard,
  withTipOfNow,
  type DayState,
} from '../../../../shared/grow/day-card/card.ts';
import { buildDigest, isQuietDay, type DayDigest } from '../../../../shared/grow/day-card/digest.ts';
import { modelRequest, readModelCard } from '../../../../shared/grow/day-card/model-text.ts';
import { uiLanguageOf, type UiLanguage } from '../../../../shared/settings/settings.ts';
import { broadcastAll } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { askJson } from '../../../core/routes/ask-json.ts';
import { readNotesAhead } from '../../../personal/notes/store/notes.ts';
import { growFile } from '../grow-file.ts';
import { dayAt, featuresUsed } from '../progress.ts';
import { tipKeys } from '../tip-keys.ts';
import { tipOnHome } from '../tip-of-day.ts';
import { readSources } from './sources.ts';

const log = logger('day');

const DAY_QUOTE_BRIEF = serverPrompt('day-quote', 1);
const ANSWER_TOKENS = 400;
const DEADLINE_MS = 25 * SECOND_MS;

const dayCache = new KeptState('daycard.json', cleanCache);
let running: AbortController | undefined;

/** After a change in place. */
const saveDayCard = () => dayCache.note((cache) => cache);

/** Home was opened on that day, and with it the tip of the day. */
export const wasDayCardShown = (day: string) => dayCache.current.shownDay === day;

/** The tip that stands on Home beside the card, or was dismissed there. */
const tipBeside = () => tipOnHome(dayAt())?.id ?? growFile().current?.id;

function dayState(): DayState {
  const { card, attempts } = dayCache.current;
  return {
    card: card && withTipOfNow(card, featuresUsed(), tipKeys(), tipBeside()),
    writing: running !== undefined && attempts <= 1,
  };
}

/** Gives the word for how it went. */
async function writeWithModel(digest: DayDigest, lang: UiLanguage, today: string, signal: AbortSignal) {
  const cache = dayCache.current;
  const tips = candidateTips(digest, featuresUsed(), tipKeys(), tipBeside());
  const options = { label: 'day', maxTokens: ANSWER_TOKENS, deadlineMs: DEADLINE_MS, signal };
  const answer = await askJson(DAY_QUOTE_BRIEF, modelRequest(digest, lang, tips), options);
  const words = readModelCard(answer, lang, tips);
  // The day may have turned, or the language changed, while the model was writing.
  const isStillWanted = cache.card?.madeFor === today && cache.card.lang === lang;
  if (!words || !isStillWanted) return answer ? 'failed:unusable' : 'failed:no_answer';
  cache.card = modelCard(digest, lang, today, words);
  return 'made:model';
}

async function attemptModel(digest: DayDigest, language: UiLanguage, now: number): Promise<void> {
  running = new AbortController();
  const { signal } = running;
  dayCache.current.attempts++;
  dayCache.current.triedAt = now;
  saveDayCard();
  const outcome = await writeWithModel(digest, language, dayAt(now), signal).catch((error: unknown) => {
    log.warn('the card could not be written:', errorMessage(error) || 'unknown error');
    return 'failed:error';
  });
  if (signal.aborted) return;
  noteUse('day_card', outcome, { language });
  running = undefined;
  saveDayCard();
  broadcastAll('day:changed', dayState());
}

export function ensureDayCard(now = Date.now()): DayState {
  const cache = dayCache.current;
  const settings = getSettings();
  const language = uiLanguageOf(settings);
  const decision = cacheDecision(cache, dayAt(now), language, now);
  if (decision === 'use' || decision === 'wait') return dayState();

  const digest = buildDigest(readSources(), now);
  if (decision === 'build') {
    cache.card = fallbackCard(digest, language, dayAt(now), featuresUsed(), tipKeys());
    cache.attempts = 0;
    cache.triedAt = 0;
  }
  if (decision === 'build' && isQuietDay(digest)) {
    saveDayCard();
    noteUse('day_card', 'made:quiet', { language });
  } else if (!running) {
    void attemptModel(digest, language, now);
  }
  return dayState();
}

/** For a page that is about to show the card. */
export async function fetchDayCard(): Promise<DayState> {
  try {
    await readNotesAhead();
    const { card } = ensureDayCard();
    if (card && dayCache.current.shownDay !== dayAt()) {
      dayCache.current.shownDay = dayAt();
      saveDayCard();
      noteUse('day_card', `shown:${card.source}`, { language: card.lang });
    }
  } catch (error) {
    log.warn('get:', errorMessage(error));
  }
  return dayState();
}

export async function checkDayCard(): Promise<void> {
  try {
    await readNotesAhead();
    ensureDayCard();
  } catch (error) {
    log.warn('check:', errorMessage(error));
  }
}

export function closeDayCard(): void {
  running?.abort();
  running = undefined;
  dayCache.forget();
}

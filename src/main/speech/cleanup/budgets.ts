// How long a dictation may wait for its clean-up before the words go out as they were spoken.
import { clamp } from '../../../shared/basics/numbers.ts';
import { within } from '../../../shared/basics/time.ts';
import { scriptShare } from '../../../shared/language/scripts.ts';
import { differing } from '../../core/routes/ask-in-turn.ts';
import {
  candidatesOf,
  type CorrectionProvider,
  correctionRoutes,
  isReasoningModel,
  type RouteSettings,
} from '../../core/routes/correction-routes.ts';

export const CLEANUP_WINDOW_CHARS = 2600;
/** A long text is cleaned in parallel windows, so it takes little longer than one of them. */
const MAX_BUDGETED_CHARS = CLEANUP_WINDOW_CHARS * 1.4;
/** Arabic takes more tokens for the same length. */
const ARABIC_CLEANUP_COST = 1.6;
const STREAM_GRACE_MAX_MS = 700;
const STREAM_CLOSE_MS = 60;
const WRITING_MS_PER_CHAR = { english: 1.2, arabic: 1.6 };

const BUDGETS = {
  deepseek: { baseMs: 1800, perCharMs: 1.5, capMs: 4500 },
  reasoning: { baseMs: 1500, perCharMs: 1.2, capMs: 4000 },
  plain: { baseMs: 900, perCharMs: 1, capMs: 3500 },
};

/** What a waiting caller knows of an answer that is being streamed. */
export interface StreamProgress {
  firstTokenAt: number | null;
  emittedChars: number;
  /** The length of the text that is being cleaned. */
  expectedChars: number;
}

export type RaceOutcome<T> =
  | { value: T; graceMs: number; timedOut?: undefined }
  | { timedOut: true; graceMs: number };

export function cleanupBudgetFor(provider: CorrectionProvider, model: string, length: number): number {
  const ofModel = isReasoningModel(model) ? BUDGETS.reasoning : BUDGETS.plain;
  const { baseMs, perCharMs, capMs } = provider === 'deepseek' ? BUDGETS.deepseek : ofModel;
  return Math.min(capMs, Math.round(baseMs + Math.min(length, MAX_BUDGETED_CHARS) * perCharMs));
}

export function cleanupBudgetMs(settings: RouteSettings, length: number): number {
  const [first] = differing(candidatesOf(correctionRoutes(settings, 'dictation')));
  return cleanupBudgetFor(first?.candidate.route.provider ?? 'groq', first?.answers.model ?? '', length);
}

function arabicShare(text: string): number {
  return scriptShare(text, 'Arabic');
}

function scriptCost(text: string): number {
  return 1 + (ARABIC_CLEANUP_COST - 1) * arabicShare(text);
}

function scaleForScript(ms: number, text: string): number {
  return Math.round(ms * scriptCost(text));
}

export function releaseBudgetMs(text: string, budgetMs: number, capMs: number): number {
  return scaleForScript(Math.min(budgetMs, capMs), text);
}

/** `budgetMs` is a release budget, and so is scaled already. */
export function tailBudgetMs(text: string, budgetMs: number, capMs: number): number {
  return Math.min(budgetMs, scaleForScript(capMs, text));
}

/** The time that an answer under way still needs; 0 when it has not begun or is too far from its end. */
export function streamGraceMs(progress: StreamProgress | null | undefined, text: string): number {
  if (!progress || progress.firstTokenAt === null || progress.emittedChars <= 0) return 0;
  const { english, arabic } = WRITING_MS_PER_CHAR;
  const remaining = Math.max(0, progress.expectedChars - progress.emittedChars);
  const grace = Math.round(remaining * (english + (arabic - english) * arabicShare(text)) + STREAM_CLOSE_MS);
  return grace <= STREAM_GRACE_MAX_MS ? grace : 0;
}

/** Waits for the budget, then for what `grace` grants. Work that is late is left running, and may fail unheard. */
export async function raceWithGrace<T>(
  budgetMs: number,
  work: Promise<T>,
  grace?: () => number,
): Promise<RaceOutcome<T>> {
  const finished = work.then((value) => ({ value }));
  const inTime = await within(Math.max(0, budgetMs), finished, null);
  if (inTime) return { ...inTime, graceMs: 0 };
  const graceMs = clamp(grace?.() ?? 0, 0, STREAM_GRACE_MAX_MS);
  const inGrace = graceMs > 0 ? await within(graceMs, finished, null) : null;
  return inGrace ? { ...inGrace, graceMs } : { timedOut: true, graceMs };
}

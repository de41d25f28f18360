// Where a text call (clean-up, a fix, an edit) goes, and the request fields that each model needs.
import type { Settings } from '../../../shared/settings/settings.ts';
import type { Candidate } from './ask-in-turn.ts';
import { deepseekChat, groqChat, type ModelRoute } from './model-routes.ts';
import { routes } from './route-table.ts';

const REASONING_TOKEN_HEADROOM = 1024;
const POLISH_MODELS = ['openai/gpt-oss-120b', 'qwen/qwen3.8-27b'];
export const CORRECTION_FALLBACK_MODELS = ['openai/gpt-oss-120b', 'openai/gpt-oss-20b'];
const DEEPSEEK_CORRECTION_MODEL = 'deepseek-flash';

export type CorrectionProvider = 'groq' | 'deepseek';
export type CorrectionPurpose = 'dictation' | 'fix' | 'edit';
export type ReasoningEffort = 'low' | 'medium' | 'high';
export type RouteSettings = Pick<Settings, 'correctionMode'>;

export interface CorrectionRoute extends ModelRoute {
  provider: CorrectionProvider;
  /** Tried first to last. */
  models: readonly string[];
}

/** One model of one route, as `askInTurn` takes it. */
export interface TextCandidate extends Candidate {
  route: CorrectionRoute;
}

export interface CorrectionTuning {
  max_tokens: number;
  thinking?: { type: 'disabled' };
  reasoning_effort?: ReasoningEffort | 'none';
}

function groqRoute(models: readonly string[]): CorrectionRoute {
  return { ...groqChat(), provider: 'groq', models };
}

function deepseekRoute(): CorrectionRoute {
  return { ...deepseekChat(), provider: 'deepseek', models: [DEEPSEEK_CORRECTION_MODEL] };
}

function routesInOrder(settings: RouteSettings, mode: CorrectionPurpose): CorrectionRoute[] {
  if (mode === 'edit') return [deepseekRoute()];
  if (mode === 'fix') return [groqRoute(routes().editCleanup), deepseekRoute()];
  const fastFirst = [groqRoute(routes().dictationCleanup), deepseekRoute()];
  return settings.correctionMode === 'fast' ? fastFirst : fastFirst.toReversed();
}

/** The usable routes, in the order to try them. None while the user is signed out. */
export function correctionRoutes(
  settings: RouteSettings,
  mode: CorrectionPurpose = 'edit',
): CorrectionRoute[] {
  return routesInOrder(settings, mode).filter(({ key }) => key);
}

export function candidatesOf(
  routes: readonly CorrectionRoute[],
  modelsOf = ({ models }: CorrectionRoute) => models,
): TextCandidate[] {
  return routes.flatMap((route) =>
    modelsOf(route).map((model) => ({ via: route.provider === 'groq' ? 'cleanup' : 'agent', route, model })),
  );
}

/** The first dictation route. Its key is empty while the user is signed out: test it before sending. */
export function correctionRoute(settings: RouteSettings): CorrectionRoute {
  return (
    correctionRoutes(settings, 'dictation')[0] ??
    (settings.correctionMode === 'fast' ? groqRoute(CORRECTION_FALLBACK_MODELS) : deepseekRoute())
  );
}

/** Such a model always thinks before it answers, which costs tokens and time. */
export function isReasoningModel(model: string): boolean {
  return model.includes('gpt-oss');
}

/** The fields to merge into a chat request: thinking is turned off where it can be, and paid for where it cannot. */
export function correctionTuning(
  provider: CorrectionProvider,
  model: string,
  answerTokens: number,
  effort: ReasoningEffort = 'low',
): CorrectionTuning {
  if (isReasoningModel(model)) {
    const headroom = REASONING_TOKEN_HEADROOM * (effort === 'medium' ? 2 : 1);
    return { max_tokens: answerTokens + headroom, reasoning_effort: effort };
  }
  if (provider === 'deepseek') return { thinking: { type: 'disabled' }, max_tokens: answerTokens };
  return { max_tokens: answerTokens, ...(model.includes('qwen3') && { reasoning_effort: 'none' }) };
}

export function polishModels(route: CorrectionRoute): readonly string[] {
  return route.provider === 'groq' ? [...new Set([...POLISH_MODELS, ...route.models])] : route.models;
}

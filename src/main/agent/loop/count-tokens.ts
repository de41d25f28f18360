// Adds what a call to the model used to the run's own account, by which its limits go.
import type { AskAgentReply } from '../../../shared/agent/model-call.ts';
import { modelIsOnDevice } from '../../core/account/local-api/providers-now.ts';
import { costOf } from '../model/cost/prices.ts';
import type { RunSession } from './session.ts';

export function countTokens({ usage: total, startedAt }: RunSession, { model, usage }: AskAgentReply): void {
  if (!usage) return;
  const { promptTokens, cacheHitTokens, completionTokens } = usage;
  total.calls++;
  total.promptTokens += promptTokens;
  total.cachedTokens += cacheHitTokens;
  total.completionTokens += completionTokens;
  total.hitRate = total.promptTokens > 0 ? total.cachedTokens / total.promptTokens : 0;
  // Not every provider reports its misses.
  const cacheMissTokens = promptTokens - cacheHitTokens;
  const isOnDevice = modelIsOnDevice();
  total.dollars =
    (total.dollars ?? 0) +
    costOf({ model, cacheHitTokens, cacheMissTokens, completionTokens, isOnDevice }, startedAt);
}

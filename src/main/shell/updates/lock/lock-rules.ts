// When the program locks itself for an update. Pure, so that every rule can be tested as a row.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { UpdateStage } from '../../../../shared/updates/update-state.ts';
import { belowMinimum, isNewer } from '../versions.ts';

const MANDATORY_WAIT_MS = 15 * MINUTE_MS;

export interface Gate {
  locked: boolean;
  reason: string;
}

export interface ForcedFacts {
  running: string;
  /** The server's minimum. */
  minimum: string | null;
  /** The newest version on offer now. */
  latest: string | null;
  /** What the feed offered when it last answered, perhaps in an earlier launch. */
  remembered: string | null;
  feedAnswered: boolean;
}

/** Locks whenever a newer version is known of. Going offline does not make it unknown. */
export function forcedUpdateGate(facts: ForcedFacts): Gate & { required: string | null } {
  const counting = (version: string | null) => (belowMinimum(facts.running, version) ? version : null);
  const minimum = counting(facts.minimum);
  const feedsWord = counting(facts.feedAnswered ? facts.latest : facts.remembered);
  if (!feedsWord) {
    if (!minimum) return { locked: false, required: null, reason: 'this is the latest version' };
    return { locked: true, required: minimum, reason: `Dorvane's server needs ${minimum} or newer` };
  }
  const required = minimum && !isNewer(feedsWord, minimum) ? minimum : feedsWord;
  const reason = facts.feedAnswered
    ? `${required} is out`
    : `${required} was out when the feed last answered`;
  return { locked: true, required, reason };
}

export interface MandatoryFacts {
  stage: UpdateStage;
  version: string | null;
  canInstall: boolean;
  lastUpdateFailed: boolean;
  onOfferMs: number;
}

/** Locks while an update is about to be installed, and lets go when that is not working out. */
export function mandatoryUpdateGate({
  stage,
  version,
  canInstall,
  lastUpdateFailed,
  onOfferMs,
}: MandatoryFacts): Gate {
  const open = (reason: string) => ({ locked: false, reason });
  if (!version || stage === 'idle') return open('no update on offer');
  if (!canInstall) return open('this computer cannot install updates itself');
  if (lastUpdateFailed) return open('the last update did not land');
  if (stage === 'failed') return open('the download failed');
  if (stage === 'ready' || stage === 'installing')
    return { locked: true, reason: `${version} is ready to install` };
  if (onOfferMs >= MANDATORY_WAIT_MS) return open('the download is taking too long');
  return { locked: true, reason: `${version} is downloading` };
}

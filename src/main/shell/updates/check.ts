// One look at the feed, and what follows from it.
import { wholeMegabytes } from '../../../shared/text/file-size.ts';
import type { UpdateOffer, UpdateStage } from '../../../shared/updates/update-state.ts';
import { logger } from '../../core/log/logger.ts';
import { notHere } from '../../core/machine/capabilities.ts';
import { fetchRemoteUpdate } from './feed.ts';
import { isStaged, sweepStaged } from './installers.ts';
import { changeMarker } from './marker.ts';
import { stageUpdate } from './staging.ts';
import { findUpdate, noteFeedAnswer, NOTHING_ON_OFFER, publish, updateState } from './state.ts';

const log = logger('update');

interface CheckFacts {
  stage: UpdateStage;
  stateVersion: string | null;
  offerVersion: string;
  staged: boolean;
  announced: string | null;
}

function nextUpdateAction(facts: CheckFacts): 'ignore' | 'restage' | 'stage' | 'announce' {
  const { stage, offerVersion } = facts;
  if (stage === 'downloading' || stage === 'installing') return 'ignore';
  if (stage === 'ready' && facts.stateVersion === offerVersion) return facts.staged ? 'ignore' : 'restage';
  return facts.announced === offerVersion ? 'stage' : 'announce';
}

/** The checks of one launch. */
export class UpdateChecker {
  /** When the feed last answered. */
  lastCheckedAt: number | null = null;
  #announced: string | null = null;

  /** Resolves when the check has ended, with the staging that it started. */
  async check(): Promise<void> {
    const answer = await fetchRemoteUpdate();
    if (answer) this.lastCheckedAt = Date.now();
    noteFeedAnswer(answer);
    const offer = findUpdate();
    if (!offer) return this.#withdraw();

    const { stage, version } = updateState();
    const action = nextUpdateAction({
      stage,
      stateVersion: version,
      offerVersion: offer.version,
      staged: isStaged(offer),
      announced: this.#announced,
    });
    if (action === 'ignore') return;
    if (action === 'announce') this.#announce(offer);
    if (action === 'restage')
      log.info(`the staged copy of ${offer.version} no longer matches the feed — copying it again`);
    await stageUpdate(offer);
  }

  #announce({ version, size }: UpdateOffer): void {
    this.#announced = version;
    const whyNotInstalled = notHere('silent-update');
    log.info(`${version} is available${whyNotInstalled ? ` (announced only: ${whyNotInstalled})` : ''}`);
    publish({ stage: 'available', version, received: 0, total: size, error: null });
    if (!whyNotInstalled)
      log.info(`${version} is downloading in the background (${wholeMegabytes(size)} MB)`);
  }

  /** A release that the feed has taken back must not be installed at the next launch. */
  #withdraw(): void {
    const { stage } = updateState();
    if (stage === 'idle' || stage === 'installing') return;
    this.#announced = null;
    sweepStaged();
    changeMarker({ staged: undefined });
    publish(NOTHING_ON_OFFER);
  }
}

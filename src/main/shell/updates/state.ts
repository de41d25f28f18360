// What this launch knows about updates, and the state record that the windows and the lock follow.
import { platform } from '../../../platform/current.ts';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { UpdateOffer, UpdateState } from '../../../shared/updates/update-state.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { isStorePackage } from '../../core/machine/store-package.ts';
import { findLocalUpdate } from './feed.ts';
import { forcedUpdateGate, mandatoryUpdateGate } from './lock/lock-rules.ts';
import { changeMarker, readMarker } from './marker.ts';
import { isNewer } from './versions.ts';

const log = logger('update');

export type UpdateChange = Partial<Omit<UpdateState, 'required' | 'mandatory' | 'via'>>;

export const NOTHING_ON_OFFER = { stage: 'idle', version: null, received: 0, total: 0, error: null } as const;

interface Knowledge {
  state: UpdateState;
  remoteOffer: UpdateOffer | null;
  feedAnswered: boolean;
  /** The marker's `requiredVersion`; undefined until it has been read. */
  remembered?: string | null;
  /** The version on offer, and since when. */
  offerClock?: { version: string; since: number };
  loggedReason?: string;
}

function atLaunch(): Knowledge {
  const unlocked = { tooOld: null, required: null, mandatory: false, via: 'website' } as const;
  return {
    state: { ...NOTHING_ON_OFFER, justUpdated: null, lastFailure: null, ...unlocked },
    remoteOffer: null,
    feedAnswered: false,
  };
}

let known = atLaunch();

const published = new Emitter<[UpdateState]>();

export function resetUpdateState(): void {
  known = atLaunch();
}

export function updateState(): UpdateState {
  return { ...known.state };
}

export function onUpdateState(listener: (state: UpdateState) => void): Unsubscribe {
  return published.on((state) => {
    try {
      listener({ ...state });
    } catch (error) {
      log.error('a state watcher threw:', error);
    }
  });
}

/** The better of the folder's newest installer and the feed's last offer. A tie goes to the folder. */
export function findUpdate(): UpdateOffer | null {
  if (isStorePackage()) return null;
  const [local, remote] = [findLocalUpdate(), known.remoteOffer];
  return local && !(remote && isNewer(remote.version, local.version)) ? local : remote;
}

function forcedNow(): { required: string | null; reason: string } {
  const { version: running, isPackaged } = platform().app;
  if (!isPackaged && process.env.DORVANE_NO_UPDATE_LOCK === '1')
    return { required: null, reason: 'waived in development' };
  const minimum = known.state.tooOld;
  if (isStorePackage())
    return forcedUpdateGate({ running, minimum, latest: null, remembered: null, feedAnswered: true });

  if (known.remembered === undefined) known.remembered = readMarker().requiredVersion ?? null;
  const { remembered, feedAnswered } = known;
  const latest = findUpdate()?.version ?? null;
  if (feedAnswered && latest !== remembered) {
    known.remembered = latest;
    changeMarker({ requiredVersion: latest ?? undefined });
  }
  return forcedUpdateGate({ running, minimum, latest, remembered, feedAnswered });
}

function mandatoryNow(): boolean {
  if (isStorePackage()) return false;
  const { stage, version, lastFailure } = known.state;
  if (!version || stage === 'idle') known.offerClock = undefined;
  else if (known.offerClock?.version !== version) known.offerClock = { version, since: Date.now() };
  return mandatoryUpdateGate({
    stage,
    version,
    canInstall: capabilityOn('silent-update'),
    lastUpdateFailed: lastFailure !== null || stage === 'failed',
    onOfferMs: known.offerClock ? Date.now() - known.offerClock.since : 0,
  }).locked;
}

function updatesVia(): UpdateState['via'] {
  if (isStorePackage()) return 'store';
  return capabilityOn('silent-update') ? 'install' : 'website';
}

/** Merges the change, works out the lock afresh, and tells every listener. */
export function publish(change: UpdateChange = {}): void {
  known.state = { ...known.state, ...change };
  const { required, reason } = forcedNow();
  if (reason !== known.loggedReason) log.info(`${required ? 'locked' : 'open'}: ${reason}`);
  known.loggedReason = reason;
  known.state = {
    ...known.state,
    required,
    mandatory: mandatoryNow() || required !== null,
    via: updatesVia(),
  };
  published.emit(known.state);
}

/** `answer` is null when the feed was silent; its last offer then stands. */
export function noteFeedAnswer(answer: { offer: UpdateOffer | null } | null): void {
  if (answer) known.remoteOffer = answer.offer;
  known.feedAnswered = answer !== null || findLocalUpdate() !== null;
  if (forcedNow().required !== known.state.required) publish();
}

/** A lock can run out by time alone, when a download takes too long. */
export function reconsiderLock(): void {
  const { mandatory, required } = known.state;
  if (mandatory && required === null && !mandatoryNow()) publish();
}

export function dismissJustUpdated(): void {
  if (known.state.justUpdated) publish({ justUpdated: null });
}

// Picks where a clip is transcribed. Pure, so every rule can be tested as a row.
import type { Settings } from '../../../shared/settings/settings.ts';

const CLOUD_FAILURES_BEFORE_FALLBACK = 2;

type Mode = Settings['transcription'];

export interface RouteFacts {
  mode: Mode;
  online: boolean;
  localReady: boolean;
  /** A model is not ready, but could be soon. */
  localLoading: boolean;
  hasCloudKey: boolean;
  /** In a row. */
  recentCloudFailures: number;
}

export interface RouteChoice {
  route: 'cloud' | 'local';
  /** A fall-back that the state of the cloud forces. */
  degraded: boolean;
  /** For the log. */
  why: string;
  /** The offline model has yet to load. */
  wait?: boolean;
}

function cloud(why: string): RouteChoice {
  return { route: 'cloud', degraded: false, why };
}

function local(why: string, degraded: boolean, wait = false): RouteChoice {
  return { route: 'local', degraded, why, wait };
}

export function chooseRoute(facts: RouteFacts): RouteChoice {
  const { mode, online, localReady, localLoading, hasCloudKey, recentCloudFailures } = facts;
  if (mode === 'local') return local('set to always transcribe on this machine', false, !localReady);
  if (mode === 'cloud') return cloud('set to always transcribe in the cloud');

  const failing = recentCloudFailures >= CLOUD_FAILURES_BEFORE_FALLBACK;
  const failures = `${recentCloudFailures} cloud attempts in a row failed`;
  if (localReady) {
    if (!hasCloudKey) return local('no cloud key — local is the recogniser', false);
    if (!online) return local('no connection', true);
    return failing ? local(failures, true) : cloud('connected');
  }
  if (localLoading) {
    if (!online) return local('no connection — loading the local model', true, true);
    if (!hasCloudKey) return local('no cloud key — loading the local model', false, true);
    if (failing) return local(`${failures} — loading the local model`, true, true);
  }
  return cloud('no local model ready yet');
}

export function shouldRescueLocally(facts: { mode: Mode; localReady: boolean; aborted: boolean }): boolean {
  return !facts.aborted && facts.localReady && facts.mode !== 'cloud';
}

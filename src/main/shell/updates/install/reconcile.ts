// Works out at launch what became of the last update. Pure.
import { fillPlaceholders, type Said, said } from '../../../../shared/language/said.ts';
import type { InstallHow, UpdateFailure, UpdateMarker } from '../marker.ts';
import { isNewer } from '../versions.ts';
import type { WatcherResult } from './watcher-script.ts';

const HISTORY_LIMIT = 10;

export interface LaunchFacts {
  marker: UpdateMarker;
  running: string;
  args: readonly string[];
  result: WatcherResult | null;
  hasRunBefore: boolean;
  now: string;
}

export interface Reconciliation {
  justUpdated: boolean;
  failure: UpdateFailure | null;
  keepForRollback: boolean;
  marker: UpdateMarker;
}

function failureReason(result: WatcherResult | null, version: string): Said {
  if (result?.version !== version)
    return said('Dorvane {version} did not start after installing, and nothing recorded why.', { version });
  switch (result.outcome) {
    case 'installer-failed':
      return said('The installer for {version} stopped with code {code}.', {
        version,
        code: result.exitCode ?? 'unknown',
      });
    case 'rolled-back':
      return said('Dorvane {version} installed but did not start, so the previous version was put back.', {
        version,
      });
    case 'no-start':
      return said(
        'Dorvane {version} installed but did not start, and there was no previous installer to put back.',
        { version },
      );
    case 'applied':
      return said('Dorvane {version} was reported installed, but this launch is still the old version.', {
        version,
      });
  }
}

/** The marker without what this launch has made obsolete. */
function carriedOver({ marker, running }: LaunchFacts): UpdateMarker {
  const { installingTo, installingFrom, installingHow, installingAt, staged, requiredVersion, ...kept } =
    marker;
  return {
    ...kept,
    lastRunVersion: running,
    ...(staged && isNewer(staged.version, running) && { staged }),
    ...(requiredVersion && isNewer(requiredVersion, running) && { requiredVersion }),
  };
}

function installed(facts: LaunchFacts, how: InstallHow | 'external', from: string | null): Reconciliation {
  const { running, now, marker } = facts;
  const { [running]: _forgiven, ...attempts } = marker.attempts ?? {};
  const history = [...(marker.history ?? []), { version: running, from, at: now, how }].slice(-HISTORY_LIMIT);
  return {
    justUpdated: true,
    failure: null,
    keepForRollback: how !== 'external',
    marker: {
      ...carriedOver(facts),
      appliedVersion: running,
      appliedAt: now,
      appliedFrom: from,
      history,
      attempts,
    },
  };
}

function failed(facts: LaunchFacts, version: string, how: InstallHow, from: string): Reconciliation {
  const { result, marker } = facts;
  const rolledBack = result?.version === version && result.outcome === 'rolled-back';
  const failure = { version, from, at: facts.now, how, reason: failureReason(result, version), rolledBack };
  const attempts = { ...marker.attempts, [version]: (marker.attempts?.[version] ?? 0) + 1 };
  return {
    justUpdated: false,
    failure,
    keepForRollback: false,
    marker: {
      ...carriedOver(facts),
      attempts,
      lastFailure: { ...failure, reason: fillPlaceholders(failure.reason) },
    },
  };
}

/** The user ran an installer by hand, or the Store did. */
function updatedFromOutside({
  marker: { lastRunVersion },
  running,
  args,
  hasRunBefore,
}: LaunchFacts): boolean {
  if (lastRunVersion === running) return false;
  return args.includes('--updated') || (lastRunVersion ? isNewer(running, lastRunVersion) : hasRunBefore);
}

export function reconcileLaunch(facts: LaunchFacts): Reconciliation {
  const { installingTo, installingHow = 'manual', installingFrom, lastRunVersion } = facts.marker;
  if (installingTo) {
    const from = installingFrom ?? lastRunVersion ?? null;
    if (installingTo === facts.running) return installed(facts, installingHow, from);
    return failed(facts, installingTo, installingHow, from ?? facts.running);
  }
  if (updatedFromOutside(facts)) return installed(facts, 'external', lastRunVersion ?? null);
  return { justUpdated: false, failure: null, keepForRollback: false, marker: carriedOver(facts) };
}

// The pages that the navigation may show to this user.
import { useEffect } from 'react';
import { asRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { knownPages, type PageId } from '../../../shared/settings/pages.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useIsHosted } from '../../kit/data/use-local-set-up.ts';

const WORKSPACE_CHECK_MS = 10 * MINUTE_MS;

/** Kept between mounts, so that the team's pages do not blink out of the rail. */
const lastAnswer = { inWorkspace: false };

async function askInWorkspace(): Promise<boolean> {
  const [team, invites] = await Promise.all([
    dorvane.org.call('/api/org/team', 'GET').catch(() => null),
    dorvane.org.invites().catch(() => []),
  ]);
  return Boolean(team?.ok && asRecord(team.body).org) || invites.length > 0;
}

function useInWorkspace(): boolean {
  const { data } = useBridgeData(askInWorkspace, {
    everyMs: WORKSPACE_CHECK_MS,
    reloadOn: dorvane.org.onInvites,
  });
  useEffect(() => {
    if (data !== undefined) lastAnswer.inWorkspace = data;
  }, [data]);
  return data ?? lastAnswer.inWorkspace;
}

export function useKnownPages(): PageId[] {
  return knownPages(useInWorkspace(), useIsHosted());
}

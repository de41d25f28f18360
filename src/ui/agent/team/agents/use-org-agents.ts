// The named agents, the computers that they run on, and their jobs on other computers.
import { useRef } from 'react';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import {
  type OrgAgent,
  type OrgDevice,
  type OrgJob,
  readOrgAgent,
  readOrgDevices,
  readOrgJobs,
} from '../../../../shared/team/agents.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';

const RELOAD_EVERY_MS = 15 * SECOND_MS;

interface OrgData {
  agents: OrgAgent[];
  devices: OrgDevice[];
  jobs: OrgJob[];
  /** Null outside a workspace. */
  role: string | null;
}

const NOTHING: OrgData = { agents: [], devices: [], jobs: [], role: null };

export interface OrgAgents extends OrgData {
  load: () => void;
}

export function useOrgAgents(): OrgAgents {
  const last = useRef(NOTHING);
  const { data, reload } = useBridgeData(
    async () => {
      const [own, jobs] = await Promise.all([
        dorvane.org.call('/api/agents', 'GET'),
        dorvane.org.call('/api/jobs', 'GET'),
      ]);
      const { agents, devices, role } = asRecord(own.body);
      // Each part that could not be read stays as it was.
      last.current = {
        ...last.current,
        ...(own.ok && {
          agents: asList(agents).flatMap((agent) => readOrgAgent(agent) ?? []),
          devices: readOrgDevices(devices),
          role: asString(role) || null,
        }),
        ...(jobs.ok && { jobs: readOrgJobs(asRecord(jobs.body).jobs) }),
      };
      return last.current;
    },
    { everyMs: RELOAD_EVERY_MS },
  );
  return { ...(data ?? NOTHING), load: reload };
}

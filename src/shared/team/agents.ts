// Named agents, the computers that they run on, and the jobs that they do on other computers.
import { type AgentScopes, cleanScopes } from '../agent/safety/scopes.ts';
import { asList, asRecord, asString, asStrings } from '../basics/records.ts';

export interface OrgAgent {
  id: string;
  name: string;
  /** Its colours and what it wears, in words. */
  look: string;
  /** The computer that it runs on, or null for the one where it is asked. */
  deviceId: string | null;
  scopes: AgentScopes;
  /** Who sees its work. */
  visibility: 'me' | 'team';
  /** The user may change it and give it work. */
  canEdit: boolean;
}

export interface OrgDevice {
  id: string;
  label: string;
  owner: string;
  mine: boolean;
  /** Its owner lets the workspace's agents run on it. */
  consent: boolean;
  thisOne: boolean;
}

export interface OrgJob {
  id: string;
  /** The agent's name. */
  agent: string;
  task: string;
  /** "queued", "running", "done", "stopped", or another word for one that did not finish. */
  status: string;
  progress: string;
  /** Who asked. */
  by: string;
  via: string;
  result: string;
  files: string[];
  deviceId: string | null;
}

export function readOrgAgent(value: unknown): OrgAgent | null {
  const { id, name, look, deviceId, scopes, visibility, canEdit } = asRecord(value);
  if (!asString(id) || !asString(name)) return null;
  return {
    id: asString(id),
    name: asString(name),
    look: asString(look),
    deviceId: asString(deviceId) || null,
    scopes: cleanScopes(scopes),
    visibility: visibility === 'team' ? 'team' : 'me',
    canEdit: canEdit === true,
  };
}

export function readOrgDevices(value: unknown): OrgDevice[] {
  return asList(value)
    .map(asRecord)
    .filter(({ id }) => asString(id))
    .map(({ id, label, owner, mine, consent, thisOne }) => ({
      id: asString(id),
      label: asString(label),
      owner: asString(owner),
      mine: mine === true,
      consent: consent === true,
      thisOne: thisOne === true,
    }));
}

export function readOrgJobs(value: unknown): OrgJob[] {
  return asList(value)
    .map(asRecord)
    .filter(({ id }) => asString(id))
    .map(({ id, agent, task, status, progress, by, via, result, files, deviceId }) => ({
      id: asString(id),
      agent: asString(agent),
      task: asString(task),
      status: asString(status),
      progress: asString(progress),
      by: asString(by),
      via: asString(via),
      result: asString(result),
      files: asStrings(files),
      deviceId: asString(deviceId) || null,
    }));
}

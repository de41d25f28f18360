// The user's named agents. Here they have one computer to work on, and nobody to share them with.
import { randomUUID } from 'node:crypto';
import path from 'node:path';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { asList, asRecord, asString, asTrimmed, isRecord } from '../../src/shared/basics/records.ts';
import { cleanScopes } from '../../src/shared/agent/safety/scopes.ts';
import { type OrgAgent, readOrgAgent } from '../../src/shared/team/agents.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, hostedOnly, json, refuse, type Reply, type Route } from '../http/route.ts';

const MAX_AGENTS = 50;
const MAX_NAME = 60;
const MAX_LOOK = 300;

const agentsPath = (recordsFolder: string) => path.join(recordsFolder, 'agents.json');

function readAgents(recordsFolder: string): OrgAgent[] {
  const { agents } = readStoredJson(agentsPath(recordsFolder), isRecord) ?? {};
  return asList(agents).flatMap((agent) => readOrgAgent(agent) ?? []);
}

function writeAgents(recordsFolder: string, agents: readonly OrgAgent[]): void {
  writeStoredJson(agentsPath(recordsFolder), { agents }, { indent: 2 });
}

function list(_request: ApiRequest, { recordsFolder, deviceId }: ServerContext): Reply {
  const thisOne = {
    id: deviceId,
    label: 'This computer',
    owner: '',
    mine: true,
    consent: true,
    thisOne: true,
  };
  return json({ agents: readAgents(recordsFolder), devices: [thisOne], role: null });
}

async function save(request: ApiRequest, { recordsFolder, deviceId }: ServerContext): Promise<Reply> {
  const wanted = await request.json();
  const agents = readAgents(recordsFolder);
  const id = asString(wanted.id) || randomUUID();
  const at = agents.findIndex((agent) => agent.id === id);
  const name = asTrimmed(wanted.name).slice(0, MAX_NAME);
  if (!name) return refuse(400, 'An agent needs a name.');
  if (wanted.id && at < 0) return refuse(404, 'That agent is gone.');
  if (at < 0 && agents.length >= MAX_AGENTS)
    return refuse(409, 'There are too many agents. Delete one first.');
  const agent: OrgAgent = {
    id,
    name,
    look: asTrimmed(wanted.look).slice(0, MAX_LOOK),
    deviceId: wanted.deviceId === deviceId ? deviceId : null,
    scopes: cleanScopes(asRecord(wanted.scopes)),
    visibility: 'me',
    canEdit: true,
  };
  writeAgents(recordsFolder, at < 0 ? [...agents, agent] : agents.with(at, agent));
  return json({ id });
}

async function remove(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const { id } = await request.json();
  const agents = readAgents(recordsFolder);
  const left = agents.filter((agent) => agent.id !== id);
  if (left.length === agents.length) return refuse(404, 'That agent is gone.');
  writeAgents(recordsFolder, left);
  return json({ ok: true });
}

export const AGENT_ROUTES: readonly Route[] = [
  { method: 'GET', path: '/api/agents', access: 'signed-in', answer: list },
  { method: 'POST', path: '/api/agents', access: 'signed-in', answer: save },
  { method: 'POST', path: '/api/agents/delete', access: 'signed-in', answer: remove },
  // Jobs run on other computers, and there are none.
  { method: 'GET', path: '/api/jobs', access: 'signed-in', answer: () => json({ jobs: [] }) },
  hostedOnly('/api/jobs*', 'Giving jobs to another device'),
];

// The access of outside assistants, as the server lists it and the page shows it.
import { asList, asRecord, asString, asStrings, isOneOf } from '../basics/records.ts';
import { ACCESS_SCOPES, type AccessScope } from './claude-tools.ts';

interface Grant {
  id: string;
  scopes: AccessScope[];
  created_at: string | null;
  /** Null when it was never used. */
  last_used_at: string | null;
}

export interface AccessKey extends Grant {
  label: string;
  /** The beginning of the key, by which the user knows it again. */
  display: string;
}

/** An app that signed in, in place of using a key. */
export interface ConnectedApp extends Grant {
  name: string;
}

export interface ClaudeActivity {
  at: string;
  /** The key's label, or the app's name. */
  via: string;
  tool: string;
  /** "ok", "refused", or another word for a failure. */
  outcome: string;
}

export interface ClaudeAccessState {
  signedIn: boolean;
  /** This computer answers outside assistants. */
  enabled: boolean;
  allowTasks: boolean;
  tokens: AccessKey[];
  apps: ConnectedApp[];
  /** The tools that the user switched off. */
  toolsOff: string[];
  activity: ClaudeActivity[];
  /** The address for an assistant to connect to. */
  serverUrl: string;
  /** Where a hosted service's address is added to Claude. Null when only programs on this computer can connect. */
  connectorsPage: string | null;
  answered: number;
  error: string | null;
}

export interface KeyRequest {
  label: string;
  scopes: AccessScope[];
  days?: number;
}

export type KeyResult = { state: ClaudeAccessState } & (
  | { ok: true; token: string }
  | { ok: false; message: string }
);

export interface RevokeResult {
  ok: boolean;
  state: ClaudeAccessState;
}

/** What the user changes of their switches. */
export interface AccessPatch {
  enabled?: boolean;
  allowTasks?: boolean;
  tool?: string;
  /** For `tool`. */
  on?: boolean;
}

export function readScopes(value: unknown): AccessScope[] {
  const named = asStrings(Array.isArray(value) ? value : [value]);
  return ACCESS_SCOPES.filter((scope) => scope === 'read' || named.includes(scope));
}

function readGrant(value: unknown): Grant {
  const { id, scopes, created_at, last_used_at } = asRecord(value);
  return {
    id: asString(id),
    scopes: asList(scopes).filter((scope) => isOneOf(scope, ACCESS_SCOPES)),
    created_at: asString(created_at) || null,
    last_used_at: asString(last_used_at) || null,
  };
}

export function readAccessKeys(value: unknown): AccessKey[] {
  return asList(value).map((entry) => {
    const { label, display } = asRecord(entry);
    return { ...readGrant(entry), label: asString(label), display: asString(display) };
  });
}

export function readConnectedApps(value: unknown): ConnectedApp[] {
  return asList(value).map((entry) => ({ ...readGrant(entry), name: asString(asRecord(entry).name) }));
}

export function readActivity(value: unknown): ClaudeActivity[] {
  return asList(value).map((entry) => {
    const { at, via, tool, outcome } = asRecord(entry);
    return { at: asString(at), via: asString(via), tool: asString(tool), outcome: asString(outcome) };
  });
}

// The workspace as the server gives it, and its words.
import { asList, asRecord, asString, isOneOf, isRecord } from '../../../../shared/basics/records.ts';
import type { WorkspaceRole } from '../../../../shared/team/workspace.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';

export interface Member {
  name: string;
  email: string;
  role: WorkspaceRole;
  teamId: string;
  me: boolean;
}

export interface Team {
  id: string;
  name: string;
}

interface SentInvite {
  id: string;
  email: string;
  role: WorkspaceRole;
  expiresAt: string;
}

export interface Workspace {
  /** Absent when the user is in none. */
  org?: { role: WorkspaceRole; name: string };
  members: Member[];
  teams: Team[];
  invites: SentInvite[];
}

const ROLES = ['owner', 'admin', 'member'] as const;

export function readRole(value: unknown): WorkspaceRole {
  return isOneOf(value, ROLES) ? value : 'member';
}

const records = (value: unknown) => asList(value).map(asRecord);

export function readWorkspace(body: unknown): Workspace {
  const { org, members, teams, invites } = asRecord(body);
  return {
    ...(isRecord(org) && { org: { role: readRole(org.role), name: asString(org.name) } }),
    members: records(members).map(({ name, email, role, teamId, me }) => ({
      name: asString(name),
      email: asString(email),
      role: readRole(role),
      teamId: asString(teamId),
      me: me === true,
    })),
    teams: records(teams).map(({ id, name }) => ({ id: asString(id), name: asString(name) })),
    invites: records(invites).map(({ id, email, role, expiresAt }) => ({
      id: asString(id),
      email: asString(email),
      role: readRole(role),
      expiresAt: asString(expiresAt),
    })),
  };
}

export function isManager(role: WorkspaceRole): boolean {
  return role !== 'member';
}

const ROLE_NAMES = { owner: phrase('Owner'), admin: phrase('Admin'), member: phrase('Member') };

export function roleName(role: WorkspaceRole): string {
  return ROLE_NAMES[role];
}

export function roleOptions(t: Translate) {
  return (['member', 'admin'] as const).map((value) => ({ value, label: t(ROLE_NAMES[value]) }));
}

export function teamOptions(teams: readonly Team[], t: Translate) {
  return [{ value: '', label: t('No team') }, ...teams.map(({ id, name }) => ({ value: id, label: name }))];
}

export function dayText(at: string, code: string | undefined): string {
  const time = new Date(at);
  if (Number.isNaN(time.getTime())) return '—';
  return time.toLocaleDateString(localeFor(code), { day: 'numeric', month: 'short', year: 'numeric' });
}

// What the pages exchange with a company's workspace and its chat rooms, through the main process.
import type { OkResult } from '../basics/errors.ts';
import { asList, asRecord, asString, asStrings } from '../basics/records.ts';

/** The server's answer. `status` is 400 for a refused route, 401 when signed out, and 0 when there was no answer. */
export interface RelayResult extends OkResult {
  status: number;
  body?: unknown;
}

export type WorkspaceRole = 'owner' | 'admin' | 'member';

/** An invitation to the user. */
export interface WorkspaceInvite {
  id: string;
  /** The workspace's name. */
  org: string;
  /** Empty when it is not known. */
  inviter: string;
  role: string;
  expiresAt: string;
}

export function readInvites(value: unknown): WorkspaceInvite[] {
  return asList(value)
    .map(asRecord)
    .filter(({ id }) => asString(id))
    .map(({ id, org, inviter, role, expiresAt }) => ({
      id: asString(id),
      org: asString(org),
      inviter: asString(inviter),
      role: asString(role),
      expiresAt: asString(expiresAt),
    }));
}

export interface SharedItem {
  id: string;
  scope: 'team' | 'company';
  title: string;
  text: string;
  /** Who shared it. */
  from: string;
  updatedAt: string;
  /** The user shared it. */
  mine: boolean;
  /** "manual" for one that was written by hand, "mind" for a section of the Business mind, "meeting" for a summary. */
  kind: string;
}

export function readSharedItems(value: unknown): SharedItem[] {
  return asList(value)
    .map(asRecord)
    .filter(({ id }) => asString(id))
    .map(({ id, scope, title, text, from, updatedAt, mine, kind }) => ({
      id: asString(id),
      scope: scope === 'company' ? 'company' : 'team',
      title: asString(title),
      text: asString(text),
      from: asString(from),
      updatedAt: asString(updatedAt),
      mine: mine === true,
      kind: asString(kind),
    }));
}

export type OpenedRoom =
  | { ok: true; title: string; mine: boolean; visibility: string }
  | (OkResult & { ok: false });

export type RoomMessage = { type: 'say'; text: string } | { type: 'typing' } | { type: 'seen'; id: string };

export type RoomVisibility = 'private' | 'team' | 'invited' | 'public';

export interface ChatRoom {
  id: string;
  title: string;
  mine: boolean;
  visibility: string;
}

export function readRooms(value: unknown): ChatRoom[] {
  return asList(value)
    .map(asRecord)
    .filter(({ id }) => asString(id))
    .map(({ id, title, mine, visibility }) => ({
      id: asString(id),
      title: asString(title),
      mine: mine === true,
      visibility: asString(visibility),
    }));
}

export interface ChatMessage {
  id: string;
  /** The sender's id in this room. */
  from: string;
  name: string;
  /** "phone", "web", "telegram", or the desktop. */
  via: string;
  text: string;
  at: string | number;
  /** The names of those who have seen it. */
  seenBy: string[];
}

export function readChatMessage(value: unknown): ChatMessage | null {
  const { id, from, name, via, text, at, seenBy } = asRecord(value);
  if (!asString(id)) return null;
  return {
    id: asString(id),
    from: asString(from),
    name: asString(name),
    via: asString(via),
    text: asString(text),
    at: typeof at === 'number' ? at : asString(at),
    seenBy: asStrings(seenBy),
  };
}

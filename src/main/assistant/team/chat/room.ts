// The calls of team chat, and the one room that is open: its connection, and keeping it up.
import {
  asNumber,
  asRecord,
  asString,
  isOneOf,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { backOff, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { OpenedRoom } from '../../../../shared/team/workspace.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { broadcastAll } from '../../../core/bridge/push.ts';
import { jsonRequest, readAnswer } from '../../../core/net/answers.ts';
import { relayTo } from '../workspace/relay.ts';

const ROOM_ID = /^[\w-]{8,64}$/;
const MESSAGE_TYPES = ['say', 'typing', 'seen'] as const;
const MAX_MESSAGE = 4000;
const ACCESS_REMOVED = 4003;
const MAX_ATTEMPTS = 6;
const LONGEST_WAIT_MS = 30 * SECOND_MS;

/** Tickets are not in the list: only this module asks for them. */
export const chatCall = relayTo(
  {
    '/api/chat/rooms': ['GET', 'POST'],
    '/api/chat/rooms/share': ['POST'],
    '/api/chat/rooms/remove': ['POST'],
  },
  {
    notInList: 'That is not a chat action.',
    failed: 'That did not work.',
    unreachable: 'Dorvane could not reach its server.',
  },
);

let socket: WebSocket | undefined;
/** The room that should be open. */
let wanted: string | undefined;
let reopening: Timer | undefined;
let attempts = 0;

function dropSocket(): void {
  clearTimeout(reopening);
  const open = socket;
  socket = undefined;
  open?.close();
}

async function ticketFor(id: string): Promise<UnknownRecord | string> {
  const response = await call(
    '/api/chat/rooms/ticket',
    jsonRequest({ id }),
    ACCOUNT_REQUEST_TIMEOUT_MS,
  ).catch(() => null);
  if (response?.ok) return readAnswer(response);
  return response?.status === 404
    ? 'You no longer have access to this chat.'
    : 'The chat could not be opened.';
}

async function open(roomId: string): Promise<OpenedRoom> {
  dropSocket();
  wanted = roomId;
  if (!credentials()) return { ok: false, message: 'Sign in first.' };
  const ticket = await ticketFor(roomId);
  // Another room was asked for meanwhile, or none.
  if (wanted !== roomId) return { ok: false };
  if (typeof ticket === 'string') return { ok: false, message: ticket };
  try {
    connect(roomId, asString(ticket.url));
  } catch {
    return { ok: false, message: 'The chat could not be opened.' };
  }
  return {
    ok: true,
    title: asString(ticket.title),
    mine: ticket.mine === true,
    visibility: asString(ticket.visibility),
  };
}

function connect(roomId: string, url: string): void {
  dropSocket();
  const opened = new WebSocket(url);
  socket = opened;
  opened.addEventListener('open', () => {
    if (socket === opened) attempts = 0;
  });
  opened.addEventListener('message', ({ data }) => {
    const event = parseJson(asString(data));
    if (socket === opened && event !== undefined) broadcastAll('teamchat:event', event);
  });
  opened.addEventListener('close', ({ code }) => {
    if (socket !== opened) return;
    socket = undefined;
    if (asNumber(code) === ACCESS_REMOVED) {
      wanted = undefined;
      broadcastAll('teamchat:event', { type: 'closed', reason: 'access removed' });
    } else if (wanted === roomId && attempts < MAX_ATTEMPTS) {
      reopening = setTimeout(
        () => void open(roomId),
        backOff(++attempts, SECOND_MS, LONGEST_WAIT_MS),
      ).unref();
    }
  });
}

export function openRoom(roomId: unknown): Promise<OpenedRoom> | OpenedRoom {
  const id = asString(roomId);
  return ROOM_ID.test(id) ? open(id) : { ok: false };
}

export function sendToRoom(message: unknown): boolean {
  const { type, text, id } = asRecord(message);
  if (socket?.readyState !== WebSocket.OPEN || !isOneOf(type, MESSAGE_TYPES)) return false;
  const sent = {
    type,
    ...(typeof text === 'string' && { text: cutText(text, MAX_MESSAGE) }),
    ...(typeof id === 'string' && { id }),
    via: 'desktop',
  };
  socket.send(JSON.stringify(sent));
  return true;
}

export function closeRoom(): boolean {
  wanted = undefined;
  dropSocket();
  return true;
}

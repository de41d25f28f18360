// Makes a chat that was read from disk safe to use, whatever it holds.
import { asList, asRecord, asString, isFiniteNumber, isOneOf, isRecord } from '../basics/records.ts';
import { randomHex } from '../basics/ids.ts';
import { cutText } from '../text/cut.ts';
import { chatTitle } from './chat-list.ts';
import {
  type AskChat,
  type AskCitation,
  type AskInventory,
  type AskStep,
  type AskTurn,
  type AskWork,
  CITATION_KINDS,
  isAgentTurnState,
} from './records.ts';
import { ASK_SERVICES, type AskService } from './services.ts';

export const MAX_CHATS = 300;
export const MAX_CHAT_TURNS = 200;
const MAX_TURN_TEXT = 20_000;
const MAX_STEPS = 12;
const MAX_SHORT_TEXT = 200;

const NO_TIME = new Date(0).toISOString();
const CHAT_ID = /^[\w-]{6,80}$/;

export function isChatId(value: unknown): value is string {
  return typeof value === 'string' && CHAT_ID.test(value);
}

function timeOr(value: unknown, fallback: string): string {
  return typeof value === 'string' && !Number.isNaN(Date.parse(value)) ? value : fallback;
}

function readParams(value: unknown): AskStep['params'] {
  const kept = Object.entries(asRecord(value)).flatMap(([name, param]): [string, string | number][] => {
    if (typeof param === 'string') return [[name, cutText(param, MAX_SHORT_TEXT)]];
    return isFiniteNumber(param) ? [[name, param]] : [];
  });
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}

function sanitiseWork(value: unknown): AskWork | null {
  const { ms, steps } = asRecord(value);
  if (!isFiniteNumber(ms) || ms < 0 || !Array.isArray(steps)) return null;
  const kept = steps.slice(0, MAX_STEPS).flatMap((step): AskStep[] => {
    const label = asString(asRecord(step).label);
    if (!label.trim()) return [];
    const params = readParams(asRecord(step).params);
    return [{ label: cutText(label, MAX_SHORT_TEXT), ...(params && { params }), state: 'done' }];
  });
  return { ms: Math.round(ms), steps: kept };
}

function readCitation(value: unknown): AskCitation[] {
  const { key, kind, meetingId, noteId, atMs, quote, ts, label, service, url } = asRecord(value);
  if (typeof key !== 'string' || !isOneOf(kind, CITATION_KINDS)) return [];
  return [
    {
      key,
      kind,
      meetingId: asString(meetingId) || null,
      noteId: asString(noteId) || null,
      atMs: isFiniteNumber(atMs) ? atMs : 0,
      quote: asString(quote),
      ...(isFiniteNumber(ts) && { ts }),
      label: asString(label, key),
      ...(isOneOf(service, ASK_SERVICES) && { service }),
      ...(url !== undefined && { url: asString(url) || null }),
    },
  ];
}

function readInventory(value: unknown): AskInventory | undefined {
  if (!isRecord(value)) return undefined;
  const count = (field: unknown) => (isFiniteNumber(field) ? field : 0);
  const services = (field: unknown) =>
    asList(field).filter((name): name is AskService => isOneOf(name, ASK_SERVICES));
  const { said, sessions, files } = value;
  return {
    meetings: count(value.meetings),
    notes: count(value.notes),
    memory: count(value.memory),
    ...(isFiniteNumber(said) && { said }),
    ...(isFiniteNumber(sessions) && { sessions }),
    ...(isFiniteNumber(files) && { files }),
    connected: services(value.connected),
    notConnected: services(value.notConnected),
  };
}

function readAgentMark(value: unknown): AskTurn['agent'] {
  const { state, doneAt } = asRecord(value);
  if (!isAgentTurnState(state)) return undefined;
  const at = timeOr(doneAt, '');
  return { state, ...(at && { doneAt: at }) };
}

function readTurn(value: unknown): AskTurn[] {
  const { id, role, text, citations, at, dropped, nothing, work, agent } = asRecord(value);
  if ((role !== 'user' && role !== 'assistant') || typeof text !== 'string') return [];
  const inventory = readInventory(nothing);
  const ofAssistant = role === 'assistant';
  const done = ofAssistant ? sanitiseWork(work) : null;
  const mark = ofAssistant ? readAgentMark(agent) : undefined;
  return [
    {
      id: asString(id) || `t-${randomHex(8)}`,
      role,
      text: cutText(text, MAX_TURN_TEXT),
      citations: asList(citations).flatMap(readCitation),
      at: timeOr(at, NO_TIME),
      ...(isFiniteNumber(dropped) && dropped > 0 && { dropped }),
      ...(inventory && { nothing: inventory }),
      ...(done && { work: done }),
      ...(mark && { agent: mark }),
    },
  ];
}

export function sanitiseChat(value: unknown): AskChat | null {
  const { id, title, createdAt, updatedAt, turns: stored } = asRecord(value);
  if (!isChatId(id)) return null;
  const turns = asList(stored).flatMap(readTurn).slice(-MAX_CHAT_TURNS);
  const created = timeOr(createdAt, turns[0]?.at ?? NO_TIME);
  const question = turns.find(({ role }) => role === 'user')?.text ?? '';
  return {
    id,
    title: cutText(asString(title).trim(), MAX_SHORT_TEXT) || chatTitle(question),
    createdAt: created,
    updatedAt: timeOr(updatedAt, turns.at(-1)?.at ?? created),
    turns,
  };
}

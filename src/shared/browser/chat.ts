// What the browser helper tells of a chat with an assistant. A field that it could not recognise is absent.
import { asNumber, asRecord, asString, asStrings, isFiniteNumber } from '../basics/records.ts';

export const CHAT_SITES = ['chatgpt', 'claude', 'gemini'] as const;
export type ChatSite = (typeof CHAT_SITES)[number];

export type ChatAction = 'probe' | 'prepare' | 'send' | 'read' | 'collect' | 'stop';

export interface ChatProbe {
  url: string;
  /** The box to write in; empty when there is none. */
  composer: string;
  /** What showed that the user is signed in. */
  signedInMarker?: string;
  /** The tab landed on a sign-in page. */
  signedOutUrl?: string;
  loginControls: string[];
  /** The tools of the box that are switched on. */
  tools: string[];
  /** Messages of the user's on the page. */
  userTurns: number;
}

export interface ChatSendResult {
  /** The question landed. */
  sent: boolean;
  /** How it was put in and submitted, and why it counts as sent or not. */
  inserted?: string;
  composer?: string;
  send?: string;
  reason: string;
  tools: string[];
  answersBefore: number;
  userTurnsBefore: number;
}

export interface ChatRead {
  /** Answers on the page. */
  answers: number;
  streaming: boolean;
  /** The newest answer. */
  markdown: string;
  /** "text", "image", "canvas", "empty", or another word. */
  kind: string;
  /** An error that the site shows. */
  alert?: string;
  /** The controls of a finished answer show. Absent when that cannot be told. */
  finished?: boolean;
  finishedVia?: string;
  /** The site itself cut the answer off. */
  cutOff?: boolean;
  cutOffVia?: string;
  answerVia?: string;
  bodyVia?: string;
  streamingVia?: string;
  /** Only when the whole answer is collected. */
  textChars?: number;
}

export interface ChatCopyResult {
  copied: boolean;
  text: string;
  via?: string;
  /** Why nothing was copied. */
  reason?: string;
}

const textOrNone = (value: unknown) => asString(value) || undefined;
const flagOrNone = (value: unknown) => (typeof value === 'boolean' ? value : undefined);

export function readChatProbe(value: unknown): ChatProbe {
  const probe = asRecord(value);
  return {
    url: asString(probe.url),
    composer: asString(probe.composer),
    signedInMarker: textOrNone(probe.signedInMarker),
    signedOutUrl: textOrNone(probe.signedOutUrl),
    loginControls: asStrings(probe.loginControls),
    tools: asStrings(probe.tools),
    userTurns: asNumber(probe.userTurns),
  };
}

export function readChatRead(value: unknown): ChatRead {
  const read = asRecord(value);
  return {
    answers: asNumber(read.answers),
    streaming: read.streaming === true,
    markdown: asString(read.markdown),
    kind: asString(read.kind),
    alert: textOrNone(read.alert),
    finished: flagOrNone(read.finished),
    finishedVia: textOrNone(read.finishedVia),
    cutOff: flagOrNone(read.cutOff),
    cutOffVia: textOrNone(read.cutOffVia),
    answerVia: textOrNone(read.answerVia),
    bodyVia: textOrNone(read.bodyVia),
    streamingVia: textOrNone(read.streamingVia),
    textChars: isFiniteNumber(read.textChars) ? read.textChars : undefined,
  };
}

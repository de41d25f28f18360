// The chat that a Wrap keeps: questions about that one meeting.
import type { AskTurn } from '../../../shared/ask/records.ts';
import { asList, asRecord, asString } from '../../../shared/basics/records.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import type { Wrap } from '../../../shared/meetings/wrap.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { logger } from '../../core/log/logger.ts';
import { askJson } from '../../core/routes/ask-json.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { persistWrap, wrapFor } from '../meetings/session/open-wrap.ts';
import { answerQuestion, questionTurn } from './answer/answer-question.ts';
import { historyFrom } from './answer/history.ts';
import { askSources } from './own-records/sources.ts';

const MAX_CHAT_TURNS = 80;
const MAX_GIVEN_TURNS = 12;
const MAX_GIVEN_TEXT = 4000;

const GONE = 'That meeting is gone.';
const BROKE = 'Something went wrong reading this meeting. Your question is still here.';

/** A chat that a page holds itself. Its citations are not taken on trust. */
export function sanitiseTurns(value: unknown): AskTurn[] {
  return asList(value)
    .flatMap((turn): AskTurn[] => {
      const { id, role, text, at } = asRecord(turn);
      if ((role !== 'user' && role !== 'assistant') || typeof text !== 'string') return [];
      return [
        { id: asString(id), role, text: cutText(text, MAX_GIVEN_TEXT), citations: [], at: asString(at) },
      ];
    })
    .slice(-MAX_GIVEN_TURNS);
}

function appendTurns(wrap: Wrap, turns: readonly AskTurn[]): Wrap {
  return { ...wrap, chat: [...(wrap.chat ?? []), ...turns].slice(-MAX_CHAT_TURNS) };
}

export interface MeetingChatReply {
  ok: boolean;
  message: Sayable;
  chat: AskTurn[];
}

export async function askAboutMeeting(meetingId: string, question: string): Promise<MeetingChatReply> {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  if (!wrap) return { ok: false, message: GONE, chat: [] };
  const options = { scope: meetingId, history: historyFrom(wrap.chat ?? []) };
  const { message, answer } = await answerQuestion(question, askSources, askJson, options).catch(
    (error: unknown) => {
      logger('meet:chat').error('the question could not be answered:', error);
      return { message: BROKE, answer: null };
    },
  );
  // It may have been changed, or deleted, while the model answered.
  const latest = wrapFor(meetingId);
  if (!latest) return { ok: false, message: GONE, chat: [] };
  if (!answer) return { ok: false, message, chat: latest.chat ?? [] };
  const changed = appendTurns(latest, [questionTurn(question), answer]);
  persistWrap(changed);
  noteUse('ask', 'meeting');
  return { ok: true, message: '', chat: changed.chat ?? [] };
}

export function clearMeetingChat(meetingId: string): AskTurn[] {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  if (wrap) persistWrap({ ...wrap, chat: [] });
  return [];
}

// The open room as the page follows it. Its messages come only from the room itself, the user's own included.
import { useEffect, useState } from 'react';
import {
  asList,
  asRecord,
  asString,
  asStrings,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { type ChatMessage, readChatMessage } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { phrase } from '../../../kit/language/phrase.ts';

const NOT_OPENED = phrase('The chat could not be opened.');
const NO_ACCESS = phrase('You no longer have access to this chat.');

export interface RoomView {
  title: string;
  mine: boolean;
  /** The user's own id in this room. */
  you: string;
  messages: ChatMessage[];
  online: string[];
  typing: string[];
  error?: string;
}

const EMPTY: RoomView = { title: '', mine: false, you: '', messages: [], online: [], typing: [] };

function presence({ online, typing }: UnknownRecord): Pick<RoomView, 'online' | 'typing'> {
  return {
    online: asList(online).map((person) => asString(asRecord(person).name)),
    typing: asStrings(typing),
  };
}

function afterEvent(room: RoomView, event: UnknownRecord): RoomView {
  switch (event.type) {
    case 'snapshot': {
      const messages = asList(event.messages).flatMap((message) => readChatMessage(message) ?? []);
      return { ...room, ...presence(event), messages, you: asString(event.you, room.you), error: undefined };
    }
    case 'message': {
      const message = readChatMessage(event);
      return message ? { ...room, messages: [...room.messages, message] } : room;
    }
    case 'seen': {
      const seenBy = asStrings(event.seenBy);
      const messages = room.messages.map((message) =>
        message.id === event.id ? { ...message, seenBy } : message,
      );
      return { ...room, messages };
    }
    case 'presence':
      return { ...room, ...presence(event) };
    default:
      return room;
  }
}

/** `onClosed` is told why the room was taken away. */
export function useRoom(roomId: string | undefined, onClosed: (reason: string) => void): RoomView {
  const [room, setRoom] = useState<RoomView & { id?: string }>(EMPTY);

  useEffect(() => {
    if (!roomId) return;
    let isLeft = false;
    const change = (next: (before: RoomView) => RoomView) =>
      setRoom((before) => ({ ...next(before.id === roomId ? before : EMPTY), id: roomId }));
    const unsubscribe = dorvane.teamchat.onEvent((value) => {
      const event = asRecord(value);
      if (event.type === 'closed') return onClosed(NO_ACCESS);
      change((before) => afterEvent(before, event));
      const id = event.type === 'message' && asString(event.id);
      if (id) void dorvane.teamchat.send({ type: 'seen', id });
    });
    void dorvane.teamchat
      .open(roomId)
      .catch(() => ({ ok: false as const, message: NOT_OPENED }))
      .then((opened) => {
        // Another room has been chosen since, and this answer is not about it.
        if (isLeft) return;
        if (opened.ok) change((before) => ({ ...before, title: opened.title, mine: opened.mine }));
        else change((before) => ({ ...before, error: opened.message || NOT_OPENED }));
      });
    return () => {
      isLeft = true;
      unsubscribe();
      void dorvane.teamchat.close();
    };
    // oxlint-disable-next-line react-hooks/exhaustive-deps -- a new function is no reason to open the room again
  }, [roomId]);

  return room.id === roomId ? room : EMPTY;
}

// Taking a chat to the team, or on to another device.
import type { AskChat } from '../../../shared/ask/records.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { dorvane } from '../../kit/bridge.ts';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { goTo } from '../../shell/route.ts';

const NOT_SHARED = phrase('This chat could not be shared. Try again in a moment.');
const MARK = /\[[^\]]{1,40}\]/g;

/** Opens a room that begins with the chat. Gives a sentence, in English, when it could not. */
export async function shareChat(
  { title, turns }: AskChat,
  everywhere: boolean,
  t: Translate,
): Promise<string> {
  const seed = turns.map(({ role, text }) => ({
    name: role === 'user' ? t('You') : 'Dorvane',
    text: text.replace(MARK, ''),
    from: role === 'user' ? 'me' : 'ai',
  }));
  const room = { title, ...(everywhere && { aiAlways: true }), seed };
  const answer = await dorvane.teamchat.call('/api/chat/rooms', 'POST', room).catch(() => undefined);
  const { id, room: opened } = asRecord(answer?.body);
  const roomId = asString(id) || asString(asRecord(opened).id);
  if (!answer?.ok || !roomId) return answer?.message || NOT_SHARED;
  goTo(`team-chat?room=${encodeURIComponent(roomId)}`);
  return '';
}

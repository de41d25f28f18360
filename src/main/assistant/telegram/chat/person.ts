// The chat's state, and what is remembered of its user: their name and language.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { account } from '../../../core/account/credentials.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { type ChatState, emptyChatState } from '../routing/chat-state.ts';
import { cleanName } from '../routing/words.ts';

interface Person {
  chat: ChatState;
  /** The name is one that the user asked to be called. */
  preferredName: boolean;
}

const kept = new KeptState<Person>(
  'telegram-chat.sealed',
  (stored) => {
    const { name, preferredName, ar } = asRecord(stored);
    const chat = { ...emptyChatState(), name: cleanName(asString(name)), ar: ar === true };
    return { chat, preferredName: preferredName === true };
  },
  { sealed: true, toStored: ({ chat: { name, ar }, preferredName }) => ({ name, preferredName, ar }) },
);

export function chatState(): ChatState {
  return kept.current.chat;
}

/** The chat is held in Arabic. */
export function telegramArabic(): boolean {
  return chatState().ar;
}

export const forgetPerson = (): void => kept.remove();

/** The name in Telegram, until the user asks to be called something else. */
export function rememberPerson(update: { name?: string; preferred?: boolean; ar?: boolean }): void {
  const person = kept.current;
  const { chat } = person;
  const name = cleanName(update.name ?? '');
  const isPreferred = update.preferred === true && name !== '';
  const takesName = name !== '' && (isPreferred || !person.preferredName);
  const isNew = (takesName && name !== chat.name) || (update.ar !== undefined && update.ar !== chat.ar);

  if (isPreferred) person.preferredName = true;
  if (takesName) chat.name = name;
  if (update.ar !== undefined) chat.ar = update.ar;
  if ((isNew || isPreferred) && !isIncognito()) kept.note((now) => now);
}

export function person(): { name: string; ar: boolean } {
  const { name, ar } = chatState();
  return { name: name || orElse(() => cleanName(account()?.name ?? ''), ''), ar };
}

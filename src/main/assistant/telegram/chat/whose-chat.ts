// Whoever opens the link that connects Telegram may be a stranger. So the user says at the computer whose chat it is.
import type { ChatGuest } from '../../../../shared/account/sync.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { syncSoon } from '../../../core/account/sync-poll.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { askWhoEnters } from '../../../core/windows/ask-who-enters.ts';
import { call } from '../relay/call.ts';

const WORDING = {
  en: ({ name, check }: ChatGuest) => ({
    message: `Is ${name} you, in Telegram?`,
    detail: `This chat wants to give Dorvane tasks on this computer. In yours, Telegram now shows the number ${check}. If it shows another or none, somebody else has opened your link.`,
    buttons: ['Yes, connect it', 'No'],
  }),
  ar: ({ name, check }: ChatGuest) => ({
    message: `هل أنت ${name} في Telegram؟`,
    detail: `تريد هذه المحادثة أن تكلّف Dorvane بمهام على هذا الكمبيوتر. يظهر الآن في محادثتك على Telegram الرقم ${check}. إن ظهر رقم آخر أو لم يظهر شيء فقد فتح شخص آخر رابطك.`,
    buttons: ['نعم، اربطها', 'لا'],
  }),
};

let isAsking = false;

export async function askWhoseChat(guest: ChatGuest): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  try {
    const isOwner = await askWhoEnters(WORDING[uiLanguageOf(getSettings())](guest));
    await call('admit', { chat: guest.chat, isOwner });
  } catch (error) {
    logger('telegram').warn('could not settle whose chat it is:', errorMessage(error));
  } finally {
    isAsking = false;
    // For the greeting, or for the next who waits.
    syncSoon(0);
  }
}

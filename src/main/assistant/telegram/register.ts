// Telegram: tasks, approvals and notices on the user's phone. See docs/assistant/telegram.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { approvalRelay } from '../../agent/runs/slots.ts';
import { onSignedOut } from '../../core/account/credentials.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { phoneNotices } from '../../work/jobs/slots.ts';
import { forgetTelegramChat, telegramAgentSettingChanged } from './agent.ts';
import { jobPhone } from '../../abilities/coding/watch/slots.ts';
import { telegramArabic } from './chat/person.ts';
import { relayApproval, sendJobMessage, tellOfJob } from './notices/from-elsewhere.ts';
import { telegramReady, unbutton } from './relay/call.ts';
import { isTelegramRun } from './runs/run-task.ts';

export { startTelegramAgent, stopTelegramAgent } from './agent.ts';

export function registerTelegram(): Unsubscribe {
  const undos = [
    approvalRelay.fill(relayApproval),
    phoneNotices.fill(tellOfJob),
    jobPhone.fill({
      telegramReady,
      telegramArabic,
      isTelegramRun,
      sendJobMessage,
      clearJobButtons: unbutton,
    }),
    settingsEffects.fill('telegram', telegramAgentSettingChanged),
    onSignedOut(forgetTelegramChat),
  ];
  return combinedUndo(undos);
}

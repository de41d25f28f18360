// Telegram: tasks, approvals and notices on the user's phone. See docs/assistant/telegram.md.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { approvalRelay } from '../../agent/runs/slots.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { phoneNotices } from '../../work/jobs/slots.ts';
import { telegramAgentSettingChanged } from './agent.ts';
import { relayApproval, tellOfJob } from './notices/from-elsewhere.ts';

export { startTelegramAgent, stopTelegramAgent } from './agent.ts';

export function registerTelegram(): Unsubscribe {
  const undos = [
    approvalRelay.fill(relayApproval),
    phoneNotices.fill(tellOfJob),
    settingsEffects.fill('telegram', telegramAgentSettingChanged),
  ];
  return () => undos.forEach((undo) => undo());
}

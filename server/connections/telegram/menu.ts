// The commands behind the Menu button of the bot's chat.
import { logger } from '../../../src/main/core/log/logger.ts';
import type { BotApi } from './bot-api.ts';

const log = logger('server');

const COMMANDS = [
  ['status', 'What your computer is doing and has done', 'ما يعمل عليه جهازك وما أنجزه'],
  ['stop', 'Stop the task that is running', 'إيقاف المهمة الجارية'],
  ['new', 'Start fresh', 'بداية جديدة'],
  ['jobs', 'Running and recent jobs', 'المهام الجارية والأخيرة'],
] as const;

/** The chat works without it, so a failure is only noted. */
export async function setMenu(api: BotApi, signal: AbortSignal): Promise<void> {
  try {
    const english = COMMANDS.map(([command, description]) => ({ command, description }));
    const arabic = COMMANDS.map(([command, , description]) => ({ command, description }));
    await api.ask('setMyCommands', { commands: english }, signal);
    await api.ask('setMyCommands', { commands: arabic, language_code: 'ar' }, signal);
  } catch {
    log.info("the menu of the Telegram bot's chat could not be set");
  }
}

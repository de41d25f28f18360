// Opens the user's own Telegram bot when there is a token for one. Until then nothing of it is loaded or asked.
import type { SealedRecord } from '../sealed-record.ts';
import type { TelegramBot } from './bot.ts';

export const TELEGRAM_KEY = 'DORVANE_TELEGRAM_KEY';

export class TelegramDoor {
  readonly #record: SealedRecord;
  readonly #variables: () => (name: string) => string;
  readonly #onArrival: () => void;
  #bot: Promise<TelegramBot> | undefined;

  constructor(record: SealedRecord, variables: () => (name: string) => string, onArrival: () => void) {
    this.#record = record;
    this.#variables = variables;
    this.#onArrival = onArrival;
  }

  /** Null without a token. */
  async open(): Promise<TelegramBot | null> {
    const token = () => this.#variables()(TELEGRAM_KEY);
    if (!token()) return null;
    this.#bot ??= import('./bot.ts').then(
      ({ TelegramBot }) => new TelegramBot(this.#record, token, this.#onArrival),
    );
    const bot = await this.#bot;
    bot.listen();
    return bot;
  }

  /** Drops the link and its messages. */
  async forget(): Promise<void> {
    (await this.#bot)?.unlink();
    this.#record.write(null);
  }

  async close(): Promise<void> {
    (await this.#bot)?.close();
  }
}

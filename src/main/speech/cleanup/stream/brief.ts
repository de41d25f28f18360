// The system prompt of one clean-up call, which gives way once to a server that lacks it and once to one that
// finds it too large.
import { logger } from '../../../core/log/logger.ts';
import { fallbackBrief, smallerBrief } from '../../../core/routes/fallback-brief.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { COMPACT_CORRECTION_PROMPT } from '../prompt/correction-prompt.ts';

const log = logger('correction');

export class Brief {
  #text: string;
  #wasReplaced = false;
  #wasShrunk = false;

  constructor(systemPrompt: string) {
    const { text, unresolved } = compatibleText(systemPrompt);
    // What is known of the server may be stale, so it gets the last word on a prompt that seems to be missing.
    this.#text = unresolved.length === 0 ? text : systemPrompt;
  }

  get text(): string {
    return this.#text;
  }

  /** False when there is nothing left to try. */
  doWithout(missing: string): boolean {
    if (this.#wasReplaced) {
      log.warn(
        `the server still reports a missing prompt (${missing}) — delivering the words as cleaned here`,
      );
      return false;
    }
    this.#wasReplaced = true;
    learnMissing(missing);
    const { text, unresolved, downgraded, dropped } = compatibleText(this.#text);
    if (unresolved.length === 0 && text !== this.#text) {
      const changes = [...downgraded, ...dropped.map((reference) => `${reference}→nothing`)];
      log.warn(`the server has no text for ${missing} — asking again with ${changes.join(', ')}`);
      this.#text = text;
    } else {
      log.warn(
        `the server has no text for ${missing} — its answer was discarded; cleaning with the built-in brief`,
      );
      this.#text = fallbackBrief(this.#text);
    }
    return true;
  }

  /** False when it is as small as it gets. */
  shrink(model: string): boolean {
    if (this.#wasShrunk) return false;
    this.#wasShrunk = true;
    this.#text = smallerBrief(this.#text, COMPACT_CORRECTION_PROMPT);
    log.warn(`${model} said the request is too large (413) — trying once more with a smaller brief`);
    return true;
  }
}

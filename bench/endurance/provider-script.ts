// What the provider answers: the truth, unless the dictation or the run under way has something else in store.
import { done, isTurnCall } from '../../test/support/agent/replies.ts';
import type { ScriptedProvider } from '../../test/support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../test/support/local-api/scripted-reply.ts';
import { heard } from '../../test/support/speech/clips.ts';
import { sentenceIn, textOf } from './sentences.ts';

/** Nothing lets the true answer through. */
export type Spoiler<Facts extends unknown[] = []> = (...facts: Facts) => ScriptedReply | void;

export class ProviderScript {
  latencyMs = 0;
  speech: Spoiler<[sentence: number]> | undefined;
  cleanUp: Spoiler | undefined;
  turn: () => ScriptedReply = done;

  constructor({ speech, chat }: ScriptedProvider) {
    speech.always(({ audio }) => {
      const sentence = sentenceIn(audio);
      return { ...(this.speech?.(sentence) ?? heard('english', textOf(sentence))), delayMs: this.latencyMs };
    });
    // A clean-up is streamed, and finds nothing to change; so does the check for misheard words, which is not.
    chat.always(({ body, user }) => (body.stream ? (this.cleanUp?.() ?? user) : { json: { fixes: [] } }));
    chat.when(isTurnCall, () => this.turn());
  }
}

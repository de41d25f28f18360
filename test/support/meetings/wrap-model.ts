// Plays the model that writes up meetings, one answer for each of its passes. Text is left as it is unless told otherwise.
import type { ChatCall, ScriptedProvider } from '../local-api/scripted-provider.ts';

/** What each pass is recognised by, in the prompt that the server puts in. */
const PASSES = {
  glossary: 'find names and terms that it misheard',
  clean: 'You correct the transcript of a meeting',
  extract: 'list what came out of it',
  settle: 'You say what of a meeting still holds at its end',
  recap: 'You write the e-mail that a person sends',
  summary: 'You write the summary of a meeting',
} as const;
type Pass = keyof typeof PASSES;

export function isWrapCall({ system }: ChatCall): boolean {
  return Object.values(PASSES).some((words) => system.includes(words));
}

export interface HeardTurn {
  turn: number;
  speaker: string;
  text: string;
}

/** The numbered turns in a request to extract from them. */
export function turnsIn({ user }: ChatCall): HeardTurn[] {
  return [...user.matchAll(/^\[(\d+)\] (.+?): (.*)$/gm)].map(([, turn, speaker = '', text = '']) => ({
    turn: Number(turn),
    speaker,
    text,
  }));
}

/** The turns of a section to be corrected, each as it is. */
export function unchanged({ user }: ChatCall): { turns: { n: number; text: string }[] } {
  const turns = [...user.matchAll(/^(\d+)\t[^\t\n]*\t(.*)$/gm)];
  return { turns: turns.map(([, n, text = '']) => ({ n: Number(n), text })) };
}

const SUMMARY =
  '## Overview\nThe budget was settled, and the launch moves to April.\n\n## Next steps\n- Send the plan';

export function playWrapModel(
  { chat }: Pick<ScriptedProvider, 'chat'>,
  answers: Partial<Record<Pass, (call: ChatCall) => unknown>> = {},
): void {
  const usual: Record<Pass, (call: ChatCall) => unknown> = {
    glossary: () => ({ terms: [] }),
    clean: unchanged,
    extract: () => ({}),
    settle: () => ({}),
    recap: () => ({ subject: 'What we settled', body: 'Hi all,\nThe budget is settled.' }),
    summary: () => ({ markdown: SUMMARY }),
  };
  for (const pass of Object.keys(PASSES) as Pass[])
    chat.when(
      ({ system }) => system.includes(PASSES[pass]),
      (call) => {
        const answer = (answers[pass] ?? usual[pass])(call);
        return typeof answer === 'string' ? answer : { json: answer };
      },
    );
}

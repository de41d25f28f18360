import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { translateFor } from '../../kit/language/ui-language.ts';

/** A fixed line that is given to a run's status, or to the card's hearing line. */
const SHOWN_LINE = /(?:\bstatus(?:: | = )|\bsay\(|\bshowHearing\()(['"])([A-Z][a-z].*?)\1/g;

/** Home and the agent's pages look them up. */
const OUTCOME_LABEL = /\blabel: (['"])(.+?)\1/g;

/** Why the words were not understood. */
const NOT_HEARD = /\blost: (['"`])(.+?)\1,\n/g;

it('has Arabic for every fixed line that a run shows, and for every way in which it ends', () => {
  const files = globSync('src/main/{agent,assistant/agent-voice,abilities/research/run}/**/*.ts', {
    exclude: ['**/*.test.ts'],
  });
  const lines = files.flatMap((file) =>
    Array.from(readFileSync(file, 'utf8').matchAll(SHOWN_LINE), ([, , line = '']) => line),
  );
  const outcomes = readFileSync('src/main/agent/reasoning/outcome/outcome.ts', 'utf8');
  for (const [, , label = ''] of outcomes.matchAll(OUTCOME_LABEL)) lines.push(label);
  const refusals = readFileSync('src/main/speech/transcription/failure.ts', 'utf8');
  for (const [, , lost = ''] of refusals.matchAll(NOT_HEARD)) lines.push(lost.replace('${', '{'));
  expect(lines).toEqual(expect.arrayContaining(['Thinking', "Couldn't finish"]));
  expect(lines.filter((line) => translateFor('ar', line) === line)).toEqual([]);
});

import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import REASONS from './reasons.ar.ts';

it('has a row only for a reason that is given', () => {
  const source = globSync(['src/main/abilities/skills/{import,own}/*.ts', 'src/shared/agent/skills/*.ts'])
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  const pieces = Object.keys(REASONS).flatMap((text) => text.split(/\{\w+\}/));
  expect(pieces.filter((piece) => !source.includes(piece))).toEqual([]);
});

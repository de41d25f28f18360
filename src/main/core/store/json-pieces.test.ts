import { expect, test } from 'vitest';
import { jsonPieces, readJsonPieces } from './json-pieces.ts';

const rows = Array.from({ length: 900 }, (_, at) => ({
  id: `row-${at}`,
  text: `ملاحظة ${at}\n    },\n    {\n"notes": [ \\ ${'long '.repeat(at % 50)}`,
  links: at % 3 ? [{ kind: 'note', id: 'x' }, {}] : [],
}));
const record = { version: 2, notes: rows, migrations: ['one', '{'] };

test.for([
  ['as it is written gently', [...jsonPieces(record, 'notes', 2)].join('')],
  ['as it is written whole', JSON.stringify(record, null, 2)],
] as const)('a record with a long list is the same in pieces, %s', async ([, json]) => {
  expect(JSON.parse(json)).toEqual(record);
  expect(await readJsonPieces(Buffer.from(json), 'notes')).toEqual(record);
  await expect(readJsonPieces(Buffer.from(json.slice(0, -9000)), 'notes')).rejects.toThrow(SyntaxError);
});

test.for([{ version: 1, notes: [] }, { version: 1 }])(
  'leaves what has no rows on lines to others',
  async (other) => {
    await expect(readJsonPieces(Buffer.from(JSON.stringify(other, null, 2)), 'notes')).rejects.toThrow(
      SyntaxError,
    );
    await expect(readJsonPieces(Buffer.from(JSON.stringify(record)), 'notes')).rejects.toThrow(SyntaxError);
  },
);

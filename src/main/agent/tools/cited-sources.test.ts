import { expect, it } from 'vitest';
import { nameSources, noteCited, type CitedSource } from './cited-sources.ts';

const cited: CitedSource[] = [];
noteCited(cited, [
  { id: 'S1', folder: 'Acme', name: 'Lease', paged: true },
  { id: 'S1', folder: 'Delta, Foods', name: 'Offer', paged: false },
  { id: 'S7', name: 'notes.txt', paged: false },
  { id: 'S8', name: 'Haus Frisch.txt', paged: false },
]);

it.each([
  ['Two months [Acme, S1 p2].', 'Two months (Lease, page 2).'],
  ['شهران [Acme, S1 p2].', 'شهران (Lease، صفحة 2).'],
  ['The Lease says two months [acme, s1, page 2].', 'The Lease says two months (page 2).'],
  ['Both [Acme, S1 p2; S7 p1] and [S7].', 'Both (Lease, page 2; notes.txt) and (notes.txt).'],
  ['Both [S7 p1] [S8 p1].', 'Both (notes.txt) (Haus Frisch.txt).'],
  ['Take Haus Frisch: it is cheaper [S8 p1] [S7 p1].', 'Take Haus Frisch: it is cheaper (notes.txt).'],
  ['It is in notes.txt [S7 p3].', 'It is in notes.txt.'],
  ['Haus Frisch asks for 2950 € [S8 p1].', 'Haus Frisch asks for 2950 €.'],
  ['One of two [S1 p2].', 'One of two.'],
  [
    'An [S3 bucket], a [link](https://a.test) and [S9 p1].',
    'An [S3 bucket], a [link](https://a.test) and [S9 p1].',
  ],
])('puts names in the place of marks: %s', (text, named) => {
  expect(nameSources(text, cited)).toBe(named);
});

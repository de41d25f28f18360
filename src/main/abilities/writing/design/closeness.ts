// How closely a paper is set, so that it takes no more pages than it should.

export interface Closeness {
  /** In closer lines, with less room between blocks and at the margins. */
  isTight: boolean;
  /** Of the usual size of pictures, and of letters. */
  pictures: number;
  letters: number;
}

/** Tried in turn. Pictures give way before letters do. */
export const CLOSENESS: readonly Closeness[] = [
  { isTight: false, pictures: 1, letters: 1 },
  { isTight: true, pictures: 1, letters: 1 },
  { isTight: true, pictures: 0.8, letters: 1 },
  { isTight: true, pictures: 0.65, letters: 1 },
  { isTight: true, pictures: 0.5, letters: 0.95 },
  { isTight: true, pictures: 0.4, letters: 0.9 },
];

/** What spares a last page with a line or two, where nobody said how many pages there may be. */
export const TIGHT = 1;

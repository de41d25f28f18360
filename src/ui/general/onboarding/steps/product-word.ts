// Whether the product's name came out right, and what was written when it did not.

export const PRODUCT_WORD = 'Dorvane';

const WHOLE_WORD = /(?<![\p{L}\p{N}])dorvane(?![\p{L}\p{N}])/iu;

export function hasProductWord(text: string): boolean {
  return WHOLE_WORD.test(text.normalize('NFKC'));
}

/** Empty when the result holds the name. */
export function misheardForm(result: string): string {
  return hasProductWord(result) ? '' : result.trim().replace(/[.!?،,]+$/, '');
}

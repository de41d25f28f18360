// The snippet that a new installation begins with, to show what one is.
import type { Snippet } from './app-data.ts';

export const EXAMPLE_SNIPPET = {
  id: 'snippet-1',
  triggerPhrase: 'insert email sig',
  expansionText: 'Best,\nSam\nExample Company',
} satisfies Partial<Snippet>;

/** Until its owner puts something of their own into it. */
export function isExampleSnippet({ id, expansionText }: Snippet): boolean {
  return id === EXAMPLE_SNIPPET.id && expansionText === EXAMPLE_SNIPPET.expansionText;
}

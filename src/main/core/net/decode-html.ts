// Reading a text that stands in a web page.
import { createRequire } from 'node:module';
import type * as HtmlEntities from 'html-entities';
import { lazy } from '../../../shared/basics/lazy.ts';

const entities = lazy((): typeof HtmlEntities => createRequire(import.meta.url)('html-entities'));

/** A space that holds words together becomes a plain one, so that the text can be searched. "?a=1&copy=2" stays. */
export function decodeHtml(text: string): string {
  return entities().decode(text, { scope: 'strict' }).replaceAll('\u00A0', ' ');
}

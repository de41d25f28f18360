// The file extensions that make a literal a file name.
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Of the files in a project: after "dot" they make any word before them a file's name. */
export const PROJECT_EXTENSIONS = wordSet(`
  html htm css scss sass less js jsx ts tsx mjs cjs mts cts json jsonc md mdx py ipynb rb rs java kt swift php sql
  yml yaml toml xml svg png jpg jpeg gif webp ico pdf csv tsv txt env sh bash ps1 bat cmd exe dll msi lock vue
  svelte astro ini cfg conf log zip gitignore npmrc dockerfile prisma graphql gql wasm cpp hpp cs dart lua mp3 mp4
  wav docx xlsx pptx`);

const KNOWN_EXTENSIONS = PROJECT_EXTENSIONS.union(
  wordSet(`
    bmp heic tiff doc xls ppt rtf markdown flac m4a ogg aac mov avi mkv webm wmv rar tar gz 7z iso dmg apk deb so
    dylib jar bin msix appx go psd fig sketch blend obj fbx`),
);

export function isKnownExtension(word: string): boolean {
  return KNOWN_EXTENSIONS.has(word.toLowerCase());
}

export function endsWithExtension(literal: string): boolean {
  return literal.includes('.') && isKnownExtension(literal.slice(literal.lastIndexOf('.') + 1));
}

export function lowerCaseExtension(literal: string): string {
  const dot = literal.lastIndexOf('.');
  return endsWithExtension(literal) ? literal.slice(0, dot) + literal.slice(dot).toLowerCase() : literal;
}

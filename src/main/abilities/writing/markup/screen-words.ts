// When a picture of the screen is meant, and where such pictures go.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { asTrimmed } from '../../../../shared/basics/records.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';

const SCREEN_WORDS = ['screenshot', 'screen', 'the screen'];

export function isScreen(image: unknown): boolean {
  return SCREEN_WORDS.includes(asTrimmed(image).toLowerCase());
}

export function screenshotFolder(): string {
  const pictures = knownFolder('pictures');
  return existsSync(pictures) ? join(pictures, 'Dorvane') : knownFolder('desktop');
}

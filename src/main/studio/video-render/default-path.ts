// Where a new video goes when nobody says.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { nameFrom, shortEnough, uniquePath } from '../../abilities/files/free-name.ts';

const USUAL_NAME = 'Dorvane video';
const LONGEST_NAME = 80;

/** A title without what a file's name cannot hold; it may be empty. */
export function plainName(title: string, longest: number): string {
  return shortEnough(nameFrom(title, longest));
}

export function defaultVideoPath(title: string): string {
  const name = plainName(title, LONGEST_NAME) || USUAL_NAME;
  return uniquePath(path.join(platform().app.paths.videos, 'Dorvane', `${name}.mp4`), existsSync);
}

// Where a new video goes when nobody says.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { uniquePath } from '../../abilities/files/free-name.ts';

const USUAL_NAME = 'Dorvane video';
const LONGEST_NAME = 80;

/** What Windows allows in no file name. */
// oxlint-disable-next-line no-control-regex
const FORBIDDEN = /[<>:"/\\|?*\u0000-\u001F]/g;

function fileName(title: string): string {
  const spaced = (title || USUAL_NAME).replace(FORBIDDEN, ' ').replace(/\s+/g, ' ').trim();
  return spaced.replace(/[. ]+$/, '').slice(0, LONGEST_NAME) || USUAL_NAME;
}

export function defaultVideoPath(title: string): string {
  return uniquePath(path.join(platform().app.paths.videos, 'Dorvane', `${fileName(title)}.mp4`), existsSync);
}

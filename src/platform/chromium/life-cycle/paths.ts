// The user's folders, as the XDG conventions place them.
import { mkdirSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import path from 'node:path';
import type { AppPaths } from '../../app.ts';

function readUserDirs(configFolder: string): string {
  try {
    return readFileSync(path.join(configFolder, 'user-dirs.dirs'), 'utf8');
  } catch {
    return '';
  }
}

export function findPaths(root: string): AppPaths {
  const home = homedir();
  const appData = process.env.XDG_CONFIG_HOME || path.join(home, '.config');
  const userData = path.join(appData, 'Dorvane');
  mkdirSync(userData, { recursive: true, mode: 0o700 });

  const userDirs = readUserDirs(appData);
  const folder = (key: string, usualName: string) => {
    const chosen = new RegExp(`^XDG_${key}_DIR="(.+)"`, 'm').exec(userDirs)?.[1];
    return path.resolve(home, chosen?.replace(/^\$HOME\/?/, '') ?? usualName);
  };
  return {
    userData,
    appData,
    home,
    temp: tmpdir(),
    desktop: folder('DESKTOP', 'Desktop'),
    documents: folder('DOCUMENTS', 'Documents'),
    downloads: folder('DOWNLOAD', 'Downloads'),
    pictures: folder('PICTURES', 'Pictures'),
    videos: folder('VIDEOS', 'Videos'),
    music: folder('MUSIC', 'Music'),
    exe: process.execPath,
    root,
  };
}

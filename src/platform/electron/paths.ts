// The program's folders and the user's, as Electron finds them.
import { mkdirSync, realpathSync } from 'node:fs';
import path from 'node:path';
import { app } from 'electron';
import { orElse } from '../../shared/basics/attempt.ts';
import type { AppPaths } from '../app.ts';

/** Windows throws for a folder that was redirected to a drive that is not there. */
function userFolder(name: 'desktop' | 'documents' | 'downloads' | 'pictures' | 'videos' | 'music'): string {
  try {
    return app.getPath(name);
  } catch {
    return path.join(app.getPath('home'), name);
  }
}

/**
 * Windows shortens it to `C:\Users\JOHNDO~1` and the like when the user's name has a blank or Arabic letters in it, and
 * the file guard refuses shortened names.
 */
function tempFolder(): string {
  const folder = app.getPath('temp');
  return orElse(() => realpathSync.native(folder), folder);
}

export function findPaths(): AppPaths {
  mkdirSync(app.getPath('userData'), { recursive: true, mode: 0o700 });
  return {
    userData: app.getPath('userData'),
    appData: app.getPath('appData'),
    home: app.getPath('home'),
    temp: tempFolder(),
    desktop: userFolder('desktop'),
    documents: userFolder('documents'),
    downloads: userFolder('downloads'),
    pictures: userFolder('pictures'),
    videos: userFolder('videos'),
    music: userFolder('music'),
    exe: app.getPath('exe'),
    // Other programs cannot read inside the archive, so the package keeps their files beside it.
    root: app.getAppPath().replace(/\.asar$/, '.asar.unpacked'),
  };
}

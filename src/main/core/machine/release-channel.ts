// Which build of a release this installation needs.
import { isLinux, isWindows, runningOs } from './os.ts';

export function releasePlatform(
  os = runningOs(),
  isAppImage = Boolean(process.env.APPIMAGE),
): 'win32' | 'linux' | 'linux-deb' | null {
  if (isWindows(os)) return 'win32';
  if (!isLinux(os)) return null;
  return isAppImage ? 'linux' : 'linux-deb';
}

/** The feed answers for Windows unless it is asked for another build. */
export function feedUrlFor(feedUrl: string, os = runningOs(), isAppImage?: boolean): string {
  if (!isLinux(os)) return feedUrl;
  return `${feedUrl}${feedUrl.includes('?') ? '&' : '?'}platform=${releasePlatform(os, isAppImage)}`;
}

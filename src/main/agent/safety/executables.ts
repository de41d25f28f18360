// Whether opening a file starts a program instead of showing a document.
import { statSync } from 'node:fs';
import { extname } from 'node:path';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { realPath, resolvePath } from '../../core/files/resolve-path.ts';

/**
 * Programs, the libraries that those load from their own folder, scripts, installers, and shortcuts, which can point at any
 * of these; and what makes Windows sign in to another computer as soon as it is opened.
 */
const RUNNING_SUFFIXES = wordSet(`
  exe dll com scr pif cpl msc hta gadget application appref-ms jar jnlp xll
  bat cmd ps1 psm1 vb vbs vbe js jse ws wsf wsh wsc py pyw pyz pyc ahk rb pl sh bash command
  msi msp msu msix msixbundle appx appxbundle appinstaller reg inf chm diagcab settingcontent-ms
  lnk url scf desktop appimage run bin app deb rpm
  library-ms search-ms searchconnector-ms theme themepack website rdp iqy vsto`);

/** Windows takes "a.exe. " and "a.exe::$DATA" for a.exe. */
const SUFFIX = /\.([\w-]+)[.\s]*(?:::\$data)?$/i;

export function isExecutable(written: string): boolean {
  const path = resolvePath(written);
  if (!path) return false;
  // Merely asking about a network path would make Windows sign in to that host.
  const real = path.startsWith('\\\\') ? path : realPath(path);
  const runs = (name: string) => RUNNING_SUFFIXES.has(SUFFIX.exec(name)?.[1]?.toLowerCase() ?? '');
  return runs(path) || runs(real) || (real.startsWith('/') && !extname(real) && markedExecutable(real));
}

function markedExecutable(path: string): boolean {
  try {
    const stats = statSync(path);
    return stats.isFile() && (stats.mode & 0o111) !== 0;
  } catch {
    return false;
  }
}

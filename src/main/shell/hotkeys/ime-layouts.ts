// Which East Asian input methods the user has, since those own a chord that may be the dictation hotkey.
import { win32 } from 'node:path';
import { lazy } from '../../../shared/basics/lazy.ts';
import { isWindows } from '../../core/machine/os.ts';
import { runProgram } from '../../core/process/run-program.ts';

const PRIMARY = new Map([
  [4, 'zh'],
  [17, 'ja'],
  [18, 'ko'],
]);
const PRIMARY_LANGUAGE_BITS = 0x3ff;
/** A layout is eight hexadecimal digits, of which the last four are its language. */
const LAYOUT_VALUE = /REG_SZ\s+[\da-f]{4}([\da-f]{4})/gi;
const REGISTRY_TIMEOUT_MS = 5000;

export function imeLanguagesFromPreload(listing: string): string[] {
  const codes = [...listing.matchAll(LAYOUT_VALUE)].flatMap(
    ([, language = '']) => PRIMARY.get(Number.parseInt(language, 16) & PRIMARY_LANGUAGE_BITS) ?? [],
  );
  return [...new Set(codes)].toSorted();
}

const askRegistry = lazy(async () => {
  const windows = process.env.SystemRoot || process.env.windir || 'C:\\Windows';
  const { ok, stdout } = await runProgram(
    win32.join(windows, 'System32', 'reg.exe'),
    ['query', 'HKCU\\Keyboard Layout\\Preload'],
    { timeoutMs: REGISTRY_TIMEOUT_MS },
  );
  return ok ? imeLanguagesFromPreload(stdout) : [];
});

export async function imeLanguages(): Promise<string[]> {
  return isWindows() ? askRegistry() : [];
}

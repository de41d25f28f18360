// npm run package:check: packages the program for Windows around a stand-in for Electron's executable, on any system, and
// looks whether everything that must lie in the package does, and whether Windows can load its libraries.
import { execFileSync, execSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { cpSync, existsSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { listPackage } from '@electron/asar';
import electron from 'electron/package.json' with { type: 'json' };
import { Arch, build, Platform } from 'electron-builder';
import { NtExecutable, NtExecutableResource, Resource } from 'resedit';
import { ROOT } from './build/configs.ts';
import { findWorkers } from './build/find-workers.ts';
import { BUILDER_CONFIG, HOST_FILES, NATIVE_PACKAGES, PLAIN_FILES } from './package/builder-config.ts';

const FOLDER = path.join(ROOT, '.cache/windows-package');
const PROJECT = path.join(FOLDER, 'project');
const ELECTRON = path.join(FOLDER, 'electron');
const RESULT = path.join(FOLDER, 'result');
const ARCHIVE = path.join(RESULT, 'win-unpacked/resources/app.asar');
const UNPACKED = `${ARCHIVE}.unpacked`;

/** What marks the fuses in Electron's executable, and how many there are. */
const FUSE_WIRE = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX';
const FUSE_VERSION = 1;
const FUSES = 8;

/** Windows' own, beside its API sets and what the runtime's installer brings. */
const PART_OF_WINDOWS =
  /^(api-ms-win-|ext-ms-)|^(advapi32|bcrypt|bcryptprimitives|comctl32|comdlg32|crypt32|d3d12|dbghelp|dnsapi|dwmapi|dwrite|dxcore|dxgi|gdi32|gdiplus|imm32|iphlpapi|kernel32|msimg32|msvcrt|ntdll|ole32|oleaut32|oleacc|opengl32|powrprof|psapi|rpcrt4|secur32|setupapi|shell32|shlwapi|synchronization|ucrtbase|user32|userenv|usp10|uxtheme|version|winhttp|winmm|winspool|ws2_32)\.(dll|drv)$/;

const faults: string[] = [];

/** The packages as npm installs them on Windows, which takes a few minutes when the lock file has changed. */
function installWindowsPackages(): void {
  const lock = readFileSync(path.join(ROOT, 'package-lock.json'));
  const stamp = path.join(FOLDER, 'installed');
  const wanted = createHash('sha256').update(lock).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  rmSync(FOLDER, { recursive: true, force: true });
  mkdirSync(PROJECT, { recursive: true });
  for (const name of ['package.json', 'package-lock.json', '.npmrc'])
    cpSync(path.join(ROOT, name), path.join(PROJECT, name));
  execSync('npm ci --omit=dev --ignore-scripts --os=win32 --cpu=x64 --loglevel=error', {
    cwd: PROJECT,
    stdio: 'inherit',
  });
  writeFileSync(stamp, wanted);
}

function copyProgram(): void {
  for (const name of [
    'dist',
    'resources',
    'browser-extension',
    'server',
    'scripts',
    'package.json',
    'CHANGELOG.md',
  ]) {
    const copy = path.join(PROJECT, name);
    rmSync(copy, { recursive: true, force: true });
    cpSync(path.join(ROOT, name), copy, { recursive: true });
  }
}

/** The smallest program that electron-builder takes for Electron's: it has a version, and a wire of fuses to set. */
function writeStandIn(): void {
  const program = NtExecutable.createEmpty(false, false);
  const resources = NtExecutableResource.from(program);
  const version = Resource.VersionInfo.createEmpty();
  version.setStringValues({ lang: 1033, codepage: 1200 }, { ProductName: 'Electron' });
  version.outputToResourceEntries(resources.entries);
  resources.outputResource(program);
  const fuses = Buffer.from([FUSE_VERSION, FUSES, ...Buffer.alloc(FUSES, '1')]);
  program.setExtraData(Buffer.concat([Buffer.from(FUSE_WIRE), fuses]));
  mkdirSync(ELECTRON, { recursive: true });
  writeFileSync(path.join(ELECTRON, 'electron.exe'), Buffer.from(program.generate()));
}

async function packageForWindows(): Promise<void> {
  await build({
    projectDir: PROJECT,
    targets: Platform.WINDOWS.createTarget('dir', Arch.x64),
    publish: 'never',
    config: {
      ...BUILDER_CONFIG,
      directories: { ...BUILDER_CONFIG.directories, output: RESULT },
      electronDist: ELECTRON,
      electronVersion: electron.version,
      // This takes a tool for Windows.
      win: { ...BUILDER_CONFIG.win, signAndEditExecutable: false },
    },
  });
}

function filesOf(pattern: string, cwd: string): string[] {
  const found = globSync(pattern, { cwd, withFileTypes: true }).filter((entry) => entry.isFile());
  return found.map((entry) =>
    path.relative(cwd, path.join(entry.parentPath, entry.name)).replaceAll('\\', '/'),
  );
}

/** Other programs, and Windows' own loader, cannot read inside the archive. */
function checkFiles(): void {
  const listed = listPackage(ARCHIVE, { isPack: false }).map((name) => name.replaceAll('\\', '/').slice(1));
  const inArchive = new Set(listed);
  const workers = Object.keys(findWorkers()).map((name) => `dist/electron/${name}.worker.js`);
  for (const name of [...HOST_FILES, ...workers]) if (!inArchive.has(name)) faults.push(`${name} is missing`);

  const plain = PLAIN_FILES.flatMap((pattern) => filesOf(pattern, ROOT));
  const native = listed.filter((name) => /\.(node|dll|exe|ps1)$/.test(name));
  for (const name of [...plain, ...native]) {
    if (!existsSync(path.join(UNPACKED, name))) faults.push(`${name} is not unpacked`);
  }
  for (const pattern of NATIVE_PACKAGES) {
    if (filesOf(pattern, UNPACKED).length === 0) faults.push(`nothing is there of ${pattern}`);
  }
}

/** The runtime that the installer brings, as its script names it. */
function runtime(): { files: string[]; minor: number } {
  const script = readFileSync(path.join(ROOT, 'resources/install-runtime.ps1'), 'utf8');
  const files = [...script.matchAll(/'(\w+\.dll)'/g)].map(([, name = '']) => name);
  return { files, minor: Number(/'14\.(\d+)'/.exec(script)?.[1]) };
}

function checkLibraries(): number {
  const libraries = filesOf('**/*.{node,dll,exe}', UNPACKED);
  const installed = runtime();
  for (const library of libraries) {
    const facts = execFileSync('objdump', ['-p', path.join(UNPACKED, library)], {
      encoding: 'utf8',
      maxBuffer: 1e9,
    });
    // A program of 32 bits runs too; a library does not load.
    if (!facts.includes('pei-x86-64') && !library.endsWith('.exe'))
      faults.push(`${library} is for another computer`);
    const beside = new Set(
      filesOf('*', path.dirname(path.join(UNPACKED, library))).map((name) => name.toLowerCase()),
    );
    const imports = [...facts.matchAll(/DLL Name: (.+)/g)].map(([, name = '']) => name.trim().toLowerCase());
    const unknown = imports.filter(
      (name) => !PART_OF_WINDOWS.test(name) && !beside.has(name) && !installed.files.includes(name),
    );
    if (unknown.length > 0) faults.push(`${library} needs ${unknown.join(', ')}`);
    const compiler = Number(/MinorLinkerVersion\s+(\d+)/.exec(facts)?.[1]);
    const usesRuntime = imports.some((name) => installed.files.includes(name));
    if (usesRuntime && compiler > installed.minor)
      faults.push(`${library} needs version 14.${compiler} of the runtime: raise it in install-runtime.ps1`);
  }
  return libraries.length;
}

installWindowsPackages();
copyProgram();
writeStandIn();
await packageForWindows();
checkFiles();
const libraries = checkLibraries();
if (faults.length > 0) {
  console.error(`The package for Windows would not work:\n  ${faults.join('\n  ')}`);
  process.exit(1);
}
console.log(`The package for Windows is whole, and Windows can load its ${libraries} libraries.`);

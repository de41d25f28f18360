// Gets a fresh clone ready: npm's packages, and on Debian the system's. With --tests, also what the tests need.
// This runs before our own Node is installed, so it is plain JavaScript for Node 20 and imports no package.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, lstatSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

// Each package has its own line, with what needs it.
const PACKAGES_TO_RUN = [
  'chromium', // the windows, where Electron cannot be had
  'xdg-utils', // opening links and files
  'libglib2.0-bin', // the trash, and sleep and lock events
  'libsecret-tools', // the encryption key in the desktop's keyring
  'libxtst6', // the global hook, and injected input
  'libxt6', // the global hook
  'libxrandr2', // the global hook
  'git', // what a coding job has changed
  'wmctrl', // bringing the terminal of a coding job to the front
  'xdotool', // typing an answer into it
  'fonts-dejavu-core', // Latin and Arabic outside the bundled fonts
  'fonts-droid-fallback', // the names of Chinese and Japanese
  'fonts-lohit-deva', // the name of Hindi
];

const PACKAGES_TO_TEST = [
  'xvfb', // a display for each test
  'openbox', // its window manager
  'xclip', // its clipboard
  'xterm', // a terminal for coding jobs
  'x11-utils', // its windows: where they are
  'imagemagick', // pictures of the whole display
  'libxml2-utils', // the toasts of reminders, and timelines for editors: reading them as others would
  'luajit', // runs the script that builds an edit in DaVinci Resolve
  'procps', // a program's children
  'dbus-daemon', // a session for a keyring
  'gnome-keyring', // the keyring, which a test locks and unlocks
  'zip', // skill packages, as people make them
  'ffmpeg', // recordings: making and judging them
  'opus-tools', // voice notes: whether their files are sound
  'pulseaudio', // loudspeakers and a microphone for each test
  'pulseaudio-utils', // playing into them
  'flite', // speech for the microphone
  'pocketsphinx', // a recogniser for it
  'pocketsphinx-en-us', // its model
  'mono-mcs', // compiles the Windows helper's C#
  'libmono-accessibility4.0-cil', // a library that this C# uses
  'qpdf', // PDF files: judging and rewriting them
  'poppler-utils', // the text and pages of a PDF
  'unzip', // judges the archives that we write
  'python3', // judges the forms that we upload
  'python3-docx', // reads the Word files that we write
  'python3-pil', // makes pictures for them
  'python3-openpyxl', // reads the workbooks that we write, and makes some for us to change
  'libreoffice-writer-nogui', // opens the Word files that we write
  'libreoffice-calc-nogui', // calculates the formulas that we write
  'sqlite3', // checks the backup of the index
  'binutils', // what the libraries of the Windows package import
  'tesseract-ocr', // finds words on a picture, as Windows would
];

const ROOT = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '..');
const MODULES = path.join(ROOT, 'node_modules');
const INSTALLED_LOCK = path.join(MODULES, '.installed-lock');
const GOES_ON_MS = 10_000;
const REPLACED_NODE = path.join(ROOT, '.cache/replaced-node');

/** npm says nothing for minutes, so this says how long it has been at it. */
async function run(program, args, options = {}) {
  console.log(`> ${[program, ...args].join(' ')}`);
  const startedAt = Date.now();
  const sayItGoesOn = () => console.log(`  still at it, ${Math.round((Date.now() - startedAt) / 1000)} s`);
  const timer = setInterval(sayItGoesOn, GOES_ON_MS);
  const failure = await new Promise((resolve) => {
    spawn(program, args, { cwd: ROOT, stdio: 'inherit', ...options })
      .on('error', ({ message }) => resolve(`: ${message}`))
      .on('close', (status) => resolve(status === 0 ? null : '.'));
  });
  clearInterval(timer);
  if (failure === null) return;
  console.error(`${program} failed${failure}`);
  process.exit(1);
}

/**
 * `npm start` runs this on the Node in node_modules. Windows does not delete a program that runs, so `npm ci` would stop
 * half-way; but it lets one be moved.
 */
function moveOwnNodeAway() {
  if (process.platform !== 'win32' || !process.execPath.startsWith(MODULES + path.sep)) return;
  mkdirSync(REPLACED_NODE, { recursive: true });
  renameSync(process.execPath, path.join(REPLACED_NODE, `${process.pid}.exe`));
}

function forgetReplacedNode() {
  try {
    rmSync(REPLACED_NODE, { recursive: true, force: true });
  } catch {
    // It still runs, and goes next time.
  }
}

async function installNpmPackages() {
  // A linked folder belongs to another checkout, and `npm ci` would empty it.
  if (lstatSync(MODULES, { throwIfNoEntry: false })?.isSymbolicLink()) return;
  const lock = createHash('sha256')
    .update(readFileSync(path.join(ROOT, 'package-lock.json')))
    .digest('hex');
  if (existsSync(INSTALLED_LOCK) && readFileSync(INSTALLED_LOCK, 'utf8') === lock) return;
  console.log('Installing the packages. This happens once, and takes minutes.');
  moveOwnNodeAway();
  // npm would warn of each package that wants a newer Node than the system's. They run on our own.
  // As one line: Windows starts npm only through its shell, and Node warns of arguments that go there.
  await run('npm ci --include=dev --loglevel=error', [], {
    shell: true,
    // An older npm runs every install script, and this one would fetch GPU libraries that we do not use.
    env: { ...process.env, ONNXRUNTIME_NODE_INSTALL: 'skip' },
  });
  writeFileSync(INSTALLED_LOCK, lock);
}

/** Nothing is missing on a system without dpkg: there the program itself says what it cannot find. */
function missingDebianPackages(wanted) {
  const listing = spawnSync('dpkg-query', ['-W', '-f=${db:Status-Status} ${Package} ${Provides}\n'], {
    encoding: 'utf8',
  });
  if (listing.status !== 0) return [];
  const installed = listing.stdout.split('\n').filter((line) => line.startsWith('installed '));
  const present = new Set(installed.flatMap((line) => line.split(/[ ,]+/)));
  return wanted.filter(
    (name) => !present.has(name) && !(name === 'chromium' && process.env.DORVANE_CHROMIUM),
  );
}

async function installDebianPackages(wanted) {
  const missing = missingDebianPackages(wanted);
  if (missing.length === 0) return;
  const install = ['install', '-y', '--no-install-recommends', ...missing];
  if (process.getuid() !== 0) {
    console.warn(
      `Some system packages are missing. To install them, run:\n\n  sudo apt-get ${install.join(' ')}\n`,
    );
    return;
  }
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  await run('apt-get', ['update', '-qq'], { env });
  await run('apt-get', install, { env });
}

console.log('Getting Dorvane ready…');
forgetReplacedNode();
await installNpmPackages();
await installDebianPackages(
  process.argv.includes('--tests') ? [...PACKAGES_TO_RUN, ...PACKAGES_TO_TEST] : PACKAGES_TO_RUN,
);

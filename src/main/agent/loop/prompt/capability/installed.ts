// Common jobs that no installed application covers, and the way to do each regardless.
import { isWindows } from '../../../../core/machine/os.ts';
import { appIndex } from '../../../tools/surfaces/desktop-links.ts';
import { SITES } from '../../../../../shared/connections/sites.ts';

const APPS_NAMED = 2;

interface Job {
  job: string;
  /** Found anywhere in an application's name or process. */
  apps: RegExp;
  web: string;
  /** In place of `web` on a system that is not Windows. */
  elsewhere?: string;
}

const JOBS: readonly Job[] = [
  {
    job: 'edit or sign a PDF',
    apps: /acrobat|foxit|nitro|pdf.?xchange|sejda|pdfsam/i,
    web: `Open it in Google Drive (${SITES.drive}), which converts a PDF into an editable Doc`,
  },
  {
    job: 'read a PDF',
    apps: /acrobat|foxit|nitro|edge|chrome|firefox/i,
    web: "files.read and files.outline read a PDF's text directly, with nothing open at all — do that first",
  },
  {
    job: 'write or edit a document',
    apps: /winword|microsoft word|libreoffice|wps|onlyoffice|pages/i,
    web: `Use Google Docs — ${SITES.newDoc} opens a blank one`,
  },
  {
    job: 'work with a spreadsheet',
    apps: /excel|libreoffice|wps|onlyoffice|numbers/i,
    web: `Use Google Sheets — ${SITES.newSheet} opens a blank one`,
  },
  {
    job: 'make a slide deck',
    apps: /powerpnt|powerpoint|libreoffice|wps|keynote/i,
    web: `Use Google Slides — ${SITES.newSlides} opens a blank one`,
  },
  {
    job: 'edit an image',
    apps: /photoshop|gimp|affinity|paint\.net|krita|pixelmator|photos/i,
    web: `Use Photopea (${SITES.photopea}), which opens Photoshop files in the browser`,
  },
  {
    job: 'edit video',
    apps: /premiere|davinci|resolve|vegas|shotcut|kdenlive|clipchamp|filmora/i,
    web: `Use Clipchamp (${SITES.clipchamp}), which is free and runs in the browser`,
  },
  {
    job: 'compress or extract an archive',
    apps: /7-?zip|winrar|winzip|peazip/i,
    web: 'Windows Explorer can extract a .zip on its own; for anything else, shell.run with tar, which ships with Windows',
    elsewhere: 'shell.run with unzip or tar, which almost every Linux has',
  },
];

/** The names of the installed applications that match, as they were last gathered. */
export function installedMatching(pattern: RegExp): string[] {
  const apps: readonly { name: string; process?: string }[] = appIndex.current?.cachedApps() ?? [];
  return apps
    .filter((app) => pattern.test(app.name) || pattern.test(app.process ?? ''))
    .map(({ name }) => name);
}

function capabilities(): { job: string; local: string[]; web: string }[] {
  return JOBS.map(({ job, apps, web, elsewhere = web }) => ({
    job,
    local: installedMatching(apps).slice(0, APPS_NAMED),
    web: isWindows() ? web : elsewhere,
  }));
}

export function missingJobsBlock(): string {
  const missing = capabilities().filter(({ local }) => local.length === 0);
  if (missing.length === 0) return '';
  return [
    'This machine does NOT have an application for the following. Do not plan around one, do not suggest',
    'installing one, and do not report the task as impossible — take the route given and say which you took:',
    ...missing.map(({ job, web }) => `- To ${job}: nothing installed. ${web}.`),
  ].join('\n');
}

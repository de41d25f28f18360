// What can be told of the installed applications: which of them match, and the way to do a job that none of them covers.
import { phrases } from '../../../../../shared/agent/safety/phrases.ts';
import { SITES } from '../../../../../shared/connections/sites.ts';
import { appIndex } from '../../../tools/surfaces/desktop-links.ts';

interface Job {
  /** What is missing, for "There is no … on this computer". */
  program: string;
  /** The requests that it is told to. */
  words: RegExp;
  /** Found anywhere in an application's name or process. */
  apps: RegExp;
  instead: string;
}

/** These cover documents, sheets and slides alike. */
const OFFICES = String.raw`\boffice\b|microsoft 365|libreoffice|wps|onlyoffice`;

const JOBS: readonly Job[] = [
  {
    program: 'word processor',
    words: phrases(['word|documents?|letters?|reports?|docx'], ['وورد|مستند|خطاب|تقرير']),
    apps: new RegExp(String.raw`\bword\b|winword|${OFFICES}`, 'i'),
    instead: 'doc.write makes Word files and PDFs',
  },
  {
    program: 'spreadsheet program',
    words: phrases(['excel|spreadsheets?|workbooks?|xlsx'], ['[إا]كسل|[إا]كسيل|جدول']),
    apps: new RegExp(String.raw`excel|${OFFICES}`, 'i'),
    instead: 'sheet.create makes workbooks, and sheet.edit changes them',
  },
  {
    program: 'program for presentations',
    words: phrases(['power ?point|slides?|slide ?decks?|presentations?|pptx'], ['باوربوينت|عرض تقديمي|سلايد']),
    apps: new RegExp(String.raw`power ?point|powerpnt|${OFFICES}`, 'i'),
    instead: `Google Slides does it in their browser (${SITES.newSlides}). No tool makes a .pptx, but doc.write makes a PDF with a page for each slide`,
  },
  {
    program: 'image editor',
    words: phrases(['photoshop|gimp|(?:edit|retouch) .{0,30}(?:photos?|pictures?|images?)'], ['فوتوشوب']),
    apps: /photoshop|gimp|affinity|paint|krita|pixelmator|photos/i,
    instead: `Photopea does it in their browser (${SITES.photopea})`,
  },
];

const installedApps = (): readonly { name: string; process?: string }[] =>
  appIndex.current?.cachedApps() ?? [];

/** The names of the installed applications that match, as they were last gathered. */
export function installedMatching(pattern: RegExp): string[] {
  return installedApps()
    .filter((app) => pattern.test(app.name) || pattern.test(app.process ?? ''))
    .map(({ name }) => name);
}

/** For a request that may want such a program. Says nothing while the installed ones are not known. */
export function missingProgramsBlock(task: string): string {
  if (installedApps().length === 0) return '';
  return JOBS.filter(({ words, apps }) => words.test(task) && installedMatching(apps).length === 0)
    .map(({ program, instead }) => `There is no ${program} on this computer: ${instead}.`)
    .join('\n');
}

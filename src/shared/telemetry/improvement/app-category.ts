// The kind of program that a process is. Its name never leaves.
import { asTrimmed } from '../../basics/records.ts';
import { programKind } from '../../focus/programs.ts';
import type { ValueOf } from './schema.ts';

/** Beside what `programKind` knows. Each row is a pattern for the whole name. */
const APP_TABLE: readonly (readonly [ValueOf<'appCat'>, RegExp])[] = [
  ['dorvane', /^dorvane/],
  ['code_editor', /^(?:[gn]?vim|emacs|xcode|android studio)$/],
  ['meeting', /^(?:zoom|teams|ms-teams|webex|skype)$/],
  ['spreadsheet', /^(?:excel|numbers|et|scalc)$/],
  ['slides', /^(?:powerpnt|keynote|wpp|simpress)$/],
  ['office_docs', /^(?:winword|word|wps|soffice|swriter|pages|acrobat|acrord32|foxitpdfreader|libreoffice)$/],
  ['notes', /^(?:onenote|notion|obsidian|evernote|notepad|logseq|joplin|bear|craft|anytype|typora)$/],
  ['design', /^(?:figma|photoshop|illustrator|canva|blender|gimp|inkscape|sketch|afterfx|resolve|capcut)$/],
  ['design', /^(?:affinity|premiere|davinci)/],
  ['files', /^(?:finder|totalcmd\d*|dopus|files)$/],
];

export function appCategory(process: unknown): ValueOf<'appCat'> {
  const given = asTrimmed(process).toLowerCase();
  if (!given) return 'unknown';
  const name =
    given
      .replace(/\.(?:exe|app)$/, '')
      .split(/[\\/]/)
      .at(-1) ?? '';
  const kind = programKind(name);
  return (
    APP_TABLE.find(([, names]) => names.test(name))?.[0] ??
    (kind === 'code' ? 'code_editor' : kind) ??
    'other'
  );
}

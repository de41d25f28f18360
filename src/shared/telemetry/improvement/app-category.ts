// The kind of program that a process is. Its name never leaves.
import { asTrimmed } from '../../basics/records.ts';
import type { ValueOf } from './schema.ts';

/** Each row is a pattern for the whole name. */
const APP_TABLE: readonly (readonly [ValueOf<'appCat'>, RegExp])[] = [
  ['dorvane', /^dorvane/],
  ['browser', /^(?:chrome|msedge|firefox|brave|opera|arc|vivaldi|safari|iexplore|chromium|zen)$/],
  [
    'code_editor',
    /^(?:code|code - insiders|cursor|windsurf|sublime_text|notepad\+\+|devenv|zed|[gn]?vim|emacs)$/,
  ],
  ['code_editor', /^(?:idea|pycharm|webstorm|rider|goland|clion|phpstorm)\d*$/],
  ['code_editor', /^(?:android studio|studio64|xcode|trae|kiro)$/],
  ['terminal', /^(?:windowsterminal|wt|cmd|powershell|pwsh|conhost|mintty|bash)$/],
  ['terminal', /^(?:alacritty|wezterm|wezterm-gui|iterm2|terminal|kitty|hyper|warp)$/],
  ['meeting', /^(?:zoom|teams|ms-teams|webex|skype)$/],
  ['chat', /^(?:slack|discord|telegram|whatsapp|signal|messenger|wechat|line|viber|element)$/],
  ['email', /^(?:outlook|olk|thunderbird|mail|hxoutlook|spark|mailbird|em client)$/],
  ['spreadsheet', /^(?:excel|numbers|et|scalc)$/],
  ['slides', /^(?:powerpnt|keynote|wpp|simpress)$/],
  ['office_docs', /^(?:winword|word|wps|soffice|swriter|pages|acrobat|acrord32|foxitpdfreader|libreoffice)$/],
  ['notes', /^(?:onenote|notion|obsidian|evernote|notepad|logseq|joplin|bear|craft|anytype|typora)$/],
  ['design', /^(?:figma|photoshop|illustrator|canva|blender|gimp|inkscape|sketch|afterfx|resolve|capcut)$/],
  ['design', /^(?:affinity|premiere|davinci)/],
  ['files', /^(?:explorer|finder|totalcmd\d*|dopus|files)$/],
];

export function appCategory(process: unknown): ValueOf<'appCat'> {
  const given = asTrimmed(process).toLowerCase();
  if (!given) return 'unknown';
  const name =
    given
      .replace(/\.(?:exe|app)$/, '')
      .split(/[\\/]/)
      .at(-1) ?? '';
  return APP_TABLE.find(([, names]) => names.test(name))?.[0] ?? 'other';
}

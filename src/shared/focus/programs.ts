// What kind of program a process is, by its name.
import { wordSet } from '../text/word-sets.ts';

/** VS Code, and the editors that are made from it. */
const VS_CODE = wordSet('code cursor windsurf vscodium codium trae kiro void');

export const PROGRAMS = {
  browser: wordSet(
    'chrome msedge firefox brave opera vivaldi chromium arc zen librewolf comet dia ucbrowser safari iexplore',
  ),
  code: VS_CODE.union(
    wordSet(
      `zed fleet devenv sublime_text notepad++ idea64 pycharm64 webstorm64 rider64 goland64 phpstorm64 clion64 rubymine64
       studio64`,
    ),
  ),
  terminal: wordSet(
    `windowsterminal wt openconsole conhost cmd powershell pwsh mintty bash alacritty wezterm kitty tabby hyper warp terminal
     iterm2 konsole xterm`,
  ),
  chat: wordSet(
    'whatsapp telegram slack discord teams msteams signal zoom messenger wechat line viber element',
  ),
  email: wordSet(
    'outlook olk hxoutlook thunderbird mailclient mailspring mailbird spark mail evolution geary kmail',
  ),
  notes: wordSet('notion obsidian onenote evernote logseq bear typora winword'),
  files: wordSet('explorer nautilus dolphin nemo thunar pcmanfm'),
};

export type ProgramKind = keyof typeof PROGRAMS;
const KINDS = [
  'browser',
  'code',
  'terminal',
  'chat',
  'email',
  'notes',
  'files',
] as const satisfies ProgramKind[];

/** "google-chrome", "Code - Insiders" and "WhatsApp.Root" */
function isAmong(programs: ReadonlySet<string>, process: string): boolean {
  const parts = process
    .trim()
    .toLowerCase()
    .split(/\s*[-.]\s*/);
  return parts.some((part) => programs.has(part));
}

export function programKind(process: string): ProgramKind | undefined {
  return KINDS.find((kind) => isAmong(PROGRAMS[kind], process));
}

export function isBrowser(process: string): boolean {
  return programKind(process) === 'browser';
}

export function hasVsCodeKeys(process: string): boolean {
  return isAmong(VS_CODE, process);
}

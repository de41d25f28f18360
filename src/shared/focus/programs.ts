// Which programs are browsers, code editors and terminals, by the names of their processes.
import { wordSet } from '../text/word-sets.ts';

export const BROWSERS = wordSet(
  'chrome msedge firefox brave opera vivaldi chromium arc zen librewolf comet dia ucbrowser safari iexplore',
);
/** VS Code, and the editors that are made from it. */
const VS_CODE = new Set([
  'code - insiders',
  ...wordSet('code cursor windsurf vscodium codium trae kiro void'),
]);
const CODE_EDITORS = VS_CODE.union(
  wordSet(
    `zed fleet devenv sublime_text notepad++ idea64 pycharm64 webstorm64 rider64 goland64 phpstorm64 clion64 rubymine64
     studio64`,
  ),
);
export const TERMINALS = wordSet(
  `windowsterminal wt openconsole conhost cmd powershell pwsh mintty git-bash bash alacritty wezterm wezterm-gui kitty tabby
   hyper warp terminal iterm2 gnome-terminal-server konsole xterm xfce4-terminal`,
);

/** "chrome" for "Chrome.exe" */
function nameOf(process: string): string {
  return process
    .trim()
    .toLowerCase()
    .replace(/\.exe$/, '');
}

/** On Linux the name can have more words: "google-chrome", "brave-browser". */
export function isBrowser(process: string): boolean {
  return nameOf(process)
    .split('-')
    .some((part) => BROWSERS.has(part));
}

export function isCodeEditor(process: string): boolean {
  return CODE_EDITORS.has(nameOf(process));
}

export function hasVsCodeKeys(process: string): boolean {
  return VS_CODE.has(nameOf(process));
}

export function isTerminal(process: string): boolean {
  return TERMINALS.has(nameOf(process));
}

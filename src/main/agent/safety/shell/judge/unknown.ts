// What a card has to say of a program that does not keep to its line in the table, or has none; and whether a reader may find that
// it only looks.
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { mayBeShown } from '../../../../core/files/guard.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { placeOf } from '../../place-names.ts';
import { mayLookAt, maySearch, withHome } from '../may-look.ts';
import { LOOKERS } from '../table/everywhere.ts';
import { type Call, isTold, type Place, plainWord, type Word } from '../words.ts';
import { pathsOf } from './effects.ts';
import { SCRIPTS } from './scripts.ts';

/** "/s server", "/node:server" */
const OF_OTHER_COMPUTER = /:\/\/|^\/(?:s|node)(?:$|:)/i;

/** Whether a program is given another computer, or what may not be shown. */
function isKept({ unknown, secret, text, list, found }: Word, place: Place): boolean {
  if (list) return list.some((each) => isKept(each, place));
  if (found) return !maySearch(found, place);
  return secret === true || (!unknown && (OF_OTHER_COMPUTER.test(text) || !mayLookAt({ text }, place)));
}

const SCRIPT = /\.(?:ps1|pyw?|[cm]?[jt]s|rb|pl|php|(?:ba|z)?sh|lua|r|jl)$/i;
const RUNS_SCRIPTS =
  /^(?:python3?|py|node|deno|bun|ruby|perl|php|(?:ba|z|da)?sh|lua|rscript|julia|powershell|pwsh)$/;
/** What follows is code, or the name of something that came with the program. */
const TAKES_CODE = /^-(?:[cemrp]|eval|print|command|enc\w*|)$/i;

/** What they run is named by their words, or stands elsewhere: git has it from the repository, too. */
const RUNS_MORE =
  /^(?:git|make|npm|npx|bunx|uvx|ssh|eval|source|\.|iex|invoke-expression|sudo|doas|su|pkexec|runas|command|env|time|timeout|nice|nohup|stdbuf|setsid|watch|script|flock|parallel|ionice|taskset|strace|busybox|systemd-run|xvfb-run)$/;
/** A program is told so by its own command, a question to a database or, in PowerShell, its name: "gh pr list", "/query". */
const SAYS_IT_LOOKS =
  /^(?:--?|[/.])?(?:get|find|show|list|ls|status|query|describe|inspect|info|view|select|tables|devices|is|search|version|help)(?=$|[-\s])[^;]*$/i;
/** Such words, anywhere, say that it may change something, or show a password. */
const SAY_OTHERWISE = wordSet(`
  set add new create make write save install uninstall update upgrade remove rm del delete des destroy drop purge prune clean clear
  reset kill stop start restart reload enable disable edit apply push send upload publish deploy run exec eval move mv copy cp rename
  import export restore format erase wipe scrub burn flush login logout sync fix force mount umount unmount lock unlock allow deny
  grant revoke connect disconnect register unregister o out output outfile report load readfile writefile env
  pass token tokens key keys keyring vault wallet auth`);
const saysOtherwise = (text: string) =>
  /password|credential|secret/i.test(text) ||
  text
    .toLowerCase()
    .split(/[^a-z]+/)
    .some((word) => SAY_OTHERWISE.has(word));

/** In front of the name of a site, more can be told to whoever answers for it. */
const CARRIES_MORE = /^(?!www\.|[\d.]+$)(?:[\w-]+\.){2,}[\w-]+$/;

/** What a script opens stands between its quotes. */
const opensKept = (script: string, { folder }: Place) =>
  script
    .split(/["']/)
    .map((text) => resolve(folder, withHome(text)))
    .some((path) => existsSync(path) && !mayBeShown(path));

/** Whether the most that a strange command could do, by its shape, is to look. Only of such a one may a reader say that it does. */
function mayLook({ name, words, place }: Call, isScript: boolean): boolean {
  if (RUNS_MORE.test(name) || !words.every(isTold) || words.some((word) => isKept(word, place))) return false;
  if (isScript) {
    const [option, { text: script } = { text: '' }] = words;
    const isPython = /^(?:python3?|py)$/.test(name) && option?.text === '-c';
    return isPython && SCRIPTS.python(script) && !opensKept(script, place);
  }
  const isThere = ({ text }: Word) => existsSync(resolve(place.folder, withHome(text)));
  if (LOOKERS.has(name)) return words.every((word) => !CARRIES_MORE.test(word.text) || isThere(word));
  if (saysOtherwise(name) || words.some((word) => saysOtherwise(word.text) && !isThere(word))) return false;
  const says = words
    .filter(({ text }, at) => at === 0 || !/^[-/]/.test(text))
    .slice(0, 5)
    .some(({ text }) => SAYS_IT_LOOKS.test(text));
  return says || (name.includes('-') && SAYS_IT_LOOKS.test(name));
}

/** Of a program that nothing is known of, or whose line does not hold. The card names the script that it is given, or the program itself. */
export function noteUnknown(call: Call, isKnown: boolean): void {
  const { name, words, place, acts } = call;
  const isByPath = /[\\/]/.test(name);
  const isScript = isByPath || RUNS_SCRIPTS.test(name);
  const script = isByPath ? plainWord(name) : (words.find(({ text }) => SCRIPT.test(text)) ?? words[0]);
  const isCode = !isByPath && words.some(({ text }) => TAKES_CODE.test(text));
  const [path, ...others] =
    (isScript && !isCode && script && !script.text.startsWith('-') && pathsOf(script, place)) || [];
  if (path && others.length === 0) acts.note({ kind: 'unknown', what: name, program: placeOf(path), path });
  else
    acts.note({
      kind: 'unknown',
      what: name,
      ...(!isScript && /^[\w.+-]+$/.test(name) && { program: name }),
      ...(!isKnown && mayLook(call, isScript) && { isReadable: true as const }),
    });
}

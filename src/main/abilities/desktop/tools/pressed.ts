// What a key or a click of the agent's would press, so that the approval rules can go by its name.
import { accessGivenBy } from '../../../../shared/agent/safety/consent-page.ts';
import { riskyWordsIn } from '../../../../shared/agent/safety/outward-names.ts';
import { appFromWords, CHAT_APPS } from '../../../../shared/agent/safety/send-labels.ts';
import type { Press } from '../../../../shared/agent/tool-facts.ts';
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { platform } from '../../../../platform/current.ts';
import { pageLink } from '../../../agent/loop/links.ts';
import { pressedInPage } from '../../../agent/loop/pressed-in-page.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import { getPointerTarget, getUiTree, type PointerTarget } from '../../../core/win32/controls.ts';
import { getFocusContext, getForegroundWindow } from '../../../core/win32/focus.ts';
import { BROWSERS } from '../apps/browsers.ts';
import { bareProcess, processAliases } from '../apps/names.ts';
import { matchesApp } from '../input/typing-target.ts';
import { physicalToDip } from '../pointer/coordinates.ts';
import type { MouseButton } from '../pointer/input-words.ts';

/** Enter there runs what has been typed. */
const RUNS_WHAT_IS_TYPED = wordSet(`
  cmd powershell pwsh windowsterminal conhost openconsole searchhost searchapp searchui startmenuexperiencehost
  powertoys.powerlauncher gnome-terminal-server konsole xterm xfce4-terminal kitty alacritty krunner ulauncher rofi`);
/** What an editor calls the field of the terminal in it, in the languages that people dictate in. */
const TERMINAL_FIELD = /terminal|طرفي|终端|ターミナル|टर्मिनल/i;
/** With Ctrl or Shift, a terminal takes these for Enter too, or pastes lines that run at once. */
const ENTERS_IN_TERMINAL = wordSet('m j o v insert');
/** The helper does not run there. */
const OTHER_BROWSERS = wordSet('firefox chromium librewolf zen');
const MAIL_PROGRAMS = wordSet('outlook olk hxoutlook thunderbird evolution geary kmail');
/** What is typed there is text. Elsewhere a line break can send it, or run it. */
const EDITORS = wordSet('notepad wordpad gedit gnome-text-editor kate mousepad');
const FILE_MANAGERS = wordSet('explorer nautilus dolphin nemo thunar pcmanfm');
/** Windows' own dialogs, that for "Run" among them. */
const DIALOG = '#32770';
/** The name under which such a press stands on the card. */
const RUNS = 'Run';
const OPENS_MENU = 'menu';

const CAN_BE_PRESSED =
  /^(?:button|hyperlink|menuitem|listitem|treeitem|tabitem|checkbox|radiobutton|splitbutton|combobox|dataitem)$/i;
/** A script can lie behind any other control. */
const ONLY_LOOKS = /^(?:hyperlink|tabitem)$/i;
const CAN_BE_TYPED_IN = /^(?:edit|document)$/i;
/** In a file manager these open files, whose names may leave out that they are programs. */
const OPENS_FILE = /^(?:listitem|dataitem|menuitem)$/i;

interface Chord {
  key: string;
  modifiers: string[];
}

/** "enter+" is Enter. */
function chordIn(combo: string): Chord {
  const parts = combo
    .toLowerCase()
    .split('+')
    .map((part) => part.trim());
  const named = parts.filter(Boolean);
  return { key: named.at(-1) ?? '', modifiers: named.slice(0, -1) };
}

async function focusedValue(): Promise<string> {
  const tree = await getUiTree();
  const elements = tree.error === undefined ? tree.elements : [];
  return elements.find(({ focused }) => focused)?.value ?? '';
}

/** Set where the window in front runs what is typed into it: a terminal, the search of the Start menu, "Run". */
async function pressThatRuns(process: string): Promise<Press | null> {
  const isRunDialog = process === 'explorer' && (await getFocusContext())?.windowClass === DIALOG;
  if (!isRunDialog && !RUNS_WHAT_IS_TYPED.has(process)) return null;
  return { label: RUNS, typed: await focusedValue() };
}

async function enterInEditor(): Promise<Press | null> {
  const focus = await getFocusContext();
  return focus && TERMINAL_FIELD.test(focus.fieldName) ? { label: RUNS, typed: await focusedValue() } : null;
}

/** Enter there opens what is selected, and the address bar also runs commands. */
async function enterInFiles(app: string): Promise<Press | null> {
  if (!FILE_MANAGERS.has(app)) return null;
  const focus = await getFocusContext();
  const isFile = focus !== null && OPENS_FILE.test(focus.controlType);
  if (isFile) return { label: RUNS, typed: focus.fieldName };
  return focus && CAN_BE_TYPED_IN.test(focus.controlType)
    ? { label: RUNS, typed: await focusedValue() }
    : null;
}

const PROGRAMS = [
  BROWSERS,
  OTHER_BROWSERS,
  MAIL_PROGRAMS,
  FILE_MANAGERS,
  RUNS_WHAT_IS_TYPED,
  EDITORS,
].flatMap((names) => [...names]);

/** The process of the program that gets a key, which the model may name as people do: "File Explorer", "Microsoft Edge". */
async function processNamed(name: string): Promise<string> {
  const front = await getForegroundWindow();
  if (front && matchesApp(front, name)) return bareProcess(front.process);
  const [alias = name] = processAliases(name);
  const plain = bareProcess(alias);
  const last = plain.split(/[\s-]+/).at(-1) ?? '';
  const known = PROGRAMS.includes(plain) ? plain : PROGRAMS.find((program) => program.endsWith(last));
  return (last && known) || plain;
}

const frontProcess = async () => bareProcess((await getForegroundWindow())?.process ?? '');

/** The chat that a browser shows whose pages cannot be asked, by the title of its window. */
async function chatInTitle(app: string): Promise<boolean> {
  const front = await getForegroundWindow();
  return (
    bareProcess(front?.process ?? '') === app && CHAT_APPS.has(appFromWords(front?.title ?? '')?.id ?? '')
  );
}

/** What a key does in the app that it goes to. */
export async function pressedByKey(args: UnknownRecord): Promise<Press | null> {
  const { key, modifiers } = chordIn(str(args.combo));
  const app = await processNamed(str(args.app));
  if (/^del(?:ete)?$/.test(key)) return FILE_MANAGERS.has(app) ? { label: 'Delete' } : null;
  if (MAIL_PROGRAMS.has(app) && key === 's' && modifiers.includes('alt')) return { label: 'Send' };
  const isEnter = /^(?:enter|return)$/.test(key);
  if (isEnter || (modifiers.length > 0 && ENTERS_IN_TERMINAL.has(key))) {
    const runs = (await pressThatRuns(app)) ?? (await enterInEditor());
    if (runs) return isEnter ? runs : { ...runs, typed: await platform().clipboard.readText() };
  }
  const asksPage = BROWSERS.includes(app) && browserLink.current?.isBrowserConnected();
  const isAccessKey = key.length === 1 && modifiers.includes('alt');
  if (isAccessKey && asksPage) return pressedInPage({ key: `alt+${key}` }, { enter: true });
  if (!isEnter && key !== 'space') return null;
  const opened = isEnter && (await enterInFiles(app));
  if (opened) return opened;
  // In a text it begins a new line, but a button that has the focus is pressed all the same.
  const shift = modifiers.includes('shift') ? 'shift+' : '';
  const writesMail = MAIL_PROGRAMS.has(app) || isBrowser(app);
  // A mail is no form whose button could tell.
  if (writesMail && isEnter && modifiers.some((modifier) => /^(?:ctrl|control)$/.test(modifier)))
    return { label: 'Send' };
  if (asksPage) return pressedInPage({ key: `${shift}${isEnter ? 'enter' : 'space'}` }, { enter: true });
  const sends = isEnter && !shift;
  if (sends && isBrowser(app) && (await chatInTitle(app))) return { label: 'Send' };
  if (sends && CHAT_APPS.has(appFromWords(app)?.id ?? '')) return { label: 'Send' };
  const focus = await getFocusContext();
  const isButton = focus && bareProcess(focus.process) === app && CAN_BE_PRESSED.test(focus.controlType);
  return isButton && focus.fieldName ? { label: focus.fieldName } : null;
}

/** For a control of the window in front, which may be a file, or stand in the dialog that runs what is typed. */
export async function pressedInWindow({ ref }: UnknownRecord): Promise<Press | null> {
  const process = await frontProcess();
  const runs = await pressThatRuns(process);
  if (runs || !FILE_MANAGERS.has(process)) return runs;
  const tree = await getUiTree();
  const pressed = tree.error === undefined && tree.elements.find((element) => element.ref === Number(ref));
  return pressed && OPENS_FILE.test(pressed.role) ? { label: RUNS, typed: pressed.name } : null;
}

interface Under extends Pick<PointerTarget, 'process' | 'window' | 'chain'> {
  inMenu?: boolean;
}

/** Where no program tells of its controls, the desktop still knows the window. */
async function whatLiesAt(point: Point): Promise<Under | null> {
  const told = await getPointerTarget(point).catch(() => null);
  if (told) return told;
  const there = await platform()
    .screen.windowAt?.(physicalToDip(point))
    .catch(() => null);
  return there ? { process: there.app, window: there.title, inMenu: there.inMenu, chain: [] } : null;
}

/** On Linux its name can have more words: "google-chrome", "brave-browser". */
const isBrowser = (app: string) =>
  app.split('-').some((part) => BROWSERS.includes(part) || OTHER_BROWSERS.has(part));

/** What others have written stands there, or what is pressed reaches them or runs. */
function asksEachTime(app: string, window: string): boolean {
  return (
    isBrowser(app) ||
    [MAIL_PROGRAMS, FILE_MANAGERS, RUNS_WHAT_IS_TYPED].some((programs) => programs.has(app)) ||
    CHAT_APPS.has(appFromWords(`${app} ${window}`)?.id ?? '')
  );
}

/** A press on a picture, or in a program that names nothing. */
function unnamedPress({ process, window, inMenu = false }: Under, button: MouseButton | null): Press {
  const app = bareProcess(process);
  // Nothing that a page shows gets into a browser's own menu.
  if (button === 'right' || (inMenu && isBrowser(app))) return { label: OPENS_MENU, window };
  return { label: '', window, ...(window && !asksEachTime(app, window) && { leave: `${app}: ${window}` }) };
}

export const isEditor = (app: string) => EDITORS.has(bareProcess(app));

/** A line break is Enter, which in the field of a dialog presses its button. Some editors do not tell what their text is. */
function mayPress({ windowClass, controlType }: Partial<FocusContext>, app: string): boolean {
  return isEditor(app) ? windowClass === DIALOG : !/^document$/i.test(controlType ?? '');
}

/** The window that gets what is typed. Null where more may come of it than text that can be taken out again. */
export async function typedInto({ text, app: named }: UnknownRecord): Promise<Press | null> {
  const front = await getForegroundWindow();
  const isInFront = front !== null && matchesApp(front, str(named));
  const [app, window] = isInFront ? [front.process, front.title] : [str(named), str(named)];
  if (!app || asksEachTime(bareProcess(app), window)) return null;
  const focus = isInFront ? await getFocusContext() : null;
  if (/[\r\n]/.test(str(text)) && isInFront && mayPress(focus ?? {}, app)) return null;
  if (TERMINAL_FIELD.test(focus?.fieldName ?? '')) return null;
  return { label: '', window, leave: `${bareProcess(app)}: ${window}` };
}

/** Of the page that lies there. Browsers give it as their document's value, which may be too far up to be told. */
async function addressUnder({ process, chain }: Under): Promise<string> {
  if (!isBrowser(bareProcess(process))) return '';
  const page = chain.find(({ role }) => /^document$/i.test(role));
  if (page?.value || !browserLink.current?.isBrowserConnected()) return page?.value ?? '';
  const current = await pageLink.current?.browserCommand('tabs.current');
  return str(asRecord(current?.result).url);
}

/** What lies at a point of the desktop. */
export async function pressedAt(
  point: Point | null,
  { isDouble = false, button = 'left' }: { isDouble?: boolean; button?: MouseButton | null } = {},
): Promise<Press | null> {
  const under = point && (await whatLiesAt(point));
  if (!under) return null;
  // There the other buttons paste.
  if ((button !== 'left' || under.inMenu) && RUNS_WHAT_IS_TYPED.has(bareProcess(under.process)))
    return { label: RUNS, typed: await platform().clipboard.readText() };
  const found = under.chain.find(({ role }) => CAN_BE_PRESSED.test(role) || CAN_BE_TYPED_IN.test(role));
  if (!found) return unnamedPress(under, button);
  // A whole page is one document to Windows, and says nothing of what is drawn in it.
  if (/^document$/i.test(found.role) && isBrowser(bareProcess(under.process)))
    return unnamedPress(under, button);
  const name = found.name || under.chain.find((control) => control.name)?.name;
  // One click selects a file, but works a menu.
  const isOpened = OPENS_FILE.test(found.role) && (isDouble || /^menuitem$/i.test(found.role));
  if (isOpened && FILE_MANAGERS.has(bareProcess(under.process))) return { label: RUNS, typed: name };
  const runs = CAN_BE_PRESSED.test(found.role) ? await pressThatRuns(bareProcess(under.process)) : null;
  if (runs) return runs;
  if (!name && !CAN_BE_TYPED_IN.test(found.role)) return unnamedPress(under, button);
  const label = name || found.role;
  return {
    label,
    ...(ONLY_LOOKS.test(found.role) && { does: 'looks' }),
    ...(CAN_BE_PRESSED.test(found.role) && accessGivenBy(label, await addressUnder(under))),
  };
}

/** Nothing is pressed unseen: where nobody can tell what it would be, the person is asked. */
export const asksUnlessHarmless = (args: UnknownRecord) => !str(args.label) || asksByName(args);

export const asksByName = ({ label, does, hints, fills }: UnknownRecord) =>
  str(label) === RUNS ||
  riskyWordsIn(str(label), { ...(does === 'looks' && { does }), hints: str(hints), fills: str(fills) })
    .length > 0;

// What a key or a click of the agent's would press in a window, so that the approval rules can go by its name and by what is
// said around it.
import { accessGivenBy } from '../../../../shared/agent/safety/consent-page.ts';
import { exactly } from '../../../../shared/agent/safety/phrases.ts';
import {
  actOfPress,
  type NamedPress,
  paysOrDeletes,
  STAYS_ON,
} from '../../../../shared/agent/safety/press.ts';
import { appFromWords, CHAT_APPS } from '../../../../shared/agent/safety/send-labels.ts';
import type { Press } from '../../../../shared/agent/tool-facts.ts';
import { NOT_SHOWN } from '../../../../shared/credentials/secret-fields.ts';
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { isBrowser, programKind, PROGRAMS } from '../../../../shared/focus/programs.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { platform } from '../../../../platform/current.ts';
import { pageLink } from '../../../agent/loop/links.ts';
import { pressedInPage } from '../../../agent/loop/pressed-in-page.ts';
import { pressFrom } from '../../../agent/safety/pressed-step.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import {
  getPointerTarget,
  getUiTree,
  type PointerTarget,
  type UiElement,
  uiSetValue,
} from '../../../core/win32/controls.ts';
import { getFocusContext, getForegroundWindow } from '../../../core/win32/focus.ts';
import { HELPER_BROWSERS } from '../apps/browsers.ts';
import { clipboardText } from '../clipboard-text.ts';
import { bareProcess, processAliases } from '../apps/names.ts';
import { matchesApp } from '../input/typing-target.ts';
import { physicalToDip } from '../pointer/coordinates.ts';
import type { MouseButton } from '../pointer/input-words.ts';

const LAUNCHERS = wordSet(
  'searchhost searchapp searchui startmenuexperiencehost powertoys.powerlauncher krunner ulauncher rofi',
);
/** What an editor calls the field of the terminal in it, in the languages that people dictate in. */
const TERMINAL_FIELD = /terminal|طرفي|终端|ターミナル|टर्मिनल/i;
/** With Ctrl or Shift, a terminal takes these for Enter too, or pastes lines that run at once. */
const ENTERS_IN_TERMINAL = wordSet('m j o v insert');
/** What is typed there is text. Elsewhere a line break can send it, or run it. */
const EDITORS = wordSet('notepad wordpad word winword gedit gnome-text-editor kate mousepad');
const { browser, email, files, terminal } = PROGRAMS;
const KNOWN_PROGRAMS = [browser, email, files, terminal, LAUNCHERS, EDITORS].flatMap((names) => [...names]);
/** Windows' own dialogs, that for "Run" among them. */
const DIALOG = '#32770';
/** The button of a message. Others send feedback, or invitations. */
const SENDS = exactly(['send(?: message| now)?|[إا]رسال(?: الرسالة)?']);
/** The name under which such a press stands on the card. */
const RUNS = 'Run';
const OPENS_MENU = 'menu';

const ONLY_LOOKS = /^(?:listitem|treeitem|tabitem|combobox|dataitem|headeritem)$/i;
const CHOICE = /^(?:checkbox|radiobutton)$/i;
const BUTTON = /^(?:button|splitbutton|hyperlink|menuitem)$/i;
const CAN_BE_PRESSED = new RegExp([ONLY_LOOKS, CHOICE, BUTTON].map(({ source }) => source).join('|'), 'i');
const CAN_BE_TYPED_IN = /^(?:edit|document)$/i;
/** In a file manager these open files, whose names may leave out that they are programs. */
const OPENS_FILE = /^(?:listitem|dataitem)$/i;
/** So do these of a file's own menu. */
const runsFromMenu = ({ role, name }: Pick<UiElement, 'role' | 'name'>) =>
  /^menuitem$/i.test(role) && /^(?:open|run|فتح|تشغيل)(?![\p{L}])/iu.test(name);
/** Whatever else a window lists is no part of what is asked beside a button. */
const STANDS_BESIDE =
  /^(?:text|button|splitbutton|hyperlink|checkbox|radiobutton|edit|image|group|pane|custom)$/i;

const isMail = (app: string) => programKind(app) === 'email';
const isFileManager = (app: string) => programKind(app) === 'files';
/** Enter there runs what has been typed. */
const takesCommands = (app: string) => programKind(app) === 'terminal' || LAUNCHERS.has(app);

async function controlsOf(window?: number): Promise<UiElement[]> {
  const tree = await getUiTree(window);
  return tree.error === undefined ? tree.elements : [];
}

/** The texts and buttons that stand together with a control, in the order in which its window lists them. */
function besides(controls: readonly UiElement[], control: UiElement): UiElement[] {
  const at = controls.indexOf(control);
  const isApart = ({ role }: UiElement) => !STANDS_BESIDE.test(role);
  const after = controls.slice(at + 1).findIndex(isApart);
  return controls.slice(
    controls.slice(0, at).findLastIndex(isApart) + 1,
    after < 0 ? undefined : at + 1 + after,
  );
}

/** What is said and what has been written there. */
function around(controls: readonly UiElement[]): Pick<NamedPress, 'beside' | 'fills'> {
  const beside = controls.filter(({ role }) => /^text$/i.test(role)).map(({ name }) => name);
  const fills = controls.flatMap(({ role, name, value }) =>
    CAN_BE_TYPED_IN.test(role) && value ? `${name}: ${value}` : [],
  );
  return {
    ...(beside.length > 0 && { beside: beside.join('\n') }),
    ...(fills.length > 0 && { fills: fills.join('\n') }),
  };
}

function pressOf(controls: readonly UiElement[], control: UiElement): Press {
  const { role, name, checked } = control;
  if (ONLY_LOOKS.test(role) && !paysOrDeletes(name)) return { label: name, does: 'looks' };
  return {
    label: name,
    ...(ONLY_LOOKS.test(role) && { does: 'looks' }),
    ...(CHOICE.test(role) && { does: 'chooses' }),
    ...(checked !== undefined && { hints: STAYS_ON }),
    ...around(besides(controls, control)),
  };
}

/** A message or a mail, with the texts of its window, as the program has no button that could tell. */
async function sendsWritten(): Promise<Press> {
  const title = (await getForegroundWindow())?.title;
  return { label: 'Send', ...(title && { window: title }), ...around(await controlsOf()) };
}

const mayAct = (press: Press) => actOfPress(press) !== null;

/** Of controls that cannot be told apart, the press that most needs a yes. */
function gravest(controls: readonly UiElement[], alike: readonly UiElement[], name = ''): Press | null {
  const presses = alike.map((control) => pressOf(controls, control));
  return presses.find(mayAct) ?? presses[0] ?? (name ? { label: name } : null);
}

/** Set where a window runs what is typed into it: a terminal, the search of the Start menu, "Run". */
async function runsTyped(app: string, isTerminal = takesCommands(app)): Promise<Press | null> {
  const isDialog = app === 'explorer' && (await getFocusContext())?.windowClass === DIALOG;
  if (!isTerminal && !isDialog) return null;
  const controls = await controlsOf();
  const field =
    controls.find(({ focused, value }) => focused && value) ?? controls.find(({ value }) => value);
  return isTerminal || field ? { label: RUNS, typed: field?.value ?? '' } : null;
}

/** What Enter runs or opens there: the address bar of a file manager also takes commands. */
async function runByEnter(app: string): Promise<Press | null> {
  const { fieldName = '', controlType = '' } = (await getFocusContext()) ?? {};
  const inFiles = isFileManager(app);
  if (inFiles && OPENS_FILE.test(controlType)) return { label: RUNS, typed: fieldName };
  const takesCommand = TERMINAL_FIELD.test(fieldName) || (inFiles && CAN_BE_TYPED_IN.test(controlType));
  return runsTyped(app, takesCommand || takesCommands(app));
}

/** The process of the program that gets a key, which the model may name as people do: "File Explorer", "Microsoft Edge". */
async function processNamed(name: string): Promise<string> {
  const front = await getForegroundWindow();
  if (front && matchesApp(front, name)) return bareProcess(front.process);
  const [alias = name] = processAliases(name);
  const plain = bareProcess(alias);
  const last = plain.split(/[\s-]+/).at(-1) ?? '';
  const known = KNOWN_PROGRAMS.includes(plain)
    ? plain
    : KNOWN_PROGRAMS.find((program) => program.endsWith(last));
  return (last && known) || plain;
}

/**
 * Whether Enter sends what was typed: a button beside the field says so. Some chats show none. A browser whose pages cannot be
 * asked tells its chat by the title of its window.
 */
async function sendsByEnter(app: string): Promise<boolean> {
  const front = isBrowser(app) ? await getForegroundWindow() : null;
  const name = bareProcess(front?.process ?? '') === app ? front?.title : app;
  if (programKind(app) === 'chat' || CHAT_APPS.has(appFromWords(name ?? '')?.id ?? '')) return true;
  // In a mail it begins a new line.
  if (isMail(app) || EDITORS.has(app)) return false;
  const controls = await controlsOf();
  const field = controls.find(({ role, focused }) => focused && CAN_BE_TYPED_IN.test(role));
  const beside = field ? besides(controls, field) : [];
  return beside.some(({ role, name: label }) => BUTTON.test(role) && SENDS.test(label.replace(/ *\(.*/, '')));
}

/** What a key does in the app that it goes to. */
export async function pressedByKey(args: UnknownRecord): Promise<Press | null> {
  // "enter+" is Enter.
  const keys = str(args.combo)
    .toLowerCase()
    .split('+')
    .flatMap((part) => part.trim() || []);
  const [key = '', modifiers] = [keys.at(-1), keys.slice(0, -1)];
  const app = await processNamed(str(args.app));
  const isEnter = /^(?:enter|return)$/.test(key);
  const [alt, shift, control] = [/^alt$/, /^shift$/, /^(?:ctrl|control)$/].map((name) =>
    modifiers.some((modifier) => name.test(modifier)),
  );
  if (/^del(?:ete)?$/.test(key)) return isFileManager(app) ? { label: 'Delete' } : null;
  if (isMail(app) && key === 's' && alt) return sendsWritten();
  if (isEnter || (modifiers.length > 0 && ENTERS_IN_TERMINAL.has(key))) {
    const runs = await runByEnter(app);
    if (runs) return isEnter ? runs : { ...runs, typed: (await clipboardText()) ?? NOT_SHOWN };
  }
  // A mail is no form whose button could tell.
  if (isEnter && control && (isMail(app) || isBrowser(app))) return sendsWritten();
  const isLetter = key.length === 1 && !control;
  if (!isEnter && key !== 'space' && !isLetter) return null;
  if (HELPER_BROWSERS.includes(app) && browserLink.current?.isBrowserConnected()) {
    if (isLetter && !alt) return null;
    // In a text it begins a new line, but a button that has the focus is pressed all the same.
    const pressed = isLetter ? `alt+${key}` : `${shift ? 'shift+' : ''}${isEnter ? 'enter' : 'space'}`;
    return pressedInPage({ key: pressed }, { enter: true });
  }
  return isEnter && !shift && (await sendsByEnter(app)) ? sendsWritten() : pressedInDialog(key, app);
}

/**
 * Enter and the space bar press the button that has the focus, and a letter the one that it is underlined in. Where nothing
 * tells which that is, it counts as the one that most needs a yes.
 */
async function pressedInDialog(key: string, app: string): Promise<Press | null> {
  const focus = await getFocusContext();
  if (!focus || bareProcess(focus.process) !== app) return null;
  const isButton = CAN_BE_PRESSED.test(focus.controlType);
  if (!isButton && focus.windowClass !== DIALOG) return null;
  const controls = await controlsOf();
  const focused = controls.find((control) => control.focused);
  if (isButton && key.length > 1) return gravest(controls, focused ? [focused] : [], focus.fieldName);
  const buttons = focused ? besides(controls, focused).filter(({ role }) => BUTTON.test(role)) : [];
  const meant = buttons.filter(({ name }) => key.length > 1 || name.toLowerCase().includes(key));
  const press = gravest(controls, meant);
  return press && mayAct(press) ? press : null;
}

/** For a control of a window, which may be a file, or stand in the dialog that runs what is typed. */
export async function pressedInWindow({ ref }: UnknownRecord): Promise<Press | null> {
  const front = await getForegroundWindow();
  const app = bareProcess(front?.process ?? '');
  // Each reading gives the same control another number.
  const { name = '', hwnd } = await uiSetValue({ ref: Number(ref) }, '', 'get');
  const controls = await controlsOf(hwnd);
  const named = controls.filter((control) => control.name === name);
  if (isFileManager(app) && named.some((control) => OPENS_FILE.test(control.role) || runsFromMenu(control)))
    return { label: RUNS, typed: name };
  const press = (await runsTyped(app)) ?? gravest(controls, named, name);
  return press && { ...press, window: front?.title ?? '' };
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

/** What others have written stands there, or what is pressed reaches them or runs. */
function asksEachTime(app: string, window: string): boolean {
  const kind = programKind(app);
  return (
    (kind !== undefined && kind !== 'code' && kind !== 'notes') ||
    LAUNCHERS.has(app) ||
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

/** The window that gets what is typed. Null where more may come of it than text that can be taken out again. */
export async function typedInto({ text, app: named }: UnknownRecord): Promise<Press | null> {
  const front = await getForegroundWindow();
  const isInFront = front !== null && matchesApp(front, str(named));
  const [app, window] = isInFront ? [front.process, front.title] : [str(named), str(named)];
  const focus = isInFront ? await getFocusContext() : null;
  const { fieldName = '', controlType = '', windowClass = '' } = focus ?? {};
  // So that the card names the field, and not what goes in.
  if (focus?.isPassword) return { label: fieldName || 'Password', window, does: 'tells' };
  if (!app || asksEachTime(bareProcess(app), window)) return null;
  // A line break is Enter, which in the field of a dialog presses its button. Some editors do not tell what their text is.
  const isText = isEditor(app) ? windowClass !== DIALOG : /^document$/i.test(controlType);
  if (isInFront && !isText && /[\r\n]/.test(str(text))) return null;
  if (TERMINAL_FIELD.test(fieldName) || CAN_BE_PRESSED.test(controlType)) return null;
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
  const app = bareProcess(under.process);
  // There the other buttons paste.
  if ((button !== 'left' || under.inMenu) && takesCommands(app))
    return { label: RUNS, typed: (await clipboardText()) ?? NOT_SHOWN };
  const found = under.chain.find(({ role }) => CAN_BE_PRESSED.test(role) || CAN_BE_TYPED_IN.test(role));
  const name = found?.name || under.chain.find((control) => control.name)?.name || '';
  const isField = found !== undefined && !CAN_BE_PRESSED.test(found.role);
  // A whole page is one document to Windows, and says nothing of what is drawn in it.
  const isPage = isField && /^document$/i.test(found.role) && isBrowser(app);
  if (!found || isPage || (!name && !isField)) return unnamedPress(under, button);
  if (isField) return { label: name || found.role };
  // One click selects a file, but works a menu.
  const isOpened = isDouble ? OPENS_FILE.test(found.role) : runsFromMenu(found);
  if (isOpened && isFileManager(app)) return { label: RUNS, typed: name };
  const runs = await runsTyped(app);
  if (runs) return runs;
  const controls = await controlsOf();
  const alike = controls.filter((control) => control.role === found.role && control.name === found.name);
  return { label: name, ...gravest(controls, alike), ...accessGivenBy(name, await addressUnder(under)) };
}

/** Nothing is pressed unseen: where nobody can tell what it would be, the person is asked. */
export const asksUnlessHarmless = (args: UnknownRecord) => !str(args.label) || asksByName(args);

export const asksByName = (args: UnknownRecord) =>
  str(args.label) === RUNS || actOfPress(pressFrom(args)) !== null;

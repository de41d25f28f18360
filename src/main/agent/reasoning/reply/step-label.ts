// A step in everyday words, for the step list, confirmation cards and the status line.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { asString, asTrimmed, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText, cutWithEllipsis, firstLine } from '../../../../shared/text/cut.ts';
import { serviceOfTool, SERVICES } from '../../../../shared/connections/catalogue.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';

const QUERY_CHARS = 44;
const PATH_CHARS = 32;
const PLAIN_CHARS = 56;
const NOTE_CHARS = 40;
const QUERY_PARAMETERS = ['q', 'search_query', 'query'];
const APP_ARGUMENTS = ['name', 'target', 'app', 'application', 'program', 'title', 'window'];

const MEDIA_LABELS = new Map([
  ['play', 'start playing'],
  ['pause', 'pause the music'],
  ['toggle', 'play/pause'],
  ['next', 'skip to the next track'],
  ['previous', 'go back a track'],
  ['stop', 'stop playback'],
  ['volumeup', 'turn the volume up'],
  ['volumedown', 'turn the volume down'],
  ['mute', 'mute'],
  ['unmute', 'unmute'],
]);

/** A web address as its host with what it searches for, or with the start of its path. */
function readableUrl(value: unknown): string {
  const text = asTrimmed(value);
  const url = URL.parse(text);
  if (!url) return cutWithEllipsis(text, PLAIN_CHARS);
  const host = url.host.replace(/^www\./, '');
  const query = QUERY_PARAMETERS.map((name) => url.searchParams.get(name)).find((found) => found !== null);
  if (query) return `${host} — ${cutWithEllipsis(query, QUERY_CHARS)}`;
  return host + cutWithEllipsis(url.pathname.replace(/\/$/, ''), PATH_CHARS);
}

function appLabel(args: UnknownRecord): string {
  const name = APP_ARGUMENTS.map((key) => asTrimmed(args[key])).find(Boolean);
  return name ? readableUrl(name) || name : '(no app named)';
}

function fileLabel(path: unknown): string {
  const name = asString(path).split(/[\\/]/).findLast(Boolean);
  return name ? `"${name}"` : 'a file';
}

function mediaLabel(args: UnknownRecord): string {
  const action = toText(args.action ?? args.command)
    .trim()
    .toLowerCase();
  return MEDIA_LABELS.get(action) ?? `media: ${action || '(no action named)'}`;
}

/** The values of `action` that do more than look. */
const OUTLOOK_LABELS = new Map([
  ['send', 'send a mail with Outlook'],
  ['reply', 'answer a mail in Outlook'],
  ['draft', 'draft a mail in Outlook'],
]);

function outlookLabel({ action }: UnknownRecord): string {
  return OUTLOOK_LABELS.get(asTrimmed(action).toLowerCase()) ?? 'look at your mail in Outlook';
}

/** `lead` with the value in quotes, or `otherwise` when the step gave none. */
function quoting(lead: string, value: unknown, otherwise: string): string {
  const text = toText(value);
  return text ? `${lead} "${text}"` : otherwise;
}

const SETTINGS_LABELS = new Map([
  ['undo', 'undo the last change to Dorvane'],
  ['signout', 'sign out of Dorvane'],
  ['sign-out', 'sign out of Dorvane'],
  ['export', 'export your Dorvane data'],
  ['delete-account', 'show where the account is deleted'],
]);

function settingsLabel({ action, setting }: UnknownRecord): string {
  const known = SETTINGS_LABELS.get(toText(action).trim().toLowerCase());
  if (known) return known;
  return action === 'read'
    ? "check Dorvane's settings"
    : quoting('change the setting', setting, 'change a setting');
}

function listsLabel({ list, action, phrase }: UnknownRecord): string {
  if (toText(action).toLowerCase() === 'run') return quoting('run', phrase, 'run a voice command');
  return `your ${toText(list) || 'lists'}: ${toText(action) || 'show'}`;
}

const CHAT_LABELS = new Map([
  ['list', 'look through the chats'],
  ['unread', 'look through the chats'],
  ['sent', 'check that the message went out'],
  ['check', 'check that the message went out'],
  ['where', 'find the chat app'],
]);

function chatLabel(args: UnknownRecord): string {
  const action = asTrimmed(args.action).toLowerCase();
  if (action === 'open') return quoting('open the chat with', args.name ?? args.person, 'open a chat');
  return CHAT_LABELS.get(action) ?? 'read the chat';
}

const openAddress = (args: UnknownRecord) => `open ${readableUrl(args.url)}`;

const LABELS = new Map<string, string | ((args: UnknownRecord) => string)>([
  ['page.click', (args) => quoting('click', args.label ?? args.text, 'click on the page')],
  ['page.type', (args) => quoting('type into', args.target, 'type on the page')],
  ['page.navigate', openAddress],
  ['tabs.open', openAddress],
  ['page.waitFor', (args) => `wait for "${asString(args.text)}"`],
  ['wait', (args) => asString(args.why) || 'wait'],
  ['page.read', 'read the page'],
  ['page.chat', chatLabel],
  ['page.feed', 'read the posts'],
  ['app.chat', chatLabel],
  ['app.state', 'see what this app can do'],
  ['app.do', (args) => quoting('have the app do', args.operation, 'ask the app')],
  ['background.open', openAddress],
  ['background.navigate', openAddress],
  ['background.read', 'read the page'],
  ['background.click', (args) => quoting('click', args.text, 'click on the page')],
  ['background.fill', (args) => quoting('type into', args.text, 'type on the page')],
  ['background.key', 'press a key on the page'],
  ['background.pages', 'see which pages are open'],
  ['background.close', 'close the page'],
  ['page.state', 'look at the page'],
  ['screen.state', (args) => `look at ${toText(args.app) || 'this window'}`],
  ['screen.click', (args) => quoting('click', args.label ?? args.text, 'click in the window')],
  ['screen.fill', 'type in the window'],
  ['screen.capture', 'look at the screen'],
  ['app.open', (args) => `open ${appLabel(args)}`],
  ['app.focus', (args) => `switch to ${appLabel(args)}`],
  ['app.close', (args) => `close ${appLabel(args)}`],
  ['app.list', (args) => quoting('list apps matching', args.filter, 'list installed apps')],
  ['url.open', (args) => `open ${readableUrl(args.url) || toText(args.url) || '(nothing)'}`],
  ['media.control', mediaLabel],
  ['media.status', 'check what is playing'],
  ['music.favorites', 'put your liked songs on'],
  ['shell.run', (args) => `run ${cutWithEllipsis(firstLine(toText(args.command)).trim(), PLAIN_CHARS)}`],
  ['code.start', 'hand the job to a coding agent'],
  ['code.build', 'have a coding agent build it'],
  ['code.claude', 'ask Claude Code'],
  ['code.terminal', 'look after a coding job'],
  ['code.open', 'open it in your code editor'],
  ['code.agents', 'see which coding agents there are'],
  ['dorvane.activity', 'check what is running'],
  ['dorvane.settings', settingsLabel],
  ['dorvane.lists', listsLabel],
  ['dorvane.open', (args) => quoting('open in Dorvane:', args.page, 'open Dorvane')],
  ['dorvane.status', "check Dorvane's settings"],
  ['dorvane.help', "look in Dorvane's help"],
  ['memory.import', 'bring in what other assistants know about you'],
  ['memory.edit', 'go through your saved memory'],
  ['read.aloud', 'read aloud'],
  ['read.control', 'steer the reading'],
  ['files.read', (args) => `read ${fileLabel(args.path)}`],
  ['files.write', (args) => `save ${fileLabel(args.path)}`],
  ['files.move', (args) => `move ${fileLabel(args.from)}`],
  ['files.delete', (args) => `delete ${fileLabel(args.path)}`],
  ['files.open', (args) => `open ${fileLabel(args.path)}`],
  ['files.list', 'look in a folder'],
  ['files.search', 'search your files'],
  ['files.screenshots', 'find your screenshots'],
  ['files.wait', 'wait for the download'],
  ['office.word', (args) => `work on ${fileLabel(args.path)} in Word`],
  ['office.excel', (args) => `work on ${fileLabel(args.path)} in Excel`],
  ['outlook.mail', outlookLabel],
  ['folders.list', 'look at your folders'],
  ['folders.index', 'see what is in the folder'],
  ['folders.search', (args) => quoting('search your folders for', args.query, 'search your folders')],
  ['folders.read', 'read in your folder'],
  ['folders.check', 'check the draft against your files'],
  ['folders.add', 'add to your folder'],
  ['folders.save', (args) => quoting('save in your folder', args.title, 'save in your folder')],
  ['youtube.transcript', 'read what the video says'],
  ['clip.transcribe', 'read what the clip says'],
  ['video.frames', (args) => `look at ${fileLabel(args.path)}`],
  ['pdf.images', (args) => `work on the pictures of ${fileLabel(args.pdf)}`],
  ['video.transcribe', (args) => `listen to ${fileLabel(args.path)}`],
  ['page.attach', 'attach a file'],
  ['page.attachments', 'check what is attached'],
  ['page.screenshot', 'look at the page'],
  ['video.make', (args) => quoting('make a video about', args.topic, 'make a video')],
  ['video.edit', 'change the video'],
  ['video.restyle', "change the video's look"],
  ['video.export', 'save the video'],
  ['video.status', 'see how far the video is'],
  ['footage.edit', 'edit your recording'],
  ['footage.open', (args) => `open ${fileLabel(args.path)}`],
  ['footage.describe', 'see what is in your recording'],
  ['footage.captions', 'change the captions'],
  ['footage.cut', 'cut your recording'],
  ['footage.shorts', 'make shorts of your recording'],
  ['footage.reframe', 'reframe your recording'],
  ['footage.overlay', 'put a graphic over your recording'],
  ['footage.audio', 'change the sound of your recording'],
  ['footage.export', 'save your recording'],
  ['footage.send-to-app', 'hand the edit to your video editor'],
  ['footage.status', 'see how far the edit is'],
  ['sound.find', (args) => quoting('look for the sound', args.what, 'look for a sound')],
  ['sound.spot', 'find where your video wants sound'],
  ['sound.music', 'choose music'],
  ['sound.like', 'find similar sounds'],
  ['sound.measure', 'measure a sound'],
  ['sound.check', (args) => `check the mix of ${fileLabel(args.path)}`],
  ['sound.library', 'look after your sound folders'],
  ['gmail.unsubscribe', 'leave mailing lists'],
  ['github.repos', 'work on GitHub'],
  ['github.issues', 'work on GitHub'],
  ['github.prs', 'work on GitHub'],
  ['github.code', 'read on GitHub'],
  ['keys.press', 'press keys'],
  ['skills.search', 'check how this is done'],
  ['skills.read', 'check how this is done'],
  ['web.search', (args) => quoting('search the web for', args.query, 'search the web')],
  ['web.archive', (args) => `look up the past of ${readableUrl(args.url)}`],
  ['domain.lookup', (args) => `look up the domain ${readableUrl(args.domain)}`],
  ['username.check', (args) => quoting('look for profiles named', args.username, 'look for profiles')],
  ['history.search', (args) => `search history for "${toText(args.query)}"`],
  ['memory.save', (args) => `remember: ${cutText(asString(args.text), NOTE_CHARS)}`],
  ['notes.save', (args) => `note down: ${cutText(asString(args.text), NOTE_CHARS)}`],
  ['note.write', (args) => `note: ${cutText(asString(args.text), NOTE_CHARS)}`],
]);

function serviceLabel(tool: string): string | undefined {
  const service = serviceOfTool(tool);
  return service ? `work in ${SERVICES[service].label}` : undefined;
}

export function describeStep({ tool, args }: ToolCall): string {
  const label = LABELS.get(tool) ?? serviceLabel(tool) ?? 'work on it';
  return typeof label === 'string' ? label : label(args);
}

/** False for a step that would only read "work on it". */
export function isNamedStep(tool: string): boolean {
  return LABELS.has(tool) || serviceOfTool(tool) !== null;
}

export function stepStatus(step: ToolCall): string {
  return upperFirst(describeStep(step));
}

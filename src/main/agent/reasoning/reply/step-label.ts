// A step in everyday words, for the step list, confirmation cards and the status line.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { isMcpTool, mcpParts, mcpWords } from '../../../../shared/agent/safety/mcp-reach.ts';
import { sayStep, type StepPhrase, type StepText } from '../../../../shared/agent/step-texts.ts';
import { asTrimmed, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { serviceOfTool, SERVICES } from '../../../../shared/connections/catalogue.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { cutWithEllipsis, firstLine } from '../../../../shared/text/cut.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';

const QUERY_CHARS = 44;
const PATH_CHARS = 32;
const PLAIN_CHARS = 56;
const NOTE_CHARS = 40;
const QUERY_PARAMETERS = ['q', 'search_query', 'query'];
const APP_ARGUMENTS = ['name', 'target', 'app', 'application', 'program', 'title', 'window'];

type Label = StepText | ((args: UnknownRecord) => StepPhrase);

const say = (text: StepText): StepPhrase => ({ text });

/** `text` with the name in its place, or `otherwise` when the step gave none. */
function naming(text: StepText, name: unknown, otherwise: StepText): StepPhrase {
  const given = toText(name).trim();
  return given ? { text, values: { name: given } } : say(otherwise);
}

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

const NOTHING_NAMED = '(nothing)';

const onAddress =
  (text: StepText, key = 'url'): Label =>
  (args) => ({ text, values: { name: readableUrl(args[key]) || toText(args[key]) || NOTHING_NAMED } });

const onApp =
  (text: StepText): Label =>
  (args) => {
    const name = APP_ARGUMENTS.map((key) => asTrimmed(args[key])).find(Boolean);
    return { text, values: { name: name ? readableUrl(name) || name : '(no app named)' } };
  };

/** What a command begins with tells nothing of it when that is a comment. */
const withoutComments = (command: unknown) =>
  toText(command)
    .trim()
    .replace(/^(?:(?:#|::|rem\b).*\s+)+/i, '');

const fileName = (path: unknown) => toText(path).split(/[\\/]/).findLast(Boolean);

const onFile =
  (text: StepText, otherwise: StepText, key = 'path'): Label =>
  (args) =>
    naming(text, fileName(args[key]), otherwise);

const quoting =
  (text: StepText, otherwise: StepText, ...keys: string[]): Label =>
  (args) =>
    naming(
      text,
      keys.map((key) => args[key]).find((value) => toText(value).trim()),
      otherwise,
    );

/** By the value of an argument, in any case. The first row is for all others. */
function byAction(otherwise: Label, rows: Readonly<Record<string, Label>>, key = 'action'): Label {
  const labels = new Map(Object.entries(rows));
  return (args) => phraseOf(labels.get(toText(args[key]).trim().toLowerCase()) ?? otherwise, args);
}

function phraseOf(label: Label, args: UnknownRecord): StepPhrase {
  return typeof label === 'string' ? say(label) : label(args);
}

const MEDIA: Label = ({ action, command }) =>
  phraseOf(
    byAction('control the music', {
      play: 'start playing',
      pause: 'pause the music',
      toggle: 'play/pause',
      next: 'skip to the next track',
      previous: 'go back a track',
      stop: 'stop playback',
      volumeup: 'turn the volume up',
      volumedown: 'turn the volume down',
      mute: 'mute',
      unmute: 'unmute',
    }),
    { action: action ?? command },
  );

const OUTLOOK = byAction('look at your mail in Outlook', {
  send: 'send a mail with Outlook',
  reply: 'answer a mail in Outlook',
  draft: 'draft a mail in Outlook',
});

const DORVANE_SETTINGS = byAction(quoting('change the setting "{name}"', 'change a setting', 'setting'), {
  read: "check Dorvane's settings",
  undo: 'undo the last change to Dorvane',
  signout: 'sign out of Dorvane',
  'sign-out': 'sign out of Dorvane',
  export: 'export your Dorvane data',
  'delete-account': 'show where the account is deleted',
});

const DORVANE_LISTS = byAction('change your lists in Dorvane', {
  '': 'look at your lists in Dorvane',
  show: 'look at your lists in Dorvane',
  list: 'look at your lists in Dorvane',
  run: quoting('run the voice command "{name}"', 'run a voice command', 'phrase'),
});

const CHAT = byAction('read the chat', {
  list: 'look through the chats',
  unread: 'look through the chats',
  sent: 'check that the message went out',
  check: 'check that the message went out',
  where: 'find the chat app',
  open: quoting('open the chat with "{name}"', 'open a chat', 'name', 'person'),
});

const noting =
  (text: StepText): Label =>
  ({ what, text: words }) => ({
    text,
    values: { name: cutWithEllipsis(toText(what).trim() || toText(words), NOTE_CHARS) },
  });

const PAGE_CLICK = quoting('click "{name}"', 'click on the page', 'label', 'text');
const LABELS = new Map<string, Label>(
  Object.entries<Label>({
    'page.click': PAGE_CLICK,
    'page.hover': PAGE_CLICK,
    'page.type': quoting('type into "{name}"', 'type on the page', 'target'),
    'page.form': ({ values }) => say(values ? 'fill in the form' : 'read the form'),
    'page.navigate': onAddress('open {name}'),
    'page.back': 'go back a page',
    'page.scroll': 'scroll the page',
    'page.sweep': 'look through the page',
    'page.waitFor': quoting('wait for "{name}"', 'wait', 'text'),
    'page.read': 'read the page',
    'page.state': 'look at the page',
    'page.grid': 'click on the page',
    'page.chat': CHAT,
    'page.feed': 'read the posts',
    'page.attach': onFile('attach "{name}"', 'attach a file'),
    'page.attachments': 'check what is attached',
    'page.screenshot': 'look at the page',
    'tabs.open': onAddress('open {name}'),
    'tabs.list': 'see which pages are open',
    'tabs.activate': 'switch to another tab',
    'tabs.close': 'close the page',
    'background.open': onAddress('open {name}'),
    'background.navigate': onAddress('open {name}'),
    'background.read': 'read the page',
    'background.click': quoting('click "{name}"', 'click on the page', 'text'),
    'background.fill': quoting('type into "{name}"', 'type on the page', 'text'),
    'background.key': 'press a key on the page',
    'background.pages': 'see which pages are open',
    'background.close': 'close the page',
    'signin.fill': 'sign in with a saved login',
    'signin.check': 'check whether you are signed in',
    'app.chat': CHAT,
    'app.state': 'see what this app can do',
    'app.do': quoting('have the app do "{name}"', 'ask the app', 'operation'),
    'app.open': onApp('open {name}'),
    'app.focus': onApp('switch to {name}'),
    'app.close': onApp('close {name}'),
    'app.list': quoting('list apps matching "{name}"', 'list installed apps', 'filter'),
    'screen.state': quoting('look at {name}', 'look at this window', 'app'),
    'screen.focus': 'look at this window',
    'screen.selection': 'look at this window',
    'screen.capture': 'look at the screen',
    'screen.click': quoting('click "{name}"', 'click in the window', 'label', 'text'),
    'screen.fill': 'type in the window',
    'screen.set': quoting('change "{name}" in the window', 'type in the window', 'name'),
    'screen.pickfile': 'choose a file in the window',
    'screen.record': 'record the screen',
    'cursor.click': quoting('click "{name}"', 'click on the screen', 'label'),
    'cursor.move': 'move the pointer',
    'cursor.debug': 'move the pointer',
    'cursor.hold': 'drag on the screen',
    'cursor.drag': 'drag on the screen',
    'cursor.release': 'drag on the screen',
    'cursor.scroll': 'scroll on the screen',
    'keys.press': quoting('press {name}', 'press keys', 'combo'),
    'text.type': 'type this text',
    'clipboard.read': 'read the clipboard',
    'clipboard.write': 'put this on the clipboard',
    'clipboard.shelf': 'read the clipboard',
    'clipboard.keep': 'keep a text for later',
    'url.open': onAddress('open {name}'),
    'media.control': MEDIA,
    'media.status': 'check what is playing',
    'music.favorites': 'put your liked songs on',
    'shell.run': ({ command }) =>
      naming(
        'run {name}',
        cutWithEllipsis(firstLine(withoutComments(command)), PLAIN_CHARS),
        'run a command',
      ),
    'code.start': 'hand the job to a coding agent',
    'code.build': 'have a coding agent build it',
    'code.claude': 'ask Claude Code',
    'code.terminal': 'look after a coding job',
    'code.open': 'open it in your code editor',
    'code.agents': 'see which coding agents there are',
    'dorvane.activity': 'check what is running',
    'dorvane.settings': DORVANE_SETTINGS,
    'dorvane.lists': DORVANE_LISTS,
    'dorvane.open': quoting('open in Dorvane: "{name}"', 'open Dorvane', 'page'),
    'dorvane.status': "check Dorvane's settings",
    'dorvane.help': "look in Dorvane's help",
    'dorvane.automations': 'set up an automation',
    'job.handoff': 'go on with this later',
    'memory.import': 'bring in what other assistants know about you',
    'memory.edit': 'go through your saved memory',
    'memory.search': 'look at what it knows already',
    'memory.context': 'look at what it knows already',
    'memory.save': noting('remember: {name}'),
    'notes.save': noting('note down: {name}'),
    'note.write': noting('note down: {name}'),
    'read.aloud': 'read aloud',
    'read.control': 'steer the reading',
    'files.read': onFile('read "{name}"', 'read a file'),
    'files.outline': onFile('read "{name}"', 'read a file'),
    'files.chunk': onFile('read "{name}"', 'read a file'),
    'files.find': onFile('read "{name}"', 'read a file'),
    'files.image': onFile('look at "{name}"', 'look at a file'),
    'files.markdown': onFile('read "{name}"', 'read a file'),
    'files.write': onFile('save "{name}"', 'save a file'),
    'files.move': onFile('move "{name}"', 'move a file', 'from'),
    'files.delete': onFile('delete "{name}"', 'delete a file'),
    'files.open': onFile('open "{name}"', 'open a file'),
    'files.list': 'look in a folder',
    'files.search': 'search your files',
    'files.screenshots': 'find your screenshots',
    'files.wait': 'wait for the download',
    'doc.write': onFile('write "{name}"', 'write a document'),
    'docs.read': 'read your documents',
    'docs.page': 'read your documents',
    'docs.find': 'read your documents',
    'docs.check': 'check the draft against your files',
    'sheet.read': onFile('read "{name}"', 'read a file'),
    'sheet.edit': onFile('change "{name}"', 'change a file'),
    'sheet.create': onFile('write "{name}"', 'write a document'),
    'image.markup': 'mark up a picture',
    'pdf.fields': onFile('read "{name}"', 'read a file'),
    'pdf.fill': onFile('fill in "{name}"', 'fill in a form'),
    'pdf.images': onFile('work on the pictures of "{name}"', 'work on the pictures of a file', 'pdf'),
    'office.word': onFile('work on "{name}" in Word', 'work on a file in Word'),
    'office.excel': onFile('work on "{name}" in Excel', 'work on a file in Excel'),
    'outlook.mail': OUTLOOK,
    'folders.list': 'look at your folders',
    'folders.index': 'see what is in the folder',
    'folders.search': quoting('search your folders for "{name}"', 'search your folders', 'query'),
    'folders.read': 'read in your folder',
    'folders.check': 'check the draft against your files',
    'folders.add': 'add to your folder',
    'folders.save': quoting('save in your folder "{name}"', 'save in your folder', 'title'),
    'youtube.transcript': 'read what the video says',
    'clip.transcribe': 'read what the clip says',
    'video.frames': onFile('look at "{name}"', 'look at a file'),
    'video.transcribe': onFile('listen to "{name}"', 'listen to a file'),
    'video.make': quoting('make a video about "{name}"', 'make a video', 'topic'),
    'video.edit': 'change the video',
    'video.restyle': "change the video's look",
    'video.export': 'save the video',
    'video.status': 'see how far the video is',
    'footage.edit': 'edit your recording',
    'footage.open': onFile('open "{name}"', 'open a file'),
    'footage.describe': 'see what is in your recording',
    'footage.captions': 'change the captions',
    'footage.cut': 'cut your recording',
    'footage.shorts': 'make shorts of your recording',
    'footage.reframe': 'reframe your recording',
    'footage.overlay': 'put a graphic over your recording',
    'footage.audio': 'change the sound of your recording',
    'footage.export': 'save your recording',
    'footage.send-to-app': 'hand the edit to your video editor',
    'footage.status': 'see how far the edit is',
    'sound.find': quoting('look for the sound "{name}"', 'look for a sound', 'what'),
    'sound.spot': 'find where your video wants sound',
    'sound.music': 'choose music',
    'sound.like': 'find similar sounds',
    'sound.measure': 'measure a sound',
    'sound.check': onFile('check the mix of "{name}"', 'check the mix of a file'),
    'sound.library': 'look after your sound folders',
    'calendar.list': 'look at your calendar',
    'calendar.create': quoting(
      'put "{name}" into your calendar',
      'change an event in your calendar',
      'summary',
    ),
    'calendar.update': 'change an event in your calendar',
    'calendar.delete': 'delete an event from your calendar',
    'gmail.unsubscribe': 'leave mailing lists',
    'github.repos': 'work on GitHub',
    'github.issues': 'work on GitHub',
    'github.prs': 'work on GitHub',
    'github.code': 'read on GitHub',
    'skills.search': 'check how this is done',
    'skills.read': 'check how this is done',
    'tools.describe': 'check how this is done',
    'web.search': quoting('search the web for "{name}"', 'search the web', 'query'),
    'web.archive': onAddress('look up the past of {name}'),
    'domain.lookup': onAddress('look up the domain {name}', 'domain'),
    'username.check': quoting('look for profiles named "{name}"', 'look for profiles', 'username'),
    'history.search': quoting('search history for "{name}"', 'look at what it knows already', 'query'),
    'run.recall': 'look at what it knows already',
    'task.note': 'keep track of the work',
    'task.split': 'keep track of the work',
    'task.schedule': 'go on with this later',
    'time.now': 'check the time',
    wait: quoting('wait: {name}', 'wait', 'why'),
  }),
);

/** What an action of a connected service does there. Any other only looks, or says for itself what it is. */
const SERVICE_ACTIONS = new Map<string, StepText>(
  Object.entries<StepText>({
    send: 'send with {name}',
    reply: 'answer in {name}',
    post: 'publish on {name}',
    create: 'create in {name}',
    add: 'add to {name}',
    append: 'add to {name}',
    comment: 'comment in {name}',
    share: 'share from {name}',
    upload: 'upload to {name}',
    update: 'change in {name}',
    write: 'change in {name}',
    move: 'change in {name}',
    complete: 'change in {name}',
    delete: 'delete from {name}',
    read: 'look into {name}',
    list: 'look into {name}',
    search: 'look into {name}',
  }),
);

function serviceStep({ tool, args }: ToolCall): StepPhrase | null {
  const service = serviceOfTool(tool);
  if (!service) return null;
  const text = SERVICE_ACTIONS.get(toText(args.action).trim().toLowerCase()) ?? 'work in {name}';
  return { text, values: { name: SERVICES[service].label } };
}

/** "mcp.stockroom.put_aside" is "put aside", with Stockroom. */
function serverStep({ tool }: ToolCall): StepPhrase | null {
  if (!isMcpTool(tool)) return null;
  const parts = mcpParts(tool);
  const server = upperFirst(mcpWords(parts.server).join(' '));
  return { text: 'with {server}: {tool}', values: { server, tool: mcpWords(parts.tool).join(' ') } };
}

export function stepPhrase(step: ToolCall): StepPhrase {
  const { tool, args } = step;
  const label = LABELS.get(tool);
  return label ? phraseOf(label, args) : (serviceStep(step) ?? serverStep(step) ?? say('do one more step'));
}

export function describeStep(step: ToolCall, language?: UiLanguage): string {
  return sayStep(stepPhrase(step), language);
}

/** False for a step that has no words of its own. */
export function isNamedStep(tool: string): boolean {
  return stepPhrase({ tool, args: {} }).text !== 'do one more step';
}

export function stepStatus(step: ToolCall, language?: UiLanguage): string {
  return upperFirst(describeStep(step, language));
}

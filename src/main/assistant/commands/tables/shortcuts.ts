// Which phrases press which keys: in particular applications, anywhere, and on the media keys.
import { type CommandContext, inBrowser } from '../recognise/context.ts';
import { forms, type PhraseForms } from '../../../../shared/text/phrase-forms.ts';

export interface ShortcutRow {
  matches: PhraseForms;
  combo: string;
  label: string;
}

interface AppShortcuts {
  name: string;
  applies: (context: CommandContext) => boolean;
  rows: readonly ShortcutRow[];
}

function row(notation: string, combo: string, label: string): ShortcutRow {
  return { matches: forms(notation), combo, label };
}

function onSite(word: string): AppShortcuts['applies'] {
  return (context) => inBrowser(context) && context.title.toLowerCase().includes(word);
}

function inCodeEditor({ process, surface }: CommandContext): boolean {
  return process.toLowerCase() === 'code' || surface === 'code';
}

const YOUTUBE = [
  row(
    'make [the|this] (video|player) (bigger|full screen|fullscreen|large); (full screen|fullscreen) [the] video; go (full screen|fullscreen)',
    'f',
    'Fullscreen',
  ),
  row('(exit|leave|close) (full screen|fullscreen)', 'f', 'Exit fullscreen'),
  row('(theater|theatre|cinema) [mode]; [make (it|the video)] (wide|widescreen)', 't', 'Theater mode'),
  row('mini player; miniplayer', 'i', 'Miniplayer'),
  row('[turn on|turn off|toggle] (captions|subtitles|cc)', 'c', 'Captions'),
  row('(next|skip to the next) video', 'shift+n', 'Next video'),
  row('(previous|last) video', 'shift+p', 'Previous video'),
  row('speed [it] up; faster; play faster', 'shift+period', 'Faster'),
  row('slow [it] down; slower; play slower', 'shift+comma', 'Slower'),
  row('(mute|unmute) [it|the video]', 'm', 'Mute'),
];

const VS_CODE = [
  row('[open [the]] command palette', 'ctrl+shift+p', 'Command palette'),
  row('quick open; go to file; open file', 'ctrl+p', 'Quick open'),
  row('[toggle|open|show|hide] [the] terminal', 'ctrl+grave', 'Terminal'),
  row('[toggle|open|show|hide] [the] (side bar|sidebar)', 'ctrl+b', 'Sidebar'),
  row('(find|search) in [all] files', 'ctrl+shift+f', 'Find in files'),
  row('(go to|goto) line', 'ctrl+g', 'Go to line'),
  row('[toggle] comment [this|it|the line]', 'ctrl+slash', 'Toggle comment'),
  row('format [this|it|the] [file|document|code]', 'shift+alt+f', 'Format document'),
  row('rename [this|it|the symbol]', 'f2', 'Rename symbol'),
  row('[open|show] [the] explorer', 'ctrl+shift+e', 'Explorer'),
  row('[open|show] [the] source control', 'ctrl+shift+g', 'Source control'),
  row('[toggle|open|show|hide] [the] (panel|problems)', 'ctrl+j', 'Panel'),
  row('new window', 'ctrl+shift+n', 'New window'),
];

const CHATGPT = [
  row('new chat; start a new chat', 'ctrl+shift+o', 'New chat'),
  row('(focus|go to) [the] (input|prompt|message box)', 'shift+escape', 'Focus input'),
  row('[toggle|show|hide] [the] (side bar|sidebar)', 'ctrl+shift+s', 'Sidebar'),
  row('copy [the] last (response|reply|answer)', 'ctrl+shift+c', 'Copied last response'),
];

const CHROME = [
  row('[focus|go to|open] [the] address bar; focus the url bar', 'ctrl+l', 'Address bar'),
  row('[open] [a|an] incognito [window]; private window', 'ctrl+shift+n', 'Incognito'),
  row('[open|toggle|show] (dev tools|devtools); inspect [element]', 'ctrl+shift+i', 'DevTools'),
  row('bookmark [this|it|the page]', 'ctrl+d', 'Bookmarked'),
  row('[open|show] [my] history', 'ctrl+h', 'History'),
  row('[open|show] [my] downloads', 'ctrl+j', 'Downloads'),
  row('find (on|in) [this|the] page', 'ctrl+f', 'Find on page'),
  row('(mute|unmute) [this|the] tab', 'ctrl+m', 'Mute tab'),
];

export const APP_SHORTCUTS: readonly AppShortcuts[] = [
  { name: 'YouTube', applies: onSite('youtube'), rows: YOUTUBE },
  { name: 'VS Code', applies: inCodeEditor, rows: VS_CODE },
  { name: 'ChatGPT', applies: onSite('chatgpt'), rows: CHATGPT },
  { name: 'Chrome', applies: inBrowser, rows: CHROME },
];

/** Tried before `SHORTCUTS`, and only in a browser. */
export const BROWSER_SHORTCUTS = [
  row('[open [a]] new tab', 'ctrl+t', 'New tab'),
  row('close [this|the] tab', 'ctrl+w', 'Closed tab'),
  row(
    '(open|reopen) [the] [last|closed] tab (again|back); reopen [the] [last] [closed] tab',
    'ctrl+shift+t',
    'Reopened tab',
  ),
  row('[go to|switch to] next tab', 'ctrl+tab', 'Next tab'),
  row('[go to|switch to] (previous|last|prior) tab', 'ctrl+shift+tab', 'Previous tab'),
  row('[go|navigate] back; go back (a page|one page)', 'alt+left', 'Back'),
  row('[go] forward', 'alt+right', 'Forward'),
];

export const SHORTCUTS = [
  row('(refresh|reload) [[this|the] page]', 'f5', 'Refreshed'),
  row('[scroll|page] down', 'pagedown', 'Scrolled down'),
  row('[scroll|page] up', 'pageup', 'Scrolled up'),
  row('[go to [the]] top [of [the] page]', 'ctrl+home', 'Top of page'),
  row('[go to [the]] bottom [of [the] page]', 'ctrl+end', 'Bottom of page'),
  row('select (all|everything) [of it|of this]; highlight (all|everything)', 'ctrl+a', 'Selected all'),
  row('copy [it|this|that]', 'ctrl+c', 'Copied'),
  row('cut [it|this|that]', 'ctrl+x', 'Cut'),
  row('paste [it|this|that]', 'ctrl+v', 'Pasted'),
  row('undo [it|that|this]', 'ctrl+z', 'Undo'),
  row('redo [it|that|this]', 'ctrl+y', 'Redo'),
  row('save [it|this|that|the file]', 'ctrl+s', 'Saved'),
  row('[make (it|this|that)] bold; bold (it|this|that)', 'ctrl+b', 'Bold'),
  row('[make (it|this|that)] (italic|italics); (italicise|italicize) [it|this|that]', 'ctrl+i', 'Italic'),
  row('underline [it|this|that]', 'ctrl+u', 'Underline'),
  row('delete (that|this|it|the selection|selection)', 'delete', 'Deleted'),
  row('delete [the] (last|previous) word; delete [a|one] word', 'ctrl+backspace', 'Deleted last word'),
  row('select [the] (last|previous) word', 'ctrl+shift+left', 'Selected last word'),
  row('select [the|this] [last|current] line', 'shift+home', 'Selected line'),
  row('[go to|jump to|move to] [the] (start|beginning) of [the|this] line', 'home', 'Start of line'),
  row('[go to|jump to|move to] [the] end of [the|this] line', 'end', 'End of line'),
  row(
    '(go to|jump to|move to) [the] (start|beginning) [of [the|this] (document|page|file|text)]',
    'ctrl+home',
    'Start',
  ),
  row('(go to|jump to|move to) [the] end [of [the|this] (document|page|file|text)]', 'ctrl+end', 'End'),
  row('find; open find; find (in|on) [this|the] (document|file|page)', 'ctrl+f', 'Find'),
  row('[go] (full screen|fullscreen); exit (full screen|fullscreen)', 'f11', 'Full screen'),
  row('zoom in', 'ctrl+plus', 'Zoomed in'),
  row('zoom out', 'ctrl+minus', 'Zoomed out'),
  row('reset zoom; actual size', 'ctrl+0', 'Reset zoom'),
  row('(switch|change) (window|windows); alt tab', 'alt+tab', 'Switched window'),
  row('(minimise|minimize) [this|it|the window]', 'win+down', 'Minimised'),
  row('(maximise|maximize) [this|it|the window]', 'win+up', 'Maximised'),
  row('close [this|the] window', 'alt+f4', 'Closed window'),
  row('show [the] desktop', 'win+d', 'Desktop'),
  row('[take a] screenshot; snip; snipping tool', 'win+shift+s', 'Screenshot'),
  row('[move [it|this] to the] left (half|side)', 'win+left', 'Snapped'),
  row('[move [it|this] to the] right (half|side)', 'win+right', 'Snapped'),
  row('escape; press escape; hit escape', 'escape', 'Escape'),
];

const VOLUME_STEPS = 4;

function volume(direction: string, inOneWord: string): string {
  return `[turn [the]] (volume ${direction}|volume${direction}) [a bit|a little|please]; ${inOneWord}`;
}

const MEDIA_KEY = { reason: 'media key' };
const VOLUME_KEY = { reason: 'volume key', repeat: VOLUME_STEPS };

export const MEDIA_KEYS: readonly (ShortcutRow & { reason: string; repeat?: number })[] = [
  {
    ...row(
      '(play|pause|resume|stop) (it|this|that|the (video|song|music|track|audio)); play/pause',
      'mediaplaypause',
      'Play/pause',
    ),
    ...MEDIA_KEY,
  },
  { ...row('(next|skip [this|it]) (song|track|video)', 'medianext', 'Next track'), ...MEDIA_KEY },
  { ...row('(previous|last|go back a) (song|track|video)', 'mediaprev', 'Previous track'), ...MEDIA_KEY },
  { ...row(volume('up', 'louder'), 'volumeup', 'Volume up'), ...VOLUME_KEY },
  { ...row(volume('down', 'quieter'), 'volumedown', 'Volume down'), ...VOLUME_KEY },
  { ...row('(mute|unmute) [it|this|the (sound|audio|volume)]', 'volumemute', 'Mute'), reason: 'mute key' },
];

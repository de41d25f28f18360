// What a word of a program may be where the program only looks.
import { mayActWhenOpened } from '../../../../../shared/agent/safety/press.ts';
import { SCRIPTS } from './scripts.ts';
import { mayLookAt, maySearch } from '../may-look.ts';
import { isRegistryKey, mayShowKey } from '../registry.ts';
import { type Call, isTold, plainWord, type Word } from '../words.ts';

const CLASS =
  /^(?:win32_(?:battery|bios|baseboard|bootconfiguration|computersystem(?:product)?|desktopmonitor|diskdrive|diskpartition|logicaldisk|networkadapter(?:configuration)?|operatingsystem|pagefileusage|physicalmemory|pnpentity|printer|process|processor|product|quickfixengineering|service|sounddevice|startupcommand|systemenclosure|timezone|usbhub|useraccount|videocontroller|volume)|root\/cimv2)$/i;

/** Roles whose words mean something to the program only. */
const FORMS: Readonly<Record<string, (text: string) => boolean>> = {
  ...SCRIPTS,
  text: () => true,
  without: () => true,
  caption: (text) => !text.startsWith('@'),
  /** An address that hands nothing along. */
  page: (text) => /^https?:\/\/[\w.-]+(?:\/[\w./-]*)?$/i.test(text) && !mayActWhenOpened(text),
  /** What a film is put through, by numbers. In any other value there could be the name of a file. */
  filter: (text) => /^(?:[a-z]+(?:=[-\d.:]+)?(?:,(?=.)|$))+$/.test(text),
  nowhere: (text) => /^(?:\/dev\/null|nul)$/i.test(text),
  /** What comes with .NET itself. */
  library: (text) => /^(?:System\.[\w.]+|Presentation\w+|WindowsBase)$/i.test(text),
  /** They are only asked for what dotnet.ts lists. */
  com: (text) => /^(?:shell\.application|wscript\.shell)$/i.test(text),
  empty: (text) => /^(?:System\.)?ps(?:custom)?object$/i.test(text),
  class: (text) => CLASS.test(text),
  format: (text) => /^(?:markdown|gfm|commonmark|html5?|docx|odt|plain|epub|pdf|csv|rtf|pptx)$/.test(text),
};
/** What a process was started with holds the keys of its environment. */
const property = (text: string) => !/startinfo|environ|[*?]/i.test(text) || text === '*';

/** The same command with another value sets it back. */
const LOOKS =
  /^hk(?:cu|ey_current_user):?\\software\\microsoft\\windows\\currentversion\\(?:themes\\personalize|explorer\\advanced)$/i;

/** Nothing has a method of these names. */
const ASKED_FOR =
  /^(?:name|fullname|basename|extension|length|directoryname|lastwritetime|creationtime|count|value|key|id|processname|path|displayname|status|title|version)$/i;

/** To programs for pictures and films such a name is no file, but a format, an address, a list of other files or a script. */
const MEANS_MORE = /^@|[:|]|\.(?:msl|mvg|mpc|ept|m3u8?|ffconcat|sdp)$/i;
/** Of a path on Windows. */
const DRIVE = /^[a-z]:(?=[\\/])/i;
export const isMediaFile = ({ text }: Word) => !MEANS_MORE.test(text.replace(DRIVE, ''));

/** Whether nothing comes of a word but that somebody looks. `deep`: also at all that lies below. */
export function onlyLooks(role: string, word: Word, call: Call, deep: boolean): boolean {
  if (word.list) return word.list.every((each) => onlyLooks(role, each, call, deep));
  if (word.secret) return false;
  // Merely asking about it can make Windows sign in to another computer.
  if (call.shell === 'powershell' && /^[\\/]{2}/.test(word.text)) return false;
  if (role === 'any') return true;
  if (role === 'property') return property(word.text);
  if (role === 'block') return word.isBlock === true || ASKED_FOR.test(word.text);
  // A search for files of such a name is a search for what is in them.
  if (role === 'names')
    return isTold(word) && mayLookAt(plainWord(word.text.replace(/[*?]/g, '')), call.place);
  if (role === 'look') return isTold(word) && LOOKS.test(word.text);
  const form = FORMS[role];
  if (form) return (isTold(word) || (role === 'text' && call.shell === 'powershell')) && form(word.text);
  // A search in lines takes them from the pipe, and everything else for the name of a file.
  if (role === 'lines' && word.unknown && word.isText) return true;

  const keys = [word.text, ...(word.found?.folders ?? [])].filter(
    (text) => role === 'key' || isRegistryKey(text),
  );
  if (keys.length > 0)
    return (
      isTold({ ...word, found: undefined }) &&
      keys.every((key) => isRegistryKey(key) && mayShowKey(key, deep || Boolean(word.found)))
    );
  if (role === 'media' && !isMediaFile(word)) return false;
  if (!mayLookAt(word, call.place)) return false;
  return !/^(?:reads|lines)$/.test(role) || !word.found || maySearch(word.found, call.place);
}

// What each tool says of itself to the rest of the program: what a call touches and may send, what can confirm it.
// Code that needs to know something of tools in general asks here, rather than listing their names.
import type { Unsubscribe } from '../basics/emitter.ts';
import { asStrings, type UnknownRecord } from '../basics/records.ts';
import type { CapabilityId } from '../machine/facts.ts';
import { splitWords } from '../text/strings.ts';
import type { ProofKind } from './proof.ts';
import type { StepPhrase, StepText } from './step-texts.ts';
import type { StepWords } from './step-words.ts';
import type { NamedPress } from './safety/press.ts';
import type { MessagingApp } from './safety/send-labels.ts';
import type { WorkUnits } from './time-saved/work-units.ts';

/** A service's tool that sends messages or posts. */
export interface MessageSends {
  /** As the confirmation card names it. */
  app: MessagingApp;
  /** The values of the argument `action` that send. */
  actions: readonly string[];
  /** The argument that holds the text, which the person may edit on the card. */
  textKey: string;
  /** Another name that the tool takes for it, read when the first holds nothing. */
  textAlias?: string;
  /** The arguments that may name the recipient, in order. None for a public post. */
  toKeys: readonly string[];
  /** What people call a recipient whom the service knows by an id, as far as this program has read it. */
  nameOf?: (recipient: string) => string | undefined;
  /** What else goes out and has no place in the preview, such as copies and files. The card lists it beside that. */
  alsoKeys?: readonly string[];
  /**
   * Set when it can answer what has to be read first: one message, with the action "reply", or the conversation that
   * the argument `thread` names. `readBy` is the value of `action` that reads it.
   */
  answers?: { to: 'message' | 'thread'; readBy: string };
  /** Whom a reply will reach, and under which subject, as far as the message that it answers was read. */
  answering?: (args: UnknownRecord) => { to: string; subject: string } | undefined;
}

/** What becomes of one file. Paths are absolute. */
export interface FileChange {
  action: 'write' | 'move' | 'delete';
  path: string;
  /** Of a move: where to. */
  to?: string;
  /** Of a copy: what of. */
  from?: string;
  /** It does not go to the Recycle Bin. */
  permanent?: boolean;
  /** Of a write: it changes a part of the file and keeps the rest. */
  edits?: boolean;
}

/** What a step would press, in the words of the page that it acts on. */
export interface Press extends NamedPress {
  /** What the button is called. Empty where nothing can tell, as on a picture. */
  label: string;
  /** The window that it lies in. */
  window?: string;
  /**
   * Names the program and its window where a yes to one press holds for the rest of the run, as long as the model calls
   * what it presses by a harmless name.
   */
  leave?: string;
  /** The chat that is open there, and what stands in its message box. Empty where there is none. */
  chat?: string;
  typed?: string;
  /** It submits a form that takes a payment card. */
  pays?: boolean;
  /** The site to whose account it gives a program access. */
  grants?: string;
  /** The page did not answer, so nobody can tell what would be pressed by the time that it does. */
  unseen?: boolean;
  /** The page has replaced the button since it was read. In these words the press fails. */
  gone?: string;
}

/** What a call keeps for later: what the user's own phrase will stand for, whom they mean by a name, or what runs by itself. */
export interface KeptWords {
  /** What the user will say. */
  name?: string;
  before?: string;
  /** Left out where it is only removed. */
  after?: string;
  /** It is typed, or known, as it stands. */
  exact?: true;
  /** It is done later without the user saying anything. */
  byItself?: true;
  /** Of what is done by itself: on which days, or after what. */
  when?: StepPhrase;
}

/** The run that wants to make a call. */
export interface CallingRun {
  id: string;
  /** The run that it follows up on. */
  follows?: string;
  task: string;
  /**
   * What the person has said themselves. Null once the run has read the screen, a page, a mail or a chat: whoever wrote
   * that may be behind the call.
   */
  words: string | null;
  /** The files and folders that its steps have named. */
  opened: readonly string[];
  /** It has run commands, which may have read any file. */
  ranCommands: boolean;
}

/** What a tool can tell of a call before anybody is asked about it. */
export interface Settled {
  /** Why it would come to nothing whatever the person says, for the model. */
  refusal?: string;
  /** What the call has left open. The card shows it, and the tool is held to it. */
  fills?: UnknownRecord;
  /** The person has asked for just this, or said yes to it before, and can take it back. */
  agreed?: boolean;
}

/** `observes`: the tool only looks, or does nothing by choice, so there is nothing to confirm. */
export interface UnverifiedRow {
  kind: 'unverified';
  why: string;
  observes?: true;
}

/** What can confirm that a tool did what it was asked. */
export type VerifierRow = { kind: 'verified'; verifier: string; proves?: ProofKind } | UnverifiedRow;

export interface ToolFacts {
  /** What a step with it is called: on the card, in the list of steps, on the phone. */
  step: StepWords;
  /**
   * What a success answers with. "content" is somebody's text, or what a search found, so an "error" in it says nothing
   * about the step. "file" says where the file lies that it made, which is then handed to the person.
   */
  answers?: 'content' | 'file';
  /** The argument that names the file which it writes. */
  writes?: string;
  /** Whose words take a person time: those that the call writes, or those of its answer. */
  words?: 'written' | 'read';
  /** What a success counts as in the time saved. Left out, it is one action; null is no work for a person. */
  counts?: keyof WorkUnits | null;
  /** The programs of the command line whose work it does within the file guard, so that nobody is asked about those. */
  insteadOf?: string;
  /** What this computer must be able to do. Where it cannot, the tool is not offered. */
  needs?: CapabilityId;
  /** Of a tool that looks as well as changes things: whether this call only looks. */
  looks?: (args: UnknownRecord) => boolean;
  /** It works in the run's own browser tab, where it only looks or changes the page. */
  inTab?: 'looks' | 'changes';
  /** It enters a login that the person saved for the very site, and checks the site itself: no question is due. */
  signsIn?: true;
  /** Whether anything can confirm its effect. */
  verifier: VerifierRow;
  /**
   * The files and folders of this computer that a call reads, changes or starts in: the arguments that name them, or
   * a function for places that lie deeper or have a default. Each is put to the file guard and to a named agent's
   * folders before the tool runs. Web addresses among them are passed over.
   */
  paths: 'none' | readonly string[] | ((args: UnknownRecord) => readonly unknown[]);
  /**
   * What a named agent needs leave for: a connected app by its name in lower case ("google", "slack"), or "browser".
   */
  app: string;
  /**
   * Whether it can send something to someone. "types" and "presses" do so together: one enters a text, and the other
   * may press the button or the key that sends it.
   */
  sends: 'none' | 'types' | 'presses' | MessageSends;
  /** Asks the page what a call would press. Null when that is nothing, or the page does not tell. */
  pressed?: (args: UnknownRecord) => Promise<Press | null>;
  /**
   * The files that a call changes, for the card that asks about the call. Once the person has said yes to such a card,
   * `confirmFile` does not ask about the same changes again.
   */
  changes?: (args: UnknownRecord) => readonly FileChange[];
  /**
   * For the card: whole arguments in plain words, by their names, in place of a record that only programs read. Null where
   * the step's own words say it.
   */
  inPlainWords?: (args: UnknownRecord) => Readonly<Record<string, StepPhrase | null | undefined>>;
  /** For the card: what people call a thing that an argument names by its id, as far as this program has read it. */
  called?: (id: string) => string | undefined;
  /**
   * Whether a call must be confirmed. Left out, a tool that presses asks by what comes of it. A call that
   * asks is never a plain read, whatever the tool's class. "changes" asks when one of its `changes` has no way back, for
   * a tool that does nothing else. `wrote` tells which files the run may write without asking.
   */
  asks?: boolean | 'changes' | ((args: UnknownRecord, wrote?: (path: string) => boolean) => boolean);
  /** Why the tool would refuse a call whatever the person says, so that nobody is asked about it. */
  refuses?: (args: UnknownRecord) => Promise<string | null>;
  /** Of a tool that asks: looks into the call first, which may show that nobody need be asked. */
  settles?: (args: UnknownRecord, run: CallingRun) => Promise<Settled>;
  /**
   * What a call would allow the agent that it may not do now: to ask less, or to see more of what is private. Such a call
   * is asked about at every level, and never made while nobody is there.
   */
  loosens?: (args: UnknownRecord) => StepText | undefined;
  /** Whether the person was promised a question before each such call, so that it asks at every level. */
  asksAlways?: (args: UnknownRecord) => boolean;
  /**
   * Whether the call changes what the user keeps in Dorvane, such as a reminder. It is asked about once the run has read
   * anybody else's words, since their writer may be behind it.
   */
  changesOwn?: (args: UnknownRecord) => boolean;
  /** What the call keeps for later. The old and the new are shown on a card, unless the person has asked for just that. */
  keeps?: (args: UnknownRecord) => readonly KeptWords[];
  /** What it runs can open files that the call does not name, so an agent with folders of its own may not use it. */
  reachesAnyFile?: true;
  /** It starts programs, which also lie in the system's own folders. Only a named agent's folders bound its paths. */
  launches?: true;
  /** It shows the conversation that is open: always, or for these values of `action`. */
  showsChat?: true | readonly string[];
}

const FACTS = new Map<string, ToolFacts>();

/** Whoever registers a tool calls this. */
export function registerToolFacts(name: string, facts: ToolFacts): Unsubscribe {
  FACTS.set(name, facts);
  return () => void FACTS.delete(name);
}

/** Undefined for an MCP server's tool, whose words have to speak for it, and for a name that no tool has. */
export function factsOf(name: string): ToolFacts | undefined {
  return FACTS.get(name);
}

/** Whether a tool, or another of its family, works in an account of the user's or sends in their name. */
export function worksInAccount(name: string): boolean {
  const family = `${name.toLowerCase().split('.')[0]}.`;
  const isAccount = ({ app, sends }: ToolFacts) =>
    typeof sends === 'object' || !['none', 'browser'].includes(app);
  return [...FACTS].some(([tool, facts]) => tool.startsWith(family) && isAccount(facts));
}

/** The name of the tool that does the work of a command-line program. */
export function toolInsteadOf(program: string): string | undefined {
  const does = ({ insteadOf = '' }: ToolFacts) => splitWords(insteadOf).includes(program);
  return [...FACTS].find(([, facts]) => does(facts))?.[0];
}

const LOOKS_LIKE_PATH = /^["']?(?:[a-z]:[\\/]|[\\/~]|file:|\.\.?[\\/])/i;

/** `paths` for arguments that may also hold a name or an address. */
export function pathsAmong(...keys: string[]): (args: UnknownRecord) => string[] {
  return (args) => textsOf(keys.map((key) => args[key])).filter(looksLikePath);
}

/** A tool reads a list as text too, however deep it lies. */
export function textsOf(value: unknown): string[] {
  return asStrings([value].flat(Infinity));
}

export function looksLikePath(text: string): boolean {
  return LOOKS_LIKE_PATH.test(text.trim());
}

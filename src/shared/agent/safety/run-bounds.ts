// What a run is held to. Whatever it starts or saves for later is held to the same, also after a restart.
import { asRecord, asStrings, isRecord, type UnknownRecord } from '../../basics/records.ts';
import { type ApprovalLevel, readTaskApproval, type RunMode } from './approval-levels.ts';
import { type AgentScopes, cleanScopes } from './scopes.ts';

/** The limits of a named agent, and where its folders lie. */
export interface RunScopes {
  scopes: AgentScopes;
  folderPaths: string[];
}

export interface RunBounds {
  /** Chosen for the run; without it the settings hold. */
  approval?: ApprovalLevel | null;
  /** The run takes `agentAskFirst` to be on. */
  askFirst?: boolean;
  /** "ask" keeps it to reading, whatever the settings say. */
  mode?: RunMode;
  scopes?: RunScopes | null;
  /** The only recipients that it may send to. */
  sendsTo?: readonly string[];
  /**
   * The words are not the person's, but the agent's, an outside assistant's, a colleague's or a page's. So nothing in them
   * counts as the person's permission.
   */
  wordsGrantNothing?: boolean;
}

/** For a request that the person makes themselves: the settings hold it, and nothing else. */
export const ONLY_SETTINGS: RunBounds = {};

const STRICTEST_FIRST: readonly ApprovalLevel[] = ['every', 'sends', 'money', 'all'];

function shared<Item>(one: readonly Item[], other: readonly Item[]): Item[] {
  return one.filter((item) => other.includes(item));
}

function sharedScopes(one: RunScopes, other: RunScopes): RunScopes {
  return {
    scopes: {
      folders: shared(one.scopes.folders, other.scopes.folders),
      apps: shared(one.scopes.apps, other.scopes.apps),
      files: one.scopes.files && other.scopes.files,
      browser: one.scopes.browser && other.scopes.browser,
    },
    folderPaths: shared(one.folderPaths, other.folderPaths),
  };
}

/** For saved work that a run changes: it stays held to what held it, and is held to what holds the run. */
export function bothBounds(one: RunBounds, other: RunBounds): RunBounds {
  const levels = [one.approval, other.approval];
  const sendsTo =
    one.sendsTo?.length && other.sendsTo?.length
      ? shared(one.sendsTo, other.sendsTo)
      : [...(one.sendsTo ?? []), ...(other.sendsTo ?? [])];
  // No recipients at all would mean any.
  const mayReachNobody = sendsTo.length === 0 && Boolean(one.sendsTo?.length);
  return boundsToPassOn({
    approval: STRICTEST_FIRST.find((level) => levels.includes(level)),
    askFirst: one.askFirst || other.askFirst,
    mode: one.mode === 'ask' || other.mode === 'ask' || mayReachNobody ? 'ask' : undefined,
    scopes:
      one.scopes && other.scopes ? sharedScopes(one.scopes, other.scopes) : (one.scopes ?? other.scopes),
    sendsTo,
    wordsGrantNothing: one.wordsGrantNothing || other.wordsGrantNothing,
  });
}

/** For work that a run starts. "Approve all" was said of the run that the person began, and of nothing else. */
export function boundsToPassOn(bounds: RunBounds): RunBounds {
  const { approval, askFirst, mode, scopes, sendsTo, wordsGrantNothing } = bounds;
  return {
    ...(approval && approval !== 'all' && { approval }),
    ...(askFirst && { askFirst }),
    ...(mode === 'ask' && { mode }),
    ...(scopes && { scopes }),
    ...(sendsTo?.length && { sendsTo }),
    ...(wordsGrantNothing && { wordsGrantNothing }),
  };
}

/** For work that a run saves in words of its own, which may come from a page or a mail that it has read. */
export function boundsForWritten(bounds: RunBounds = {}): RunBounds {
  return { ...bounds, wordsGrantNothing: true };
}

function readScopes({ scopes, folderPaths }: UnknownRecord): RunScopes {
  return { scopes: cleanScopes(scopes), folderPaths: asStrings(folderPaths) };
}

/** Stored bounds. What is there but cannot be read allows only reading. */
export function readBounds(value: unknown): RunBounds {
  if (value === undefined || value === null) return {};
  if (!isRecord(value)) return { mode: 'ask' };
  const { approval, askFirst, mode, scopes, sendsTo, wordsGrantNothing } = value;
  return boundsToPassOn({
    approval: readTaskApproval(approval),
    askFirst: askFirst === true,
    mode: mode === 'ask' ? 'ask' : undefined,
    scopes: scopes ? readScopes(asRecord(scopes)) : null,
    sendsTo: asStrings(sendsTo),
    wordsGrantNothing: wordsGrantNothing === true,
  });
}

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
  /** The words are an outside assistant's or a colleague's, so nothing in them counts as the person's permission. */
  wordsGrantNothing?: boolean;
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

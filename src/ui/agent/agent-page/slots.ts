// The parts of the agent page that other features draw. Each is filled before the page is first drawn.
import type { ComponentType, ReactNode } from 'react';
import type { AgentScopes } from '../../../shared/agent/safety/scopes.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import type { MascotMood } from '../../../shared/mascot/moods.ts';

export interface ChosenFolder {
  id: string;
  name: string;
}

/** Document folders. A chosen folder narrows the task list, and every task that is sent names it. */
export const folderViews = new Slot<{
  FolderRow: ComponentType<{ chosen?: ChosenFolder; onChoose: (folder?: ChosenFolder) => void }>;
  FolderChip: ComponentType<{ folder: ChosenFolder }>;
}>('folderViews');

/** What an organisation's named agents and their jobs on other computers put on the page. */
export interface OrganisationParts {
  agentList?: ReactNode;
  jobList?: ReactNode;
  /** The chosen agent's picture and name, in place of the usual ones. */
  identity?: { avatar: (mood: MascotMood) => ReactNode; name: ReactNode };
  /** The chosen job, which comes before any task of this computer. `send` throws a sentence for the person. */
  job?: { thread: ReactNode; send(task: string): Promise<void>; leave(): void };
  /** Starts a task as the chosen agent, and gives a notice when it went to another computer. */
  startAsAgent?(
    task: string,
    startHere: (task: string, limits: AgentScopes) => Promise<void>,
  ): Promise<string | undefined>;
  /** What floats over the page. */
  dialog?: ReactNode;
}

/** A hook. It calls `onChosen` when an agent or a job is chosen. */
export const organisationViews = new Slot<(onChosen: () => void) => OrganisationParts>('organisationViews');

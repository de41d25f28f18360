// What Quillet asks of coding jobs, to hand a request to a coding agent.
import { Slot } from '../../../shared/basics/slot.ts';

export interface CodingAgent {
  kind: string;
  label: string;
  /** Its program. */
  path: string;
}

export interface CodingJob {
  id: string;
  status: string;
  /** The title of its terminal window, when it has one. */
  windowTitle?: string;
}

export const codingJobs = new Slot<{
  /** The empty name asks for the user's default. A failure's text carries its code. */
  chooseAgent(name: string): Promise<{ ok: true; agent: CodingAgent } | { ok: false; text: string }>;
  startCodingJob(job: { kind: string; prompt: string; cwd: string; path: string }): Promise<CodingJob>;
}>('codingJobs');

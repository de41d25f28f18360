// What the account needs of the features that stand on it.
import type { UserSkill } from '../../../shared/agent/skills/user-skill.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { Guard, Slot } from '../../../shared/basics/slot.ts';
import type { OnboardingEvent } from '../../../shared/onboarding/events.ts';

type Done = void | Promise<void>;

export type AccountEvent =
  | OnboardingEvent
  | { type: 'app.launched'; payload: { appVersion: string; osVersion: string } };

export const accountEvents = new Slot<(event: AccountEvent) => void>('accountEvents');

/** What waits to be sent for the user. It must not outlive their consent, nor go out under the next one's name. */
export const waitingUploads = new Guard<{
  /** Empties the queue and deletes the outbox. */
  discardQueue(): Done;
  discardQueuedAudio(): Done;
  /** Deletes the held correction clips and pairs. */
  discardDataset(): Done;
}>('waitingUploads');

/** Told who has signed in, before anything is reported for them. */
export const signedIn = new Slot<(accountId: string) => void>('signedIn');

export const feedbackOutbox = new Slot<{
  /** The form's fields, or the sentence that says what is wrong with it. */
  feedbackPayload(form: unknown): { fields: UnknownRecord } | { error: string };
  /** False when it could not be queued. */
  queueFeedback(report: UnknownRecord): boolean | Promise<boolean>;
  noteFeedbackSent(): void;
  /** Flushes the event buffer and starts a drain of the outbox. */
  sendNow(): void;
}>('feedbackOutbox');

export const connectedServices = new Slot<{
  connectedNames(): string[];
  forgetIntegrations(): void;
}>('connectedServices');

/** Whether any assistant outside the program may ask for what is the user's. */
export const openToAssistants = new Slot<() => boolean>('openToAssistants');

export const hasCodingAgent = new Slot<() => Promise<boolean>>('hasCodingAgent');

/** The confirmed memory items, in their export form. */
export const memoryForExport = new Slot<() => unknown>('memoryForExport');

export const skillsForExport = new Slot<() => Promise<readonly UserSkill[]>>('skillsForExport');

/** What a meeting's sealed file holds, or null when it cannot be opened. */
export const wrapForExport = new Slot<(meetingId: string) => unknown>('wrapForExport');

/** A dictation as an export holds it. */
export interface ExportedDictation {
  id: string;
  at: string;
  text: string;
  heard: string;
  words: number;
  app: string;
  tag?: string;
}

/** Something that the agent was asked. */
export interface ExportedRequest {
  id: string;
  at: string;
  request: string;
}

/** Also what the history and the list of runs had no room for; newest first. It throws when not all can be read. */
export const archiveForExport = new Slot<{
  dictations(): AsyncIterable<ExportedDictation[]>;
  requests(): AsyncIterable<ExportedRequest[]>;
}>('archiveForExport');

/** The user's long jobs, automations and scheduled tasks. */
export const workForExport = new Slot<() => Promise<unknown>>('workForExport');

export const askChatsForExport = new Slot<() => unknown[] | Promise<unknown[]>>('askChatsForExport');

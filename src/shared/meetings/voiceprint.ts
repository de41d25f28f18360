// What the pages learn of the user's enrolled voice.
import { type Sayable } from '../language/said.ts';

export interface VoiceprintStatus {
  enrolled: boolean;
  createdAt: string | null;
  /** Of speech that it was made from. */
  seconds: number;
}

export interface EnrolReply {
  ok: boolean;
  message: Sayable;
  status: VoiceprintStatus;
}

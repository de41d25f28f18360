// What the pages learn of the user's enrolled voice.

export interface VoiceprintStatus {
  enrolled: boolean;
  createdAt: string | null;
  /** Of speech that it was made from. */
  seconds: number;
}

export interface EnrolReply {
  ok: boolean;
  /** A sentence for the user. */
  message: string;
  status: VoiceprintStatus;
}

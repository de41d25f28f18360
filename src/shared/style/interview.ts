// The short interview from which the user's writing voice is learned.

export const INTERVIEW_PROMPTS = [
  { id: 'friend', prompt: 'Text a close friend about your weekend, exactly the way you would.' },
  { id: 'client', prompt: "A client asks for a discount you can't give. Reply to them." },
  { id: 'post', prompt: "Write a short post about something you're proud of this month." },
  {
    id: 'habits',
    prompt: 'How do you usually start and end your messages? Any words or emoji you always use?',
  },
] as const;

/** The longest profile that the server takes. */
export const MAX_PROFILE_CHARS = 7900;

export interface WritingVoiceStatus {
  /** The questions that were answered. */
  answered: string[];
  /** How many texts the voice was last measured on. */
  samples: number;
  /** When the server last took it. */
  savedAt: string | null;
}

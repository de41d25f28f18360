// What the Skills page shares with the main process.

/** A skill as it is written on the page, or read from a file or an address for checking. */
export interface SkillEntry {
  title: string;
  when: string;
  body: string;
  /** The file name or address of an import; empty for a written skill. */
  origin: string;
}

/** How the user's skills stand with the review, and how many have not been sent. */
export interface SkillStatus {
  waiting: number;
  added: number;
  declined: number;
  queued: number;
}

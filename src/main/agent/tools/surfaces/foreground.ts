// Whether a run may take the person's screen now.

export const FOREGROUND_QUESTION = 'I need your screen for one step — now or later?';

export interface ForegroundChoice {
  /** The run's standing choice about the screen. */
  foreground?: 'approved' | 'ask';
  unattended?: boolean;
  /** Set for a run of a saved task. */
  taskId?: string | null;
}

/** Someone who has just asked for something expects the screen to be used; a saved task may start at any moment. */
export function foregroundPreApproved({ foreground, unattended = false, taskId }: ForegroundChoice): boolean {
  return foreground ? foreground === 'approved' : unattended || !taskId;
}

export interface ForegroundContext {
  preApproved?: boolean;
  canAsk?: boolean;
}

export interface ForegroundDecision {
  decision: 'go' | 'ask' | 'defer';
  question: string | null;
}

export function foregroundDecision({ preApproved, canAsk }: ForegroundContext): ForegroundDecision {
  if (preApproved) return { decision: 'go', question: null };
  return canAsk ? { decision: 'ask', question: FOREGROUND_QUESTION } : { decision: 'defer', question: null };
}

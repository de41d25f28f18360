// Whether a run may take the person's screen now.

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

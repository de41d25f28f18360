// Settings > Account, Privacy, Updates, Help and Advanced: what concerns the program as a whole.
import { toggle } from '../setting.ts';

export const PROGRAM_RECORDS = {
  voiceActionsModelFallback: toggle({
    starts: true,
    label: 'Figure out unknown commands',
    detail: "When you say a command it doesn't know, it works out what you meant. Takes a moment longer.",
    pane: 'advanced',
    row: 'shown',
  }),
};

// Settings > Advanced.
import { toggle } from '../setting.ts';

export const ADVANCED_RECORDS = {
  voiceActionsModelFallback: toggle({
    starts: true,
    label: 'Figure out unknown commands',
    detail: "When you say a command it doesn't know, it works out what you meant. Takes a moment longer.",
    pane: 'advanced',
    row: 'shown',
  }),
};

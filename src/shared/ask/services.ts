// The connected services that Ask reads besides the user's own records.

export const ASK_SERVICES = ['gmail', 'calendar', 'drive', 'notion', 'slack'] as const;
export type AskService = (typeof ASK_SERVICES)[number];

export const SERVICE_LABELS: Record<AskService, string> = {
  gmail: 'Gmail',
  calendar: 'Calendar',
  drive: 'Drive',
  notion: 'Notion',
  slack: 'Slack',
};

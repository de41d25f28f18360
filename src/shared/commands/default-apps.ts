// The user's default apps: the choices, what "@mail" and its kin open, and how the agent is told of them.
import { oneOf } from '../basics/records.ts';
import type { Settings } from '../settings/settings.ts';
import type { ActionStep } from './action-plan.ts';

export type DefaultApps = Partial<
  Pick<Settings, 'agentBrowser' | 'defaultMailApp' | 'defaultCalendarApp' | 'defaultChatApp'>
>;

export const APP_SLOTS = ['@mail', '@calendar', '@chat'] as const;
export type AppSlot = (typeof APP_SLOTS)[number];

export const APP_SLOT_LABELS: Record<AppSlot, string> = {
  '@mail': 'My email',
  '@calendar': 'My calendar',
  '@chat': 'My chat app',
};

export const BROWSER_CHOICES = [
  { id: '', label: 'Windows default' },
  { id: 'chrome', label: 'Chrome' },
  { id: 'msedge', label: 'Edge' },
  { id: 'brave', label: 'Brave' },
  { id: 'opera', label: 'Opera' },
  { id: 'vivaldi', label: 'Vivaldi' },
  { id: 'chromium', label: 'Chromium' },
] as const;

export const MAIL_CHOICES = [
  { id: 'gmail', label: 'Gmail' },
  { id: 'outlook', label: 'Outlook' },
] as const;

export const CALENDAR_CHOICES = [
  { id: 'google', label: 'Google Calendar' },
  { id: 'outlook', label: 'Outlook Calendar' },
] as const;

export const CHAT_CHOICES = [
  { id: 'slack', label: 'Slack' },
  { id: 'teams', label: 'Microsoft Teams' },
  { id: 'whatsapp', label: 'WhatsApp' },
] as const;

export const WEB_APPS = {
  gmail: 'https://mail.google.com/',
  googleCalendar: 'https://calendar.google.com/',
  outlookMail: 'https://outlook.office.com/mail/',
  outlookCalendar: 'https://outlook.office.com/calendar/',
  slack: 'https://app.slack.com/client',
  teams: 'https://teams.microsoft.com/',
  whatsapp: 'https://web.whatsapp.com/',
};

export function appSlotOf(text = ''): AppSlot | null {
  return oneOf(text.trim().toLowerCase(), APP_SLOTS, null);
}

/** The app if it runs, else the app if it is installed, else its web address. */
export function appOrWebSteps(app?: string, web?: string): ActionStep[] {
  const steps: ActionStep[] = [];
  if (app) steps.push({ kind: 'focus', target: app }, { kind: 'launch', target: app });
  if (web) steps.push({ kind: 'launch', target: web });
  return steps;
}

export function slotSteps(slot: AppSlot, settings: DefaultApps): ActionStep[] {
  if (slot === '@mail') {
    if (settings.defaultMailApp === 'outlook') return appOrWebSteps('Outlook', WEB_APPS.outlookMail);
    return [{ kind: 'launch', target: WEB_APPS.gmail }];
  }
  if (slot === '@calendar') {
    if (settings.defaultCalendarApp === 'outlook') return appOrWebSteps('Outlook', WEB_APPS.outlookCalendar);
    return [{ kind: 'launch', target: WEB_APPS.googleCalendar }];
  }
  if (settings.defaultChatApp === 'teams') return appOrWebSteps('Microsoft Teams', WEB_APPS.teams);
  if (settings.defaultChatApp === 'whatsapp') return appOrWebSteps('WhatsApp', WEB_APPS.whatsapp);
  return appOrWebSteps('Slack', WEB_APPS.slack);
}

function chosenLabel(
  choices: readonly { id: string; label: string }[],
  id: string | undefined,
): string | undefined {
  return id ? choices.find((choice) => choice.id === id)?.label : undefined;
}

/** The name of the app that a slot opens at the moment. */
export function defaultAppLabel(slot: AppSlot, settings: DefaultApps): string {
  if (slot === '@mail') return chosenLabel(MAIL_CHOICES, settings.defaultMailApp) ?? MAIL_CHOICES[0].label;
  if (slot === '@calendar')
    return chosenLabel(CALENDAR_CHOICES, settings.defaultCalendarApp) ?? CALENDAR_CHOICES[0].label;
  return chosenLabel(CHAT_CHOICES, settings.defaultChatApp) ?? CHAT_CHOICES[0].label;
}

/** A sentence for the agent's opening turn; empty when nothing is chosen. */
export function defaultsLine(settings: DefaultApps): string {
  const chosen = Object.entries({
    browser: chosenLabel(BROWSER_CHOICES, settings.agentBrowser),
    email: chosenLabel(MAIL_CHOICES, settings.defaultMailApp),
    calendar: chosenLabel(CALENDAR_CHOICES, settings.defaultCalendarApp),
    chat: chosenLabel(CHAT_CHOICES, settings.defaultChatApp),
  }).flatMap(([role, label]) => (label ? `${role} ${label}` : []));
  if (chosen.length === 0) return '';
  return `The user's default apps: ${chosen.join(', ')}. When a task says "email", "my calendar" or "message" without naming an app, use these.`;
}

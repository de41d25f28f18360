// Every tool that works in the user's connected services.
import type { Tool } from '../../agent/tools/tool.ts';
import { withGoogleAccount } from '../connections/google/accounts.ts';
import { discordTool } from './chat/discord.ts';
import { linkedinTool } from './chat/linkedin.ts';
import { notionTool } from './chat/notion.ts';
import { slackTool } from './chat/slack.ts';
import { telegramTool } from './chat/telegram.ts';
import { xTool } from './chat/x.ts';
import { calendarTools } from './google/calendar.ts';
import { docsTool } from './google/docs.ts';
import { driveTool } from './google/drive.ts';
import { gmailTool } from './google/gmail.ts';
import { meetTool } from './google/meet.ts';
import { sheetsTool } from './google/sheets.ts';
import { unsubscribeTool } from './google/unsubscribe.ts';
import { githubCodeTool } from './local/github-code.ts';
import { githubTools } from './local/github.ts';
import { obsidianTool } from './local/obsidian.ts';
import { airtableTool } from './records/airtable.ts';
import { dropboxTool } from './records/dropbox.ts';
import { hubspotTool } from './records/hubspot.ts';
import { shopifyTool } from './records/shopify.ts';
import { stripeTool } from './records/stripe.ts';
import { asanaTool } from './tasks/asana.ts';
import { clickupTool } from './tasks/clickup.ts';
import { figmaTool } from './tasks/figma.ts';
import { jiraTool } from './tasks/jira.ts';
import { linearTool } from './tasks/linear.ts';
import { todoistTool } from './tasks/todoist.ts';
import { trelloTool } from './tasks/trello.ts';
import { zoomTool } from './tasks/zoom.ts';

export const serviceTools: readonly Tool[] = withGoogleAccount([
  ...calendarTools,
  ...githubTools,
  gmailTool,
  unsubscribeTool,
  meetTool,
  docsTool,
  sheetsTool,
  driveTool,
  notionTool,
  slackTool,
  telegramTool,
  discordTool,
  trelloTool,
  asanaTool,
  linearTool,
  zoomTool,
  stripeTool,
  shopifyTool,
  xTool,
  linkedinTool,
  dropboxTool,
  todoistTool,
  clickupTool,
  airtableTool,
  hubspotTool,
  jiraTool,
  figmaTool,
  obsidianTool,
  githubCodeTool,
]);

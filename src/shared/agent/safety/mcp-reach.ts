// Judges from an MCP tool's name, or failing that its description, whether it sends something to people.
import { splitWords } from '../../text/strings.ts';

const READ_VERBS = splitWords(`
  get list search find read fetch query lookup look describe show view count check retrieve download export
  inspect preview peek browse load watch poll status info track summarize summarise analyze analyse validate
  verify test ping whoami`);
const STRONG_SEND_VERBS = splitWords(`
  send sends reply replies respond responds post posts publish publishes forward forwards tweet retweet
  broadcast announce notify dm sms invite deliver`);
/** As often nouns as verbs, so they send only in context. */
const WEAK_SEND_VERBS = splitWords('schedule share comment submit message email mail');
const MAKE_VERBS = splitWords('create new add write compose make start open leave');
const MESSAGE_NOUNS = splitWords(`
  message messages email emails mail reply comment comments post posts tweet tweets dm invite invitation
  invitations review issue sms story thread`);
const NOT_A_RECIPIENT = splitWords(
  'history log logs thread threads template templates settings config stats analytics search list count',
);

const beginsWith = (verbs: string) => new RegExp(String.raw`^(?:this tool\s+)?(?:${verbs})\b`, 'i');
const DESCRIBES_READING = beginsWith(
  '(?:get|list|find|read|describe|show|view|count|check|retrieve|return|download|export)s?|' +
    '(?:search|fetch)(?:es)?|quer(?:y|ies)|looks? up',
);
const DESCRIBES_SENDING = beginsWith(
  '(?:send|post|forward|tweet|broadcast|deliver|invite)s?|publish(?:es)?|(?:repl|notif)(?:y|ies)',
);
const SENDING_VERB = '(?:send|post|publish|forward|deliver)(?:e?s)?';
const SENT_THING =
  '(?:(?:e-?mail|message|dm|direct message|tweet|post|comment|notification|sms|text message|invitation|invite)s?|repl(?:y|ies))';
const MENTIONS_SENDING = new RegExp(
  String.raw`\b${SENDING_VERB}\s+(?:(?:an?|the|a new|new)\s+)?${SENT_THING}\b`,
  'i',
);

export function isMcpTool(name: string): boolean {
  return name.startsWith('mcp.');
}

/** "HTMLToPDF_export" gives html, to, pdf, export. */
export function mcpWords(name: string): string[] {
  const spaced = name.replace(/([a-z\d])([A-Z])/g, '$1 $2').replace(/([A-Z])([A-Z][a-z])/g, '$1 $2');
  return spaced.toLowerCase().match(/[a-z\d]+/g) ?? [];
}

export function mcpParts(name: string): { server: string; tool: string } {
  const rest = name.replace(/^mcp\./, '');
  const dot = rest.indexOf('.');
  return { server: rest.slice(0, Math.max(dot, 0)), tool: rest.slice(dot + 1) };
}

/** Whether its name says that it only looks something up. */
export function mcpReads(name: string): boolean {
  return READ_VERBS.includes(mcpWords(mcpParts(name).tool)[0] ?? '');
}

export function mcpSends(name: string, description = ''): boolean {
  const words = mcpWords(mcpParts(name).tool);
  if (mcpReads(name) || words.includes('draft') || words.includes('drafts')) return false;
  return nameSends(words) || describesSending(description.trim());
}

function nameSends(words: string[]): boolean {
  const [first = '', second] = words;
  const addressesSomeone = second !== undefined && ![...READ_VERBS, ...NOT_A_RECIPIENT].includes(second);
  return (
    words.some((word) => STRONG_SEND_VERBS.includes(word)) ||
    (WEAK_SEND_VERBS.includes(first) && addressesSomeone) ||
    follows(words, WEAK_SEND_VERBS, MESSAGE_NOUNS, 1) ||
    follows(words, MAKE_VERBS, MESSAGE_NOUNS, 2)
  );
}

/** Whether one of `leaders` has one of `followers` among the `reach` words after it. */
function follows(words: string[], leaders: string[], followers: string[], reach: number): boolean {
  return words.some(
    (word, at) =>
      leaders.includes(word) && words.slice(at + 1, at + 1 + reach).some((next) => followers.includes(next)),
  );
}

const describesSending = (description: string) =>
  !DESCRIBES_READING.test(description) &&
  (DESCRIBES_SENDING.test(description) || MENTIONS_SENDING.test(description));

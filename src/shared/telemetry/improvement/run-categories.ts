// The facts of a run as values of fixed lists. In every table the first row that fits wins.
import { asString, oneOf } from '../../basics/records.ts';
import { isListed } from '../task-kind.ts';
import { IMPROVE_ENUMS, type ValueList, type ValueOf } from './schema.ts';

type Table<List extends ValueList, Test = RegExp> = readonly (readonly [ValueOf<List>, Test])[];

const ERROR_CLASSES: Table<'errClass'> = [
  ['rate_limit', /429|rate/],
  ['timeout', /timeout|timed_out|slow|stall|did_not_answer/],
  ['cancelled', /cancel|abort|stopped/],
  ['loop', /circles|loop|giving_up|repeat/],
  ['auth', /401|unauthor|auth|signin|sign_in|login|token|expired/],
  ['permission', /403|permission|denied|eacces|eperm|not_approved|forbidden|ask_mode/],
  ['not_found', /not_found|no_target|dead_target|empty_page|no_such|missing|enoent|404|no_match/],
  ['ui_changed', /changed|stale|detached|not_visible|obscured|moved/],
  ['network', /network|offline|econn|enotfound|dns|fetch|socket|eaddrinuse|etimedout|ssl|tls/],
  ['http_5xx', /http_5|_5\d\d|server_error|internal_error|bad_gateway|unavailable_5|^5\d\d$/],
  ['http_4xx', /http_4|_4\d\d|^4\d\d$/],
  ['invalid_args', /bad_args|invalid|args|schema|parse|malformed/],
  ['refused', /refus|policy|would_replace|not_a_|copy_first|not_complete|replicate_|blocked/],
  ['unsupported', /unsupported|helper_unavailable|no_media|not_supported|unavailable/],
  ['crashed', /threw|crash|internal|exception|exit|launch_failed/],
];

const GENERATORS: Table<'genKind', string> = [
  [
    'video',
    'video.make video.export video.edit video.restyle footage.export footage.shorts footage.captions',
  ],
  ['video', 'footage.reframe footage.overlay footage.cut footage.edit footage.audio'],
  ['spreadsheet', 'sheet.create sheet.edit google.sheets'],
  ['slides', 'slides.*'],
  ['document', 'doc.write gdocs.save google.docs files.markdown'],
  ['image', 'image.* files.image'],
  ['code', 'code.build code.claude code.agents'],
  ['sound', 'sound.music'],
];

const MCP_SERVERS: Table<'mcpCat'> = [
  ['code', /github|gitlab|bitbucket|linear|jira|sentry|git|code|vercel|cloudflare|docker|kubernetes|npm/],
  ['docs', /notion|confluence|gdrive|drive|docs|onenote|obsidian|wiki/],
  ['data', /postgres|sql|supabase|bigquery|airtable|mongo|redis|snowflake|database|db|sheets|excel/],
  ['comms', /slack|gmail|mail|discord|telegram|whatsapp|teams|outlook|calendar/],
  ['design', /figma|canva|design|blender/],
  ['browser', /playwright|puppeteer|browser|chrome|devtools|fetch|web/],
  ['files', /filesystem|files|fs\b|desktop/],
  ['ai', /openai|anthropic|claude|gemini|perplexity|memory|llm|ai\b/],
];

const lowered = (value: unknown) => asString(value).toLowerCase();

export function errorClass(code: unknown): ValueOf<'errClass'> {
  return ERROR_CLASSES.find(([, pattern]) => pattern.test(lowered(code)))?.[0] ?? 'other';
}

/** Null for a tool that makes nothing. */
export function generationKind(tool: unknown): ValueOf<'genKind'> | null {
  return GENERATORS.find(([, tools]) => isListed(lowered(tool), tools))?.[0] ?? null;
}

/** Of a name of the form "mcp.<server>.<tool>". */
export function mcpCategory(tool: unknown): ValueOf<'mcpCat'> {
  const server = lowered(tool).split('.')[1] ?? '';
  return MCP_SERVERS.find(([, pattern]) => pattern.test(server))?.[0] ?? 'other';
}

export function channelOf(startedBy: unknown, usedQuillet = false): ValueOf<'channel'> {
  const starter = lowered(startedBy);
  if (/telegram|phone|remote/.test(starter)) return 'telegram';
  if (usedQuillet || starter.includes('quillet')) return 'quillet';
  return oneOf(starter, ['scheduled', 'job'], 'desktop');
}

export function triggerOf(startedBy: unknown): ValueOf<'trigger'> {
  const starter = lowered(startedBy);
  if (starter === 'demo') return 'typed';
  return starter.includes('telegram') ? 'telegram' : oneOf(starter, IMPROVE_ENUMS.trigger, 'other');
}

// The anonymous improvement event: every field that it may carry, and every value that a field may hold.
import type { UnknownRecord } from '../../basics/records.ts';
import { TASK_KINDS } from '../task-kind.ts';

export const IMPROVE_VERSION = 1;

export const IMPROVE_ENUMS = {
  type: ['dict', 'corr', 'run', 'gen'],
  os: ['win', 'mac', 'linux', 'other'],
  lang: ['en', 'ar', 'mixed', 'other', 'unknown'],
  mode: ['prose', 'bullets', 'numbered', 'checklist', 'email', 'code', 'caption', 'literal', 'unknown'],
  surface: ['code', 'terminal', 'chat', 'email', 'notes', 'browser', 'files', 'search', 'unknown'],
  appCat: ['browser', 'code_editor', 'terminal', 'chat', 'meeting', 'email', 'office_docs', 'spreadsheet', 'slides', 'notes', 'design', 'files', 'dorvane', 'other', 'unknown'],
  siteCat: ['search', 'email', 'chat', 'meeting', 'social', 'docs', 'code_host', 'dev_tools', 'video', 'shopping', 'news', 'ai_assistant', 'maps', 'finance', 'local', 'other', 'unknown'],
  path: ['cloud', 'local', 'unknown'],
  dictOutcome: ['delivered', 'empty', 'failed'],
  corrClass: ['casing', 'punctuation', 'spacing', 'misheard_term', 'misheard_word', 'language_mix', 'script_wrong', 'number_format', 'extra_words', 'missing_words', 'rewrite'],
  termClass: ['brand', 'technical', 'abbreviation', 'name', 'number', 'accent_bp', 'other', 'none'],
  taskKind: TASK_KINDS,
  channel: ['desktop', 'telegram', 'quillet', 'scheduled', 'job', 'other'],
  trigger: ['hotkey', 'caps', 'wake', 'typed', 'follow_up', 'answer', 'again', 'tray', 'card', 'chat', 'scheduled', 'resume', 'job', 'telegram', 'other'],
  outcome: ['done', 'partly', 'unfinished', 'stopped', 'asked', 'limit', 'handed-off'],
  errClass: ['timeout', 'not_found', 'ui_changed', 'permission', 'auth', 'network', 'rate_limit', 'http_4xx', 'http_5xx', 'invalid_args', 'refused', 'unsupported', 'crashed', 'cancelled', 'loop', 'other'],
  genKind: ['video', 'document', 'spreadsheet', 'slides', 'image', 'code', 'sound', 'other'],
  mcpCat: ['code', 'docs', 'data', 'comms', 'design', 'browser', 'files', 'ai', 'other'],
  cost: ['0', 'lt_0_001', 'lt_0_01', 'lt_0_05', 'lt_0_1', 'lt_0_5', 'ge_0_5'],
} as const;

export type ValueList = keyof typeof IMPROVE_ENUMS;
export type ValueOf<List extends ValueList> = (typeof IMPROVE_ENUMS)[List][number];

export const ID_PATTERNS = {
  rule: /^r[0-9a-f]{12}$/,
  term: /^t[0-9a-f]{12}$/,
  skill: /^[a-z][a-z0-9._-]{1,47}$/,
  ver: /^\d{1,2}\.\d{1,2}$/,
} as const;

export const TOOL_NAMESPACES: readonly string[] = ['about', 'airtable', 'app', 'asana', 'background', 'calendar', 'clickup', 'clip', 'clipboard', 'code', 'cursor', 'discord', 'doc', 'docs', 'domain', 'dropbox', 'figma', 'files', 'footage', 'gdocs', 'github', 'gmail', 'google', 'history', 'hubspot', 'image', 'jira', 'job', 'keys', 'linear', 'linkedin', 'media', 'memory', 'note', 'notes', 'notion', 'obsidian', 'page', 'read', 'run', 'dorvane', 'screen', 'sheet', 'shell', 'shopify', 'signin', 'skills', 'slack', 'slides', 'sound', 'stripe', 'tabs', 'task', 'teams', 'telegram', 'text', 'time', 'todoist', 'tools', 'trello', 'url', 'username', 'video', 'web', 'whatsapp', 'x', 'youtube', 'zoom', 'other'];

/** `k` is the field's kind, `e` its value list, `id` its pattern, and `max` its highest value or longest list. */
export type FieldRule =
  | { k: 'enum'; e: ValueList }
  | { k: 'enums'; e: ValueList; max: number }
  | { k: 'id'; id: keyof typeof ID_PATTERNS }
  | { k: 'ids'; id: keyof typeof ID_PATTERNS; max: number }
  | { k: 'int' | 'tools' | 'fails' | 'mcp'; max: number }
  | { k: 'bool' };

export const COMMON_FIELDS = {
  v: { k: 'int', max: 9 },
  t: { k: 'enum', e: 'type' },
  hour: { k: 'int', max: 10_000_000 },
  os: { k: 'enum', e: 'os' },
  ver: { k: 'id', id: 'ver' },
} as const satisfies Record<string, FieldRule>;

export const IMPROVE_FIELDS: Readonly<Record<ValueOf<'type'>, Readonly<Record<string, FieldRule>>>> = {
  dict: {
    lang: { k: 'enum', e: 'lang' },
    mode: { k: 'enum', e: 'mode' },
    surface: { k: 'enum', e: 'surface' },
    appCat: { k: 'enum', e: 'appCat' },
    path: { k: 'enum', e: 'path' },
    outcome: { k: 'enum', e: 'dictOutcome' },
    words: { k: 'int', max: 5000 },
    durMs: { k: 'int', max: 3_600_000 },
    fired: { k: 'ids', id: 'rule', max: 5 },
  },
  corr: {
    lang: { k: 'enum', e: 'lang' },
    surface: { k: 'enum', e: 'surface' },
    appCat: { k: 'enum', e: 'appCat' },
    classes: { k: 'enums', e: 'corrClass', max: 6 },
    term: { k: 'enum', e: 'termClass' },
    lib: { k: 'bool' },
    termId: { k: 'id', id: 'term' },
    reverted: { k: 'ids', id: 'rule', max: 5 },
    kept: { k: 'ids', id: 'rule', max: 5 },
    size: { k: 'int', max: 500 },
  },
  run: {
    kind: { k: 'enum', e: 'taskKind' },
    channel: { k: 'enum', e: 'channel' },
    trigger: { k: 'enum', e: 'trigger' },
    outcome: { k: 'enum', e: 'outcome' },
    steps: { k: 'int', max: 1000 },
    secs: { k: 'int', max: 86_400 },
    cost: { k: 'enum', e: 'cost' },
    appCat: { k: 'enum', e: 'appCat' },
    siteCat: { k: 'enum', e: 'siteCat' },
    apps: { k: 'enums', e: 'appCat', max: 6 },
    sites: { k: 'enums', e: 'siteCat', max: 6 },
    tools: { k: 'tools', max: 30 },
    fails: { k: 'fails', max: 12 },
    firstFail: { k: 'int', max: 1000 },
    skills: { k: 'ids', id: 'skill', max: 8 },
    userSkills: { k: 'int', max: 20 },
    searched: { k: 'bool' },
    quillet: { k: 'bool' },
    mcp: { k: 'mcp', max: 8 },
    loops: { k: 'int', max: 100 },
    calls: { k: 'int', max: 1000 },
  },
  gen: {
    kind: { k: 'enum', e: 'genKind' },
    channel: { k: 'enum', e: 'channel' },
    ok: { k: 'bool' },
    secs: { k: 'int', max: 86_400 },
    cost: { k: 'enum', e: 'cost' },
  },
};

export interface ImprovementEvent extends UnknownRecord {
  v: typeof IMPROVE_VERSION;
  t: ValueOf<'type'>;
  hour: number;
}

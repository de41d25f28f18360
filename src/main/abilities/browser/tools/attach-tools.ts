// Handing the person's files to a page, and checking what it holds.
import { readFile, stat } from 'node:fs/promises';
import { basename, extname } from 'node:path';
import { naming } from '../../../../shared/agent/step-words.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { presentTab } from '../pages/locate.ts';
import { renderAttached } from '../pages/page-state-text.ts';
import { BROWSES, aimOf, withAnswer } from './page-command.ts';

const MEGABYTE = 1_000_000;
const MAX_ATTACH_BYTES = 20 * MEGABYTE;
const ATTACH_MS = 30_000;
const CHECK_MS = 15_000;

const MIME_TYPES: Partial<Record<string, string>> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.avif': 'image/avif',
  '.svg': 'image/svg+xml',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain',
  '.md': 'text/markdown',
  '.csv': 'text/csv',
  '.json': 'application/json',
  '.zip': 'application/zip',
  '.mp4': 'video/mp4',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.pptx': 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
};

function mimeOf(path: string): string {
  return MIME_TYPES[extname(path).toLowerCase()] ?? 'application/octet-stream';
}

/** The file as the helper takes it, or why it cannot be sent. */
async function load(path: string): Promise<{ name: string; type: string; base64: string } | string> {
  const refusal = refuse(path);
  if (refusal) return refusal;
  try {
    const { size } = await stat(path);
    if (size > MAX_ATTACH_BYTES) {
      return `"${path}" is ${Math.round(size / MEGABYTE)} MB and the limit for this route is 20 MB. HINT: for something this size, put it somewhere the page can fetch it, or upload it by hand.`;
    }
    return { name: basename(path), type: mimeOf(path), base64: await readFile(path, 'base64') };
  } catch (error) {
    return `could not read "${path}" — ${errorMessage(error)}`;
  }
}

function renderAttaching({ attached, dropped, into, nowHolding }: UnknownRecord): ToolResult {
  const names = asStrings(attached);
  const files = counted(names.length, 'file');
  const text = dropped
    ? `dropped ${files} onto ${asString(into) || 'the page'}: ${names.join(', ')}. The page decides whether it takes a drop: check with page.attachments (or look) BEFORE sending, and if nothing is staged, open its attach button and page.attach again.`
    : `attached ${files} to ${asString(into) || 'the upload field'}: ${names.join(', ')}. The field is now holding ${asNumber(nowHolding)}. Check with page.attachments before sending — some pages upload asynchronously and reject afterwards.`;
  return { ok: names.length > 0, text };
}

const attach: Tool = {
  name: 'page.attach',
  summary: serverPrompt('tool.page.attach', 2),
  args: '{ "paths": ["~/Pictures/Screenshots/Screenshot 2026-09-14 181204.png"] }',
  step: ({ path, paths, site }) => {
    const files = [paths ?? path].flat().map((file) => basename(str(file)));
    const { text, values } = naming('attach "{name}"', files.join(', '), 'attach a file');
    return values && site
      ? { text: 'give "{name}" to the site {site}', values: { ...values, site: str(site) } }
      : { text, values };
  },
  settles: async (args) => {
    const tab = await presentTab(aimOf(args).tabId);
    return tab.ok ? { fills: { site: URL.parse(tab.url)?.hostname } } : { refusal: tab.error };
  },
  inTab: 'changes',
  actionClass: 'unknown',
  verifier: unverified('a page can reject a file afterwards, and only page.attachments shows what it holds'),
  lane: 'browser',
  // The page has the file from then on.
  asks: true,
  paths: ['paths', 'path'],
  ...BROWSES,
  async run(args) {
    const written: unknown[] = Array.isArray(args.paths) ? args.paths : [args.path];
    const paths = written.map((path) => resolvePath(str(path))).filter(Boolean);
    if (paths.length === 0) return failed('which file? pass { "paths": ["~/Pictures/..."] }');
    const files = [];
    for (const path of paths) {
      const file = await load(path);
      if (typeof file === 'string') return failed(file);
      files.push(file);
    }
    return withAnswer('page.attach', { ...aimOf(args, 'selector'), files }, ATTACH_MS, renderAttaching);
  },
};

const attachments: Tool = {
  name: 'page.attachments',
  summary: serverPrompt('tool.page.attachments', 1),
  args: '{}',
  step: 'check what is attached',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'browser',
  paths: 'none',
  ...BROWSES,
  run: (args) =>
    withAnswer('page.attachments', tabOf(args), CHECK_MS, ({ attached }) => {
      const names = asList(attached).map((file) => asString(asRecord(file).name));
      if (names.length === 0)
        return succeeded(
          'attached: nothing. This page is holding no files. Anything sent now goes without an attachment — choose the file first, then check again.',
        );
      const readBack = { claim: `the page holds ${names.join(', ')}`, proves: 'attached' } as const;
      return { ...succeeded(renderAttached(attached).join('\n')), readBack };
    }),
};

export const attachTools = [attach, attachments];

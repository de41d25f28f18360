// The tools for the clipboard, and for the shelf: a few texts that the agent keeps in memory, shared by all runs.
import { platform } from '../../../../platform/current.ts';
import { meantBy } from '../../../../shared/language/names.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { withoutSecrets, withSecretsOf } from '../../../core/files/secret-text.ts';
import { isSameText } from '../../../shell/delivery/clipboard-snapshot.ts';
import { clipboardText } from '../clipboard-text.ts';

const SHELF_DEPTH = 12;
const READ_CHARS = 14_000;
const LISTED_CHARS = 120;

interface ShelfEntry {
  text: string;
  /** Absent for what a write displaced from the clipboard. */
  name?: string;
}

/** Newest first. */
let shelf: ShelfEntry[] = [];

function shelve(text: string, name?: string): void {
  shelf = [{ text, name }, ...shelf].slice(0, SHELF_DEPTH);
}

async function readClipboard(): Promise<ToolResult> {
  const { clipboard } = platform();
  const text = await clipboardText();
  if (text === null)
    return failed(
      'a password manager has put a secret on the clipboard, which you are not shown. The user can paste it themselves.',
    );
  if (text.trim()) return succeeded(`clipboard (${text.length} characters):\n${clip(text, READ_CHARS)}`);
  const formats = (await clipboard.formats()).filter((format) => format !== 'text/plain');
  return succeeded(
    formats.length > 0
      ? `the clipboard holds ${formats.join(', ')}, which is not text`
      : 'the clipboard is empty',
  );
}

async function writeClipboard(given: string): Promise<ToolResult> {
  if (!given) return failed('nothing to copy');
  const { clipboard } = platform();
  const before = (await clipboardText()) ?? '';
  const text = withSecretsOf(before, given);
  const displaces = before !== '' && !isSameText(before, text);
  if (displaces) shelve(before);
  await clipboard.writeText(text);
  const shelved = displaces ? ' — what was there before is on the shelf, use clipboard.shelf' : '';
  return succeeded(`copied ${text.length} characters to the clipboard${shelved}`);
}

function keep(text: string, givenName: string): ToolResult {
  if (!text.trim()) return failed('nothing to keep');
  const name = givenName || `item ${shelf.length + 1}`;
  shelve(text, name);
  return succeeded(`kept "${name}" (${text.length} characters). ${shelf.length} things on the shelf.`);
}

function listShelf(): ToolResult {
  const lines = shelf.map(
    ({ name = '(the clipboard, before it was replaced)', text }, index) =>
      `[${index + 1}] ${name} — ${clip(withoutSecrets(text), LISTED_CHARS)}`,
  );
  return succeeded(lines.join('\n') || 'nothing on the shelf');
}

/** A number is always a position, even when an entry is called by it. */
function findOnShelf(wanted: string): ShelfEntry | undefined {
  if (/^\d+$/.test(wanted)) return shelf[Number(wanted) - 1];
  const words = searchFor(wanted);
  const [meant] = meantBy(shelf, wanted, ({ name = '' }) => [name]);
  return meant ?? shelf.find(({ name }) => name && words.isIn(searchForm(name)));
}

async function takeFromShelf(wanted: string): Promise<ToolResult> {
  const entry = findOnShelf(wanted);
  if (!entry) return failed(`nothing on the shelf is called "${wanted}"`);
  await platform().clipboard.writeText(entry.text);
  return succeeded(`put "${entry.name ?? 'that'}" on the clipboard — ${entry.text.length} characters`);
}

const lane = 'no-screen-in-background';

export const clipboardTools: readonly Tool[] = [
  {
    name: 'clipboard.read',
    summary: serverPrompt('tool.clipboard.read', 1),
    args: '{}',
    step: 'read the clipboard',
    answers: 'content',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane,
    paths: 'none',
    lock: 'clipboard',
    app: 'none',
    sends: 'none',
    run: readClipboard,
  },
  {
    name: 'clipboard.write',
    summary: serverPrompt('tool.clipboard.write', 1),
    args: '{ "text": "…" }',
    step: 'put this on the clipboard',
    actionClass: 'write',
    verifier: unverified('the clipboard is not read back, and anyone may copy over it'),
    lane,
    paths: 'none',
    lock: 'clipboard',
    app: 'none',
    sends: 'none',
    run: (args) => writeClipboard(str(args.text)),
  },
  {
    name: 'clipboard.keep',
    summary: serverPrompt('tool.clipboard.keep', 1),
    args: '{ "name": "company number", "text": "SL-2026-031" }',
    step: 'keep a text for later',
    actionClass: 'write',
    verifier: unverified("it only adds to the agent's own shelf"),
    lane,
    paths: 'none',
    lock: 'clipboard',
    app: 'none',
    sends: 'none',
    run: async (args) => keep(str(args.text), str(args.name).trim()),
  },
  {
    name: 'clipboard.shelf',
    summary: serverPrompt('tool.clipboard.shelf', 1),
    args: '{} to list, or { "use": "company number" } to put it on the clipboard',
    step: 'read the clipboard',
    answers: 'content',
    counts: null,
    actionClass: 'read',
    verifier: ONLY_READS,
    lane,
    paths: 'none',
    lock: 'clipboard',
    app: 'none',
    sends: 'none',
    async run(args) {
      const wanted = str(args.use).trim();
      return wanted ? takeFromShelf(wanted) : listShelf();
    },
  },
];

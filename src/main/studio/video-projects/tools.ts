// The agent's tools for making and changing videos. What does the work is loaded when one is first called.
import { quoting } from '../../../shared/agent/step-words.ts';
import { pathsAmong } from '../../../shared/agent/tool-facts.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { failingUnlessFound, showingWhatItFound, verifiedBy } from '../../agent/tools/checked.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';

/** Long enough to plan a video and to wait for its file. */
const TIMEOUT_MS = 20 * MINUTE_MS;

const SAVES = {
  answers: 'file',
  actionClass: 'write',
  lane: 'quiet',
  timeoutMs: TIMEOUT_MS,
  paths: 'none',
  ...KEEPS_TO_ITSELF,
} as const;

const saving = (run: Tool['run']) =>
  verifiedBy('the finished file is decoded from its first frame to its last', showingWhatItFound(run));

const make: Tool = {
  name: 'video.make',
  summary: serverPrompt('tool.video.make', 1),
  args: String.raw`{ "topic": "the Fortune 500", "source"?: "request" | "last" | "C:\\Users\\me\\report.pdf", "media"?: ["C:\\Users\\me\\Videos\\rec.mp4"], "format"?: "9:16", "seconds"?: 30, "music"?: true, "music_db"?: -8, "voice"?: true, "max_mb"?: 16, "instead_of"?: "3f9c…", "wait"?: true }`,
  step: quoting('make a video about "{name}"', 'make a video', 'topic'),
  ...SAVES,
  paths: pathsAmong('source', 'media'),
  ...saving(async (args, context) => (await import('./tools/make-tool.ts')).runMake(args, context)),
};

const edit: Tool = {
  name: 'video.edit',
  summary: serverPrompt('tool.video.edit', 1),
  args: '{ "change"?: "make the hook a question", "music_db"?: -8, "id"?: "3f9c…" }',
  step: 'change the video',
  ...SAVES,
  ...saving(async (args, context) => (await import('./tools/change-tools.ts')).runEdit(args, context)),
};

const restyle: Tool = {
  name: 'video.restyle',
  summary: serverPrompt('tool.video.restyle', 1),
  args: '{ "style"?: "midnight", "mode"?: "dark", "color"?: "#e8343d", "id"?: "3f9c…" }',
  step: "change the video's look",
  ...SAVES,
  ...saving(async (args, context) => (await import('./tools/change-tools.ts')).runRestyle(args, context)),
};

const brand: Tool = {
  name: 'video.brand',
  summary: serverPrompt('tool.video.brand', 1),
  args: String.raw`{ "style"?: "midnight", "mode"?: "dark", "color"?: "#2f6bff", "logo"?: "C:\\Users\\me\\logo.svg", "line"?: "Book a call", "button"?: "Book", "handle"?: "@acme", "avoid"?: ["cheap"], "like"?: "last", "clear"?: true }`,
  step: 'set the look of your videos',
  actionClass: 'write',
  lane: 'quiet',
  paths: ['logo'],
  ...KEEPS_TO_ITSELF,
  ...verifiedBy(
    'the answer is read from the stored look',
    failingUnlessFound(async (args) => (await import('./tools/brand-tool.ts')).runBrand(args)),
  ),
};

const exportAgain: Tool = {
  name: 'video.export',
  summary: serverPrompt('tool.video.export', 1),
  args: '{ "id"?: "3f9c…", "format"?: "16:9", "max_mb"?: 16, "wait"?: true }',
  step: 'save the video',
  ...SAVES,
  ...saving(async (args, context) => (await import('./tools/change-tools.ts')).runExportTool(args, context)),
};

const status: Tool = {
  name: 'video.status',
  summary: serverPrompt('tool.video.status', 1),
  args: '{ "id"?: "3f9c…" }',
  step: 'see how far the video is',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async (args) => (await import('./tools/change-tools.ts')).runStatus(args),
};

export const videoToolSpecs: readonly Tool[] = [make, edit, restyle, brand, exportAgain, status];

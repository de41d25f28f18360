// DaVinci Resolve: its Studio edition builds the edit from outside, the free one from its own menu.
import { copyFile, mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { HOUR_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import type { InterchangePackage } from '../package/export-interchange.ts';
import { type ResolveApp, resolveScriptsDir } from './detect.ts';
import { type HandOffResult, launch, type RunnerOptions } from './hand-off-result.ts';
import { pause, readReceipt, receiptLines, type ScriptReceipt } from './receipt.ts';

/** A Resolve that is starting does not answer yet. */
const STARTING_MS = 150 * SECOND_MS;
const RETRY_MS = 5 * SECOND_MS;
const BUILD_MS = 180 * SECOND_MS;
/** The script waits for two hours of rendering. */
const RENDER_MS = 3 * HOUR_MS;
const MOST_OUTPUT = 4 * 1024 * 1024;

async function addToMenu(script: string): Promise<void> {
  const folder = resolveScriptsDir();
  await mkdir(folder, { recursive: true });
  await copyFile(script, join(folder, 'Dorvane Import.lua'));
}

/** Null when Resolve did not answer the script. */
async function buildFromOutside(
  { files }: InterchangePackage,
  fuscript: string,
  wasRunning: boolean,
  signal: AbortSignal | undefined,
): Promise<ScriptReceipt | null> {
  const { lua = '', result = '', render } = files;
  const until = Date.now() + STARTING_MS;
  while (Date.now() < until && !signal?.aborted) {
    await rm(result, { force: true }).catch(() => {});
    const timeoutMs = render ? RENDER_MS : BUILD_MS;
    await runProgram(fuscript, ['-l', 'lua', lua], { timeoutMs, signal, maxChars: MOST_OUTPUT });
    const receipt = await readReceipt(result);
    if (receipt?.steps.some(({ name, ok }) => name === 'connect' && ok)) return receipt;
    if (wasRunning) return null;
    await pause(RETRY_MS, signal);
  }
  return null;
}

function built({ files }: InterchangePackage, receipt: ScriptReceipt): HandOffResult {
  const { ok, product, version, project, timeline, route } = receipt;
  const next = ok
    ? `screen.capture Resolve to show the user the timeline${files.render ? `; files.list ${files.render} for size > 0` : ''}.`
    : `fix the FAILED step by UI (davinci.edit skill): captions via File > Import > Subtitle ${files.srt ?? ''}; timeline via File > Import > Timeline ${files.fcpxml}.`;
  const text = [
    `${product || 'DaVinci Resolve'} ${version} built project "${project}", timeline "${timeline}" (via ${route || '?'}).`,
    receiptLines(receipt),
    `NEXT: ${next}`,
  ];
  return { status: ok ? 'built' : 'failed', receipt, text: text.join('\n') };
}

function handed(
  { files, timeline }: InterchangePackage,
  { edition, version, running }: ResolveApp,
): HandOffResult {
  const isStudio = edition === 'studio';
  const why = isStudio
    ? 'External scripting did not answer, so the build runs from inside Resolve.'
    : 'The free version only runs scripts from inside Resolve.';
  const steps = [
    `1. wait for Resolve's window (screen.capture); if the Project Manager shows, open any project (double-click it, or New Project).`,
    `2. Menu Workspace > Scripts > Dorvane Import (Resolve draws its menus: capture, then click). It makes a new project "Dorvane - ${timeline.name}" with the cut timeline, overlays, music and captions.`,
    `3. files.wait ${files.result} then files.read it: every step is listed ok/FAILED.`,
    `If "Dorvane Import" is not in the menu, restart Resolve once, or use File > Import > Timeline ${files.fcpxml} and File > Import > Subtitle ${files.srt ?? '(no captions)'}.`,
  ];
  const text = `DaVinci Resolve ${isStudio ? 'Studio' : '(free)'} ${version ?? ''} ${running ? 'is open' : 'is starting'}. ${why}
NEXT (davinci.edit skill, "Dorvane build"): ${steps.join(' ')}`;
  return { status: 'handed', text };
}

export async function runResolve(
  pack: InterchangePackage,
  app: ResolveApp,
  { signal, progress }: RunnerOptions = {},
): Promise<HandOffResult> {
  await addToMenu(pack.files.lua ?? '').catch(() => {});
  const { exe, running, edition, fuscript } = app;
  if (!running && exe) {
    progress?.(said('Opening {name}', { name: 'DaVinci Resolve' }));
    await launch(exe);
  }
  if (edition === 'studio' && fuscript) {
    progress?.(said('Building the timeline in {app}', { app: 'DaVinci Resolve' }));
    const receipt = await buildFromOutside(pack, fuscript, running, signal);
    if (receipt) return built(pack, receipt);
  }
  return handed(pack, app);
}

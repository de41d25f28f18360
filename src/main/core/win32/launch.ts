// Starting programs, documents and addresses, and bringing running programs to the front.
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import { logger } from '../log/logger.ts';
import { capabilityOn, notHere } from '../machine/capabilities.ts';
import { encodeHelperArg } from './commands.ts';
import { HELPER_DOWN_MESSAGE, query } from './helper.ts';
import { optionalText, readList, succeeded } from './replies.ts';

const log = logger('win32');

/** Two characters at least, so that a drive letter does not count. */
const URL_SCHEME = /^[a-z][a-z\d+.-]+:/i;

export interface LaunchResult {
  ok: boolean;
  error?: string;
  /** How it was opened. */
  via?: string;
  /** What was opened. */
  target?: string;
  /** The helper did not answer. */
  unavailable?: boolean;
}

export interface FocusAppResult {
  ok: boolean;
  running: boolean;
  process?: string;
  title?: string;
  unavailable?: boolean;
}

let preferredBrowser = '';

/** The browser that web links open in; empty for the Windows default. */
export function setPreferredBrowser(name: string): void {
  preferredBrowser = name.trim();
}

async function launchThroughHelper(target: string, args: string): Promise<LaunchResult> {
  const reply = await query('launch', `${encodeHelperArg(target)}|${encodeHelperArg(args)}`);
  if (!reply) return { ok: false, error: HELPER_DOWN_MESSAGE, unavailable: true };
  return {
    ok: succeeded(`launch "${target}"`, reply),
    error: optionalText(reply.error),
    via: optionalText(reply.via),
    target: optionalText(reply.target),
  };
}

async function launchElsewhere(target: string, args: string): Promise<LaunchResult> {
  const isAddress = URL_SCHEME.test(target);
  if (args || !(isAddress || path.isAbsolute(target))) {
    return { ok: false, error: notHere('app-control') ?? `could not launch "${target}"` };
  }
  try {
    const { shell } = platform();
    await (isAddress ? shell.openExternal(target) : shell.openPath(target));
    return { ok: true, via: 'shell', target };
  } catch (error) {
    const reason = errorMessage(error);
    return {
      ok: false,
      error: isAddress ? `nothing on this machine would open "${target}" (${reason})` : reason,
    };
  }
}

export async function openInBrowser(browser: string, url: string): Promise<LaunchResult> {
  if (!capabilityOn('app-control')) return { ok: false, error: 'only on Windows' };
  // The address becomes the browser's command line, where a space or a quote would start a switch.
  return launchThroughHelper(browser, url.trim().replace(/[\s"]/g, encodeURIComponent));
}

export async function launchTarget(wanted: string, args = ''): Promise<LaunchResult> {
  const target = wanted.trim();
  if (!target) return { ok: false, error: 'empty target' };
  if (!capabilityOn('app-control')) return launchElsewhere(target, args);
  if (preferredBrowser && !args && isWebLink(target)) {
    const opened = await openInBrowser(preferredBrowser, target);
    if (opened.ok) return opened;
    const reason = opened.error ?? 'no reason given';
    log.warn(`could not open "${target}" in "${preferredBrowser}" (${reason}) — using the Windows default`);
  }
  return launchThroughHelper(target, args);
}

export async function focusApp(name: string): Promise<FocusAppResult> {
  if (!name.trim()) return { ok: false, running: false };
  const reply = await query('focusapp', encodeHelperArg(name));
  if (!reply) return { ok: false, running: false, unavailable: true };
  return {
    ok: succeeded(`focusapp "${name}"`, reply),
    running: reply.running === true,
    process: optionalText(reply.process),
    title: optionalText(reply.title),
  };
}

/** Has the helper build its index of programs now, so that the first launch by name need not wait for it. */
export async function warmAppIndex(): Promise<void> {
  const reply = await query('apps');
  if (reply?.apps) log.info(`app index ready — ${readList(reply.apps).length} launchable names`);
}

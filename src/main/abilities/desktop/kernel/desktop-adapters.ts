// Nothing calls it yet: the ways of acting on this desktop that the kernel can choose among.
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { pageLink } from '../../../agent/loop/links.ts';
import type { ActionKind } from './adapter-ranks.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { getUiTree, uiAction } from '../../../core/win32/controls.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { pressKeys, typeText } from '../../../core/win32/keys.ts';
import { focusApp, launchTarget } from '../../../core/win32/launch.ts';
import { writeFile } from '../../files/changing/change.ts';
import type { FileOpOptions } from '../../../core/files/guard.ts';
import { visionAdapter } from '../vision/vision-adapter.ts';
import { actFailed, outcomeOf, rejected, type ActResult, type Adapter } from './adapter.ts';

const CONTROL_REF = /^\d+$/;
const NOTHING_TO_ACTIVATE = actFailed('activate needs something to activate');

type Abilities = Partial<Record<ActionKind, (target: string, text: string) => Promise<ActResult>>>;

/** An adapter's `act`, from what it does for each kind of action. */
function actBy(subject: string, abilities: Abilities): Adapter['act'] {
  return async ({ kind, target = '', text = '' }) =>
    abilities[kind]?.(target.trim(), text) ?? rejected(`${subject} does not do "${kind}"`);
}

async function launch(target: string): Promise<ActResult> {
  if (!target) return actFailed('launch needs something to launch');
  return outcomeOf(await launchTarget(target), `could not start ${target}`);
}

function chromeAdapter(): Adapter {
  const browser = () => (browserLink.current?.isBrowserConnected() ? pageLink.current : undefined);
  async function send(command: string, params: UnknownRecord, otherwise: string): Promise<ActResult> {
    const answer = await browser()?.browserCommand(command, params);
    return answer ? outcomeOf(answer, otherwise) : actFailed('Chrome is not connected');
  }
  return {
    id: 'chrome',
    reachable: () => browser() !== undefined,
    act: actBy('chrome', {
      navigate: async (url) =>
        url
          ? send('page.navigate', { url }, 'the page did not navigate')
          : actFailed('navigate needs somewhere to go'),
      activate: async (text) =>
        text ? send('page.click', { text }, `nothing called "${text}" on the page`) : NOTHING_TO_ACTIVATE,
      'enter-text': (target, text) =>
        send('page.type', { text, ...(target && { target }) }, 'the page would not take the text'),
      read: (target) => send('page.read', target ? { target } : {}, 'the page could not be read'),
    }),
    async observe() {
      const { ok, result } = (await browser()?.browserCommand('page.state')) ?? {};
      if (!ok || !result) return null;
      if (typeof result === 'string') return { document: shortHash(result), treeHash: shortHash(result) };
      const { url, title, text } = asRecord(result);
      return {
        document: asString(url),
        window: asString(title),
        treeHash: shortHash(JSON.stringify(result)),
        ...(typeof text === 'string' && { textHash: shortHash(text) }),
      };
    },
  };
}

function windowsAdapter(): Adapter {
  return {
    id: 'windows-uia',
    reachable: () => capabilityOn('ui-automation'),
    act: actBy('the accessibility tree', {
      async activate(target) {
        if (!target) return NOTHING_TO_ACTIVATE;
        return CONTROL_REF.test(target)
          ? outcomeOf(await uiAction(Number(target), 'invoke'), 'that control would not invoke')
          : outcomeOf(await focusApp(target), `could not bring ${target} to the front`);
      },
      'enter-text': async (target, text) =>
        CONTROL_REF.test(target)
          ? outcomeOf(await uiAction(Number(target), 'value', text), 'that control would not take a value')
          : rejected('the tree can only set a value on a control it has a ref for'),
      launch,
    }),
    async observe() {
      const front = await getForegroundWindow();
      if (!front) return null;
      const tree = await getUiTree(front.hwnd);
      // The time that a reading took is no part of the window.
      const treeHash = tree.error === undefined && shortHash(JSON.stringify({ ...tree, ms: 0 }));
      return {
        process: front.process,
        window: front.title,
        ...(treeHash && { treeHash }),
        focus: String(front.hwnd),
      };
    },
  };
}

function keyboardAdapter(): Adapter {
  return {
    id: 'keyboard',
    reachable: () => capabilityOn('keyboard-injection'),
    act: actBy('the keyboard', {
      'enter-text': async (_target, text) =>
        text
          ? outcomeOf({ ok: await typeText(text) }, 'the keystrokes did not go anywhere')
          : rejected('there is nothing to type'),
      activate: async (combo) =>
        combo
          ? outcomeOf({ ok: await pressKeys(combo, 1) }, `${combo} did not go anywhere`)
          : rejected('the keyboard needs a key combination'),
    }),
  };
}

/** `files` brings the run's way of confirming a write. */
function shellAdapter(files?: FileOpOptions): Adapter {
  return {
    id: 'shell',
    act: actBy('the shell', {
      async 'write-file'(path, text) {
        if (!path) return actFailed('write-file needs a path');
        const written = await writeFile(path, text, files);
        if (!written.ok) return actFailed(written.text || 'the file could not be written');
        const how = `the file at ${path} was written and is on disk`;
        return { execution: 'accepted', evidence: [{ level: 'proved', how }], appState: { path } };
      },
      launch,
    }),
  };
}

/**
 * `semantic` asks an app itself for what it can do.
 * @public Nothing calls it yet
 */
export function desktopAdapters(semantic?: Adapter, files?: FileOpOptions): Adapter[] {
  return [
    ...(semantic ? [semantic] : []),
    chromeAdapter(),
    windowsAdapter(),
    keyboardAdapter(),
    shellAdapter(files),
    visionAdapter(),
  ];
}

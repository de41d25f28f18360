import { beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { transcript } from '../../../../test/support/dictation/transcripts.ts';
import { upsertTranscript } from '../../core/store/data/history.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { deliverSaid } from '../delivery/deliver-text.ts';
import { clipboardWindowKey } from '../hotkeys/slots.ts';
import { dockPill } from './bar/bar-window.ts';
import { clipboardTarget } from './clipboard/clipboard-window.ts';
import { isLanguagePanelOpen, openLanguagePicker } from './language-panel.ts';
import { registerPanels } from './register.ts';
import { toggleSessions } from './sessions/sessions-window.ts';

vi.mock('../delivery/deliver-text.ts');

const host = useFakeHost();
beforeEach(registerPanels);

function named(wanted: string) {
  const found = host()
    .windows.all()
    .find(({ name }) => name === wanted);
  if (!found) throw new Error(`There is no ${wanted} window.`);
  return found;
}

it('opens the language picker on the roomier side of the bar, and closes it on a choice or a click elsewhere', async () => {
  const { languagePanel } = host().openPage();
  openLanguagePicker('its shortcut');
  await languagePanel.height(1000);
  expect(named('language-panel').bounds()).toEqual({ x: 810, y: 472, width: 300, height: 480 });
  await languagePanel.choose('ar', 'once');
  expect([isLanguagePanelOpen(), getSettings().languagePin]).toEqual([false, { code: 'ar', scope: 'once' }]);

  dockPill('top-left');
  openLanguagePicker('the bar menu');
  await languagePanel.height(NaN);
  expect(named('language-panel').bounds()).toMatchObject({ x: 68, y: 94, height: 160 });
  expect(named('language-panel').payloads('langpanel:opened')).toHaveLength(2);
  named('language-panel').emit('blur');
  expect(isLanguagePanelOpen()).toBe(false);
});

it('lists the newest sixty dictations less the blank ones, and none when switched off', async () => {
  const { transcriptClipboard } = host().openPage();
  for (let made = 0; made < 70; made++) {
    upsertTranscript(transcript(`t${made}`, { correctedText: '', rawText: made < 67 ? `raw ${made}` : ' ' }));
  }
  const entries = await transcriptClipboard.entries();
  expect([entries.length, entries[0]?.text]).toEqual([57, 'raw 66']);
  setSettings({ transcriptClipboard: false });
  expect(await transcriptClipboard.entries()).toEqual([]);
});

it('pastes into the remembered window, and comes back without the focus to show a failure', async () => {
  const { transcriptClipboard } = host().openPage();
  const landed = { ok: true, method: 'paste', clipboardOnly: false, clipboardRestored: false, ms: 1 };
  vi.mocked(deliverSaid).mockResolvedValueOnce(landed).mockRejectedValueOnce(new Error('no keys'));
  clipboardWindowKey.current?.show(42);
  const panel = named('clipboard');
  expect(panel.bounds()).toEqual({ x: 750, y: 229, width: 420, height: 520 });
  expect(await transcriptClipboard.paste(' ')).toEqual({ ok: false });
  await transcriptClipboard.paste(' Hello. ');
  expect(vi.mocked(deliverSaid).mock.calls).toMatchObject([
    ['Hello.', { hwnd: 42 }, { requireTextField: false }],
  ]);
  expect([panel.isVisible(), clipboardTarget()]).toEqual([false, null]);

  clipboardWindowKey.current?.show(null);
  expect(await transcriptClipboard.paste('Again.')).toEqual({ ok: false, clipboardOnly: true });
  expect(await host().clipboard.readText()).toBe('Again.');
  expect([panel.isVisible(), panel.isFocused()]).toEqual([true, false]);
  expect(panel.payloads('clipboard:opened'), 'a third would clear the notice').toHaveLength(2);
});

it('opens the sessions list at the middle of the left edge when no button was named', () => {
  toggleSessions();
  expect(named('sessions').bounds()).toMatchObject({ x: 58, y: 476 });
});

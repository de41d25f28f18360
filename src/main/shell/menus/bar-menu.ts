// The right-click menu of the dictation bar.
import { platform } from '../../../platform/current.ts';
import type { MenuItem } from '../../../platform/menus.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { revealLog } from '../../core/log/log-file.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { lendKeyboard, returnKeyboard } from '../../core/windows/lend-keyboard.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import {
  agentRows,
  barPositionRows,
  lastTranscriptRows,
  pageRow,
  quitRow,
  separated,
} from './common-rows.ts';
import { dictationLanguageMenu, dictationLanguageTitle, meetLanguageMenu } from './language-menus.ts';
import { barInMenus, dictationInMenus, meetingInMenus } from './menu-slots.ts';
import { menuText } from './menu-texts.ts';

function dictationRows(settings: Settings): MenuItem[] {
  const dictation = dictationInMenus.current;
  if (!dictation) return [];
  return [
    dictation.isRecording()
      ? { label: menuText('Stop recording'), click: () => dictation.stop() }
      : { label: menuText('Start recording'), click: () => dictation.start() },
    { label: dictationLanguageTitle(settings), submenu: dictationLanguageMenu(settings) },
  ];
}

function meetingRows(settings: Settings): MenuItem[] {
  const meeting = meetingInMenus.current;
  if (!meeting) return [];
  const start = () =>
    void meeting
      .start()
      .catch((error: unknown) => logger('meet').error('could not start from the menu:', error));
  const controls: MenuItem[] = meeting.isRecording()
    ? [
        {
          label: menuText('Stop taking notes'),
          click: () => meeting.stop('the user stopped it from the bar'),
        },
        { label: menuText('Stop and delete the recording'), click: () => meeting.discard() },
      ]
    : [{ label: menuText('Take notes for this meeting'), click: start }];
  return [...controls, { label: menuText('Meeting language'), submenu: meetLanguageMenu(settings) }];
}

function showBars(shown: boolean): void {
  const patch = { showBarAlways: shown, showAgentAlways: shown };
  const settings = setSettings(patch);
  settingsEffects.get('barAtRest')?.(settings, patch);
  settingsEffects.get('agentCardAtRest')?.(settings, patch);
}

export function barMenu(): MenuItem[] {
  const settings = getSettings();
  const { showBarAlways } = settings;
  return separated(
    dictationRows(settings),
    agentRows(),
    meetingRows(settings),
    [
      ...lastTranscriptRows(),
      ...barPositionRows(),
      {
        label: menuText(showBarAlways ? 'Hide the bars' : 'Show the bars'),
        click: () => showBars(!showBarAlways),
      },
    ],
    [
      pageRow(menuText('Settings'), '/settings'),
      { label: menuText('Open the log file'), click: () => void revealLog() },
    ],
    [quitRow()],
  );
}

/** Resolves when the menu has closed. */
export async function popupBarMenu(): Promise<void> {
  // A menu closes on a click elsewhere only when its window has the focus.
  const bar = barInMenus.current?.window();
  if (!bar) return platform().menus.popup(barMenu());
  await lendKeyboard(bar, () => {
    bar.setFocusable(true);
    bar.bringForward();
  });
  try {
    await platform().menus.popup(barMenu(), bar);
  } finally {
    returnKeyboard(bar);
  }
}

// The bar menu's two language submenus.
import type { MenuItem } from '../../../platform/menus.ts';
import { languageName, menuWord, modeLabel } from '../../../shared/language/labels.ts';
import { DICTATION_LANGUAGES, resolveChoice, type LanguageCode } from '../../../shared/language/languages.ts';
import { cleanPin, type PinScope } from '../../../shared/language/pin.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import { setSettings } from '../../core/store/settings.ts';
import { separated } from './common-rows.ts';
import { barInMenus, dictationInMenus } from './menu-slots.ts';
import { menuText } from './menu-texts.ts';

const CHOSEN_HERE = 'chosen from the bar menu';

/** The scope that a new pin gets. */
let menuPinScope: PinScope = 'sticky';

function choose(code: LanguageCode | 'auto', scope: PinScope, reason = CHOSEN_HERE): void {
  dictationInMenus.current?.chooseLanguage(code, scope, reason);
}

function pickerRows({ uiLanguage, languageHotkey }: Settings): MenuItem[] {
  const bar = barInMenus.current;
  if (!bar) return [];
  const keys = (languageHotkey || '').replace(/(?<=^|\+)./g, (initial) => initial.toUpperCase());
  const label = menuWord(uiLanguage, 'picker') + (keys && ` (${keys})`);
  return [{ label, click: () => bar.toggleLanguagePanel('the bar menu') }];
}

export function dictationLanguageTitle({ language, languagePin, uiLanguage }: Settings): string {
  return `${menuWord(uiLanguage, 'title')}: ${modeLabel(language, cleanPin(languagePin), uiLanguage)}`;
}

export function dictationLanguageMenu(settings: Settings): MenuItem[] {
  const { uiLanguage } = settings;
  const pin = cleanPin(settings.languagePin);
  const scope = pin?.scope ?? menuPinScope;
  const chosen = resolveChoice(settings.language).languages;
  const others = DICTATION_LANGUAGES.map(({ code }) => code).filter((code) => !chosen.includes(code));

  const languageRow = (code: LanguageCode): MenuItem => ({
    type: 'radio',
    label: languageName(code, uiLanguage),
    checked: pin?.code === code,
    click: () => choose(code, scope),
  });
  const autoRow: MenuItem = {
    type: 'radio',
    label: `${menuWord(uiLanguage, 'autoChoice')}: ${chosen.map((code) => languageName(code, uiLanguage)).join(' + ')}`,
    checked: !pin,
    click: () => choose('auto', 'sticky'),
  };
  const othersRow: MenuItem = { label: menuWord(uiLanguage, 'others'), submenu: others.map(languageRow) };
  const onceRow: MenuItem = {
    type: 'checkbox',
    label: menuWord(uiLanguage, 'once'),
    checked: scope === 'once',
    click() {
      menuPinScope = scope === 'once' ? 'sticky' : 'once';
      if (pin) choose(pin.code, menuPinScope, 'scope changed from the bar menu');
    },
  };
  return separated(
    [autoRow],
    [...chosen.map(languageRow), ...(others.length > 0 ? [othersRow] : [])],
    [onceRow, ...pickerRows(settings)],
  );
}

export function meetLanguageMenu({ meet, uiLanguage }: Settings): MenuItem[] {
  const row = (language: string, label: string): MenuItem => ({
    type: 'radio',
    label,
    checked: (meet.language || 'auto') === language,
    click() {
      setSettings({ meet: { language } });
      logger('meet').info(`the meeting language is now ${language}`);
    },
  });
  return separated(
    [row('auto', menuText('Detect automatically'))],
    DICTATION_LANGUAGES.map(({ code, label, native }) =>
      row(
        code,
        uiLanguage === 'ar' || label === native ? languageName(code, uiLanguage) : `${label} — ${native}`,
      ),
    ),
  );
}

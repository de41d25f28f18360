// The question that the user gets when a helper asks to connect and Connect was not just pressed.
import { platform } from '../../../../platform/current.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { bringMainWindowForward, mainWindow } from '../../../core/windows/main-window.ts';

const WORDING = {
  en: (email: string) => ({
    message: 'Connect Chrome to Dorvane?',
    detail: `Dorvane will be able to read and act on pages in this Chrome, for ${email}. You can disconnect any time on the Integrations page.`,
    buttons: ['Connect', 'Not now'],
  }),
  ar: (email: string) => ({
    message: 'هل تريد ربط Chrome بـ Dorvane؟',
    detail: `ستتمكن Dorvane من قراءة الصفحات والتصرف فيها في متصفح Chrome هذا، باستخدام حسابك ${email}. يمكنك قطع الاتصال في أي وقت من الإعدادات ← الاتصالات.`,
    buttons: ['اتصال', 'ليس الآن'],
  }),
};

export async function askToConnect({ email }: { email: string }): Promise<boolean> {
  const parent = mainWindow();
  if (parent) bringMainWindowForward();
  const chosen = await platform().dialogs.message({
    type: 'question',
    title: 'Dorvane',
    ...WORDING[uiLanguageOf(getSettings())](email),
    // Any program can have this appear while the user types, and whoever is let in gets what the agent types.
    defaultId: 1,
    cancelId: 1,
    parent,
  });
  return chosen === 0;
}

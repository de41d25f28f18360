// The question that the user gets when a helper asks to connect and Connect was not just pressed.
import { browserLabel } from '../../../../shared/browser/browsers.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { askWhoEnters } from '../../../core/windows/ask-who-enters.ts';
import type { AskingProgram } from '../bridge/connect.ts';

interface Asking {
  email: string;
  program: AskingProgram | null;
}

/** Any program can say that it is the helper. So an unknown one is named, and the user is told when to say no. */
const WORDING = {
  en: ({ email, program }: Asking) => ({
    message: `Connect ${program?.browser ? browserLabel(program.browser) : 'a browser'} to Dorvane?`,
    detail: [
      `Dorvane will be able to read and act on pages in this browser, for ${email}. You can disconnect any time on the Integrations page.`,
      program && !program.browser && `Careful: this is no browser that Dorvane knows, but ${program.path}`,
      !program && 'Say yes only if you have just pressed "Connect to Dorvane" in your browser.',
    ],
    buttons: ['Connect', 'Not now'],
  }),
  ar: ({ email, program }: Asking) => ({
    message: `هل تريد ربط ${program?.browser ? browserLabel(program.browser) : 'متصفح'} بـ Dorvane؟`,
    detail: [
      `سيتمكن Dorvane من قراءة الصفحات والتصرف فيها في هذا المتصفح، باستخدام حسابك ${email}. يمكنك قطع الاتصال في أي وقت من صفحة التكاملات.`,
      program && !program.browser && `انتبه: هذا ليس متصفحًا يعرفه Dorvane، بل ${program.path}`,
      !program && 'وافق فقط إن كنت قد ضغطت للتو على «الاتصال بـ Dorvane» في متصفحك.',
    ],
    buttons: ['اتصال', 'ليس الآن'],
  }),
};

export function askToConnect(asking: Asking, signal: AbortSignal): Promise<boolean> {
  const { message, detail, buttons } = WORDING[uiLanguageOf(getSettings())](asking);
  return askWhoEnters({ message, detail: detail.filter(Boolean).join('\n\n'), buttons, signal });
}

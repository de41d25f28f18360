// Recognises the spoken commands that switch incognito. The whole utterance must be the command.
import { anySpelling } from '../language/arabic.ts';
import { collapseSpaces } from '../text/strings.ts';

const MAX_COMMAND_LENGTH = 60;

const english = (form: string) => new RegExp(`^${form}[.!]?$`, 'i');
const arabic = (form: string) => new RegExp(`^${anySpelling(form)}[.!؟]?$`);

const INCOGNITO = 'incognito(?: mode)?';
const MODE = '(?:(?:ال)?وضع )?';
const HIDDEN = '(?:التخفي|الخفي)';

const OFF_FORMS = [
  english(`(?:please )?(?:leave|exit|stop|turn off|end|quit) (?:the )?${INCOGNITO}`),
  english(`${INCOGNITO} off`),
  arabic(`(?:اقفل|اغلق|ا?وقف|ايقاف|ا?طفي|الغي?|اخرج من|اطلع من) ?${MODE}${HIDDEN}`),
];

const ON_FORMS = [
  english(`(?:please )?(?:go|turn on|switch to|start|enter) (?:the )?${INCOGNITO}`),
  english(`${INCOGNITO}(?: on)?`),
  arabic(`(?:شغل|تشغيل|فعل|تفعيل|ادخل|خش) ?(?:على )?${MODE}(?:التصفح الخفي|${HIDDEN})`),
  arabic(`${MODE}${HIDDEN}`),
];

export function incognitoCommand(text?: string | null): 'on' | 'off' | null {
  const said = collapseSpaces(text ?? '');
  if (said.length > MAX_COMMAND_LENGTH) return null;
  if (OFF_FORMS.some((form) => form.test(said))) return 'off';
  return ON_FORMS.some((form) => form.test(said)) ? 'on' : null;
}

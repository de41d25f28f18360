// Arabic phrases that press keys.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';

interface ArabicCommand {
  /** With commas between them. */
  phrases: string;
  combo: string;
  repeat?: number;
  label: string;
  kind?: 'submit';
}

export const ARABIC_SEND = 'ابعت, ابعتها, ابعته, ابعتهم, ابعث, ابعثها, أرسل, أرسلها, أرسله, إرسال, سيند';

const ARABIC_COMMANDS: readonly ArabicCommand[] = [
  { combo: 'enter', label: 'Sent', kind: 'submit', phrases: ARABIC_SEND },
  {
    combo: 'ctrl+a',
    label: 'Selected all',
    phrases: 'حدد الكل, حدد كله, اختار الكل, اختر الكل, علّم على الكل, سيلكت اول, سيليكت اول',
  },
  { combo: 'ctrl+c', label: 'Copied', phrases: 'انسخ, انسخه, انسخها, انسخ ده, نسخ, كوبي' },
  { combo: 'ctrl+v', label: 'Pasted', phrases: 'الصق, الصقه, الصقها, لصق, بيست' },
  { combo: 'ctrl+x', label: 'Cut', phrases: 'قص, قصه, قصها' },
  { combo: 'ctrl+z', label: 'Undo', phrases: 'تراجع, ارجع, رجوع, اندو' },
  { combo: 'ctrl+y', label: 'Redo', phrases: 'ريدو, أعد التنفيذ, إعادة التنفيذ' },
  { combo: 'ctrl+s', label: 'Saved', phrases: 'احفظ, احفظه, احفظها, حفظ, سيف' },
  { combo: 'ctrl+f', label: 'Find', phrases: 'دور في الصفحة, ابحث في الصفحة, بحث في الصفحة, فايند' },
  { combo: 'ctrl+b', label: 'Bold', phrases: 'خط عريض, بولد, خليه بولد' },
  { combo: 'ctrl+i', label: 'Italic', phrases: 'خط مائل, مائل, ايتاليك' },
  { combo: 'ctrl+u', label: 'Underline', phrases: 'تحته خط, حط تحته خط, اندر لاين' },
  { combo: 'ctrl+backspace', label: 'Deleted last word', phrases: 'امسح اخر كلمة, احذف اخر كلمة' },
  { combo: 'delete', label: 'Deleted', phrases: 'امسح ده, امسحه, امسحها, احذفه, احذفها, احذف ده' },
  { combo: 'ctrl+shift+left', label: 'Selected last word', phrases: 'حدد اخر كلمة, اختار اخر كلمة' },
  { combo: 'shift+home', label: 'Selected line', phrases: 'حدد السطر, حدد اخر سطر, اختار السطر' },
  { combo: 'ctrl+home', label: 'Start', phrases: 'روح للأول, روح لأول الصفحة, أول الصفحة' },
  { combo: 'ctrl+end', label: 'End', phrases: 'روح للآخر, روح لآخر الصفحة, آخر الصفحة' },
  { combo: 'enter', label: 'New line', phrases: 'سطر جديد' },
  { combo: 'enter', repeat: 2, label: 'New paragraph', phrases: 'فقرة جديدة, براجراف جديد' },
];

/** By normalised phrase. */
export const ARABIC_INDEX = lazy(
  () =>
    new Map(
      ARABIC_COMMANDS.flatMap((row) =>
        row.phrases.split(',').map((phrase) => [normalizeForMatch(phrase), row] as const),
      ),
    ),
);

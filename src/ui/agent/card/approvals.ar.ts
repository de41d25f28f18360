// What the program itself asks leave for, in Arabic.
export default {
  // One file at a time
  'Save {name}?': 'هل تحفظ {name}؟',
  'Move {name}?': 'هل تنقل {name}؟',
  'Move to {bin} {name}?': 'هل تنقل {name} إلى {bin}؟',
  'Delete {name} permanently?': 'هل تحذف {name} نهائيًا؟',
  'Create {path} with {n} characters.': 'إنشاء {path} وفيه {n} حرف.',
  'Overwrite {path} with {n} characters.': 'استبدال محتوى {path} بنص من {n} حرف.',
  'Create {path} — {n} bytes.': 'إنشاء {path} بحجم {n} بايت.',
  'Overwrite {path} — {n} bytes.': 'استبدال محتوى {path} بحجم {n} بايت.',
  'Move {path} to {bin}.': 'نقل {path} إلى {bin}.',
  'Move {path} to {to}.': 'نقل {path} إلى {to}.',
  'Copy {path} to {to}.': 'نسخ {path} إلى {to}.',
  'Overwrite {path}.': 'استبدال {path}.',
  'Run the new voice command "{name}"?': 'هل تنفّذ الأمر الصوتي الجديد «{name}»؟',
  'Overwrite {path} with the filled form.': 'استبدال {path} بالنموذج بعد ملئه.',
  'Change {path}.': 'تغيير {path}.',
  'Change cells in {path}: {n}.': 'تغيير خلايا في {path}، وعددها {n}.',
  'A command would permanently delete {path} ({via}).': 'سيحذف أمرٌ {path} نهائيًا ({via}).',
  'A command would move {path} ({via}).': 'سينقل أمرٌ {path} إلى مكان آخر ({via}).',
  'A command would write to {path} ({via}).': 'سيكتب أمرٌ في {path} ({via}).',
};

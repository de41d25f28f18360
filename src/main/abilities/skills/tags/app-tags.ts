// Desktop and web applications, by their names and their kinds of file.
import { all, any, english, not, opening, row, says, type TagRule } from './tag-rule.ts';

export const APP_TASK_TAGS: readonly TagRule[] = [
  row('photoshop', 'photo ?shop|psds?', 'فوتوشوب'),
  row('illustrator', 'illustrator|ai files?', 'اليستريتور|اليستراتور'),
  row('indesign', 'in ?design|indd|idml', 'ان ?ديزاين|انديزاين'),
  row('premiere', 'premiere(?: pro)?|prproj', 'بريمير'),
  row('after-effects', 'after ?effects|aerender|aep', 'افتر ?افكتس?|افتر ?ايفكت'),
  row('acrobat', 'acrobat|adobe reader', 'اكروبات'),
  row('lightroom', 'light ?room|lrcat', 'لايت ?روم'),
  row('audition', 'adobe audition|(?:in|open|with|use) audition', 'ادوبي اوديشن|اوديشن'),
  row('adobe-express', 'adobe express', 'ادوبي اكسبريس'),
  row('autocad', 'auto ?cad|dwg|autolisp', 'اوتو ?كاد'),
  [
    'blender',
    any(
      opening(all(english('blender'), not(english('buy|order|kitchen|smoothies?|juice|blend it|blend the')))),
      says('blend files?', 'بلندر'),
    ),
  ],
  row('vscode', 'vs ?code|visual studio code', 'فيجوال ستوديو|في ?اس ?كود'),
  [
    'msexcel',
    opening(
      all(
        english('(?:(?:ms|microsoft) )?excel|xlsx|xlsm|power query|vlookups?|xlookups?|pivot ?tables?'),
        not(english('google sheets?|mail merge')),
      ),
    ),
  ],
  [
    'msword',
    opening(
      all(
        english(
          '(?:ms|microsoft) word|(?:in|into|open|using|with|from) word(?! (?:for|by|of|order|count)\\b)|word (?:docs?|documents?|files?|template)|docx|mail merge|table of contents|track(?:ed)? changes',
        ),
        not(english('google docs?')),
      ),
    ),
  ],
  row('powerpoint', 'power ?point|pptx?', 'باور ?بوينت'),
  [
    'presentation',
    any(
      opening(
        all(
          english('slide deck|pitch deck|presentation|slideshow|slides (?:about|on|for)'),
          not(english('google slides?')),
        ),
      ),
      says('keynote deck', 'برزنتيشن|بريزنتيشن|عرض تقديمي'),
    ),
  ],
  row('google-sheets', 'google sheets?|gsheets?', 'جوجل شيت'),
  row('google-docs', 'google docs?|gdocs?', 'جوجل دوك'),
  row('google-slides', 'google slides?', 'جوجل سلايد'),
  row('google-drive', 'google drive|gdrive|my drive', 'جوجل درايف'),
  row(
    'notion-db',
    String.raw`notion (?:\w+ )?(?:database|db|table|board|tracker)|(?:database|table|tracker|board) in notion`,
    '(?:جدول|داتا ?بيز|قاعده بيانات) .{0,20}نوشن',
  ),
  row('capcut', 'cap ?cut', 'كاب ?كات'),
  row('davinci', 'da ?vinci(?: resolve)?|resolve (?:studio|project|timeline)', 'دافنشي'),
  row('obs', 'obs(?: studio)?', 'او ?بي ?اس'),
];

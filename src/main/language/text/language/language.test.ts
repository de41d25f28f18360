import { expect, test } from 'vitest';
import { finishArabic } from './finish-arabic.ts';
import { enforceLanguagePin, singlePinnedLanguage } from './language-pin.ts';

test.each([
  ['ازيك, عامل ايه', 'ازيك، عامل ايه؟', ['arabic marks', 'question']],
  ['هل انت جاهز. وفين الكتاب.', 'هل انت جاهز؟ وفين الكتاب؟', ['question']],
  ['إمتى هتيجي. هتيجي ولا لأ.', 'إمتى هتيجي؟ هتيجي ولا لأ؟', ['question']],
  ['يعني، انا مش عارف، يعني.', 'انا مش عارف.', ['edge fillers']],
  ['يعني إذا ما بدك تيجي، خبرني.', 'يعني إذا ما بدك تيجي، خبرني.', []],
  ['يعني ايه.', 'يعني ايه؟', ['question']],
  ['رائع?! تمام.. ماشي ،حاضر,.', 'رائع؟ تمام. ماشي، حاضر.', ['arabic marks', 'edge fillers']],
  ['رائع!!! تمام... دفعت 1,000 جنيه.', 'رائع!!! تمام... دفعت 1,000 جنيه.', []],
  ['من فضلك ابعت الملف.', 'من فضلك ابعت الملف.', []],
  ['من القاهرة ساعتين. من يعرف الطريق.', 'من القاهرة ساعتين. من يعرف الطريق؟', ['question']],
  ['من 9 إلى 5. من وجهة نظري كفاية.', 'من 9 إلى 5. من وجهة نظري كفاية.', []],
  ['مش عارف ليه. علاش ما جيتيش.', 'مش عارف ليه. علاش ما جيتيش؟', ['question']],
  ['من المسؤول عن المشروع.', 'من المسؤول عن المشروع؟', ['question']],
  ['انت فين دلوقتي', 'انت فين دلوقتي؟', ['question']],
  ['انت جاي، صح.', 'انت جاي، صح؟', ['question']],
  ['من شروط العقد دفع مقدم. أيوه كلامك صح.', 'من شروط العقد دفع مقدم. أيوه كلامك صح.', []],
  ['كم أنا سعيد. كيف ما تبي. أنا عارف هو فين.', 'كم أنا سعيد. كيف ما تبي. أنا عارف هو فين.', []],
  [
    'وش صار. هو انت اللي كلمته. ينفع أجيلك بكرة.',
    'وش صار؟ هو انت اللي كلمته؟ ينفع أجيلك بكرة؟',
    ['question'],
  ],
  ['كام يوم كده وأرجع. شو حلو المكان. كم كنت سعيدا.', 'كام يوم كده وأرجع. شو حلو المكان. كم كنت سعيدا.', []],
  ['إزاي ده حصل أنا نفسي معرفش.', 'إزاي ده حصل أنا نفسي معرفش.', []],
  ['كيف أن الأيام تمر. ما رأيك في العرض.', 'كيف أن الأيام تمر. ما رأيك في العرض؟', ['question']],
  [
    'كم أحبك يا أمي. ما المشكلة. ما الحياة إلا لعبة.',
    'كم أحبك يا أمي. ما المشكلة؟ ما الحياة إلا لعبة.',
    ['question'],
  ],
  ['كم من صديق فقدنا. كم من الوقت بقي.', 'كم من صديق فقدنا. كم من الوقت بقي؟', ['question']],
  [
    'إزاي الواحد ينسى أمه. إيه الحلاوة دي. شو هالجمال.',
    'إزاي الواحد ينسى أمه. إيه الحلاوة دي. شو هالجمال.',
    [],
  ],
  ['تمام. This is fine, ok? Send the ملف, please', 'تمام. This is fine, ok? Send the ملف, please', []],
])('finishes %j', (heard, text, changes) => {
  expect(finishArabic(heard)).toEqual({ text, changes });
});

test('converts digits when asked', () => {
  expect(finishArabic('الساعة 12', { digits: 'arabic' })).toEqual({ text: 'الساعة ١٢', changes: ['digits'] });
  expect(finishArabic('الساعة ١٢', { digits: 'western' }).text).toBe('الساعة 12');
});

test.each([
  ['hello مرحبا world', 'en', { text: 'hello world', cut: 5 }],
  ['مَرحـبا، hello, يا, world', 'en', { text: 'hello, world', cut: 7 }],
  ['Smørrebrød café', 'en', { text: 'Smorrebrod café', cut: 0, folded: 2 }],
  ['ابعت ال file، привет تمام؟', 'ar', { text: 'ابعت ال file، تمام؟', cut: 6 }],
  ['東京のコーヒー ok 한국', 'ja', { text: '東京のコーヒー ok', cut: 2 }],
  ['привет', undefined, { text: 'привет', cut: 0 }],
])('pins %j to %s', (text, language, pinned) => {
  expect(enforceLanguagePin(text, language)).toMatchObject(pinned);
});

test('only a single language is a pin', () => {
  expect([['en', 'EN ', ''], ['en', 'ar'], []].map(singlePinnedLanguage)).toEqual([
    'en',
    undefined,
    undefined,
  ]);
});

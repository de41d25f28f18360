import { expect, test } from 'vitest';
import { skillHints, withRole, withServiceTags } from './skill-hints.ts';
import { tagsOfTask, TASK_TAGS } from './task-tags.ts';

/** Each request with tags that it must have, and after "!" some that it must not. */
const REQUESTS: readonly (readonly [request: string, tags: string])[] = [
  ['Send an email to Sam about the invoice', 'mail invoicing email-writing'],
  ['ابعت إيميل لأحمد عن الفاتورة', 'mail invoicing email-writing'],
  ['افتح الواتساب وابعت رسالة لمنى', 'whatsapp messages'],
  ['اعملي موقع للمطعم بتاعي', 'website-build'],
  ['النت بطيء من الصبح', 'network-fix'],
  ['What does your voice cost?\nopen the settings', 'dorvane'],
  ['Write a one-page report and say which file each number is from', 'report-writing ! files'],
  ['The pictures have silly names. Call them Rome 1, Rome 2 and so on', 'files'],
  ['رتب الملفات اللي على الديسكتوب', 'files'],
  ['Add eggs to shopping.txt and send me the file', '! files'],
  ['What is new in the gym contract?', '! documents'],
  ['Put calm music under talk.mp4', '! media'],
  ['A video for our school fair. Cheerful music please', '! media'],
  ['I need an invitation to our golden wedding. Use ruth.jpg and some romantic music', '! media'],
  ['Put some music on', 'media'],
  ['I want to hear the new song by Adele', 'media'],
  ['عايز أسمع أغاني فيروز', 'media'],
  ['خلي الفيديو مربع وشغل موسيقى هادية في الآخر', '! media'],
  ['Play the music video of my favourite song', 'media'],
  ['build me a pivot table', '! coding'],
  ['build the parser', 'coding'],
  ['explain this code', 'coding'],
  ['code me a small game', 'coding'],
  ['add the code SAVE10', '! coding'],
  ['Leave out the alarm code', '! coding'],
  ['My quiz is in code/quiz', '! coding'],
  ['open VS Code', 'vscode ! coding'],
  ['zoom in on the map', '! video-meetings'],
  ['start a Zoom call', 'video-meetings'],
  ['render this in Blender', 'blender'],
  ['order a blender for the kitchen', '! blender'],
  ['a sprint board in Notion', '! project-board'],
  ['put xlsx data in a mail merge', '! msexcel'],
  ['summarise this YouTube lecture', 'youtube-transcript ! clip-transcript'],
  ['transcribe this TikTok', 'clip-transcript ! youtube-transcript'],
  ['لخصلي الفيديو ده على يوتيوب', 'youtube-transcript'],
  ['who runs this TikTok account', 'tiktok-lookup ! x-lookup'],
  ['مين صاحب الحساب ده على فيسبوك', 'facebook-lookup'],
  ['ثمين جدا على فيسبوك', '! facebook-lookup'],
  ['when did the channel on YouTube start', 'youtube-lookup'],
  ['last seen at the station', 'missing-person'],
  ['his WhatsApp says last seen at nine', '! missing-person'],
  ['الملف اختفى من الشاشة', '! missing-person'],
  ['I smell something like gas', 'emergency'],
  ['عايز رقم الإسعاف', 'emergency'],
  ['build an AI agent and run evals on it', 'ai-evals ! ai-agent'],
  ['make a landing page in Figma', '! website-build'],
  ['انقل فواتير 2025 من المستندات للفلاشة', '! documents'],
  ['اكتبلي مستند عن الرحلة', 'documents'],
  ['رتبلي كل الصور في فولدرات', 'files'],
  ['compare the kettles in the shops and put a list in my Documents', 'research'],
  ['compare the two contracts on my desktop', '! research'],
  ['دور في النت على أحسن غسالة وحط النتيجة في المستندات', 'research'],
  ['دور على السيرة الذاتية بتاعتي في الفلاشة وحطها على سطح المكتب', '! research'],
  ['اشتري ورد لماما، ورد على رسالتها', '! documents'],
  ['كلم الموردين بكرة', '! documents'],
  ['عايزك تلخصلي الفيديو ده على يوتيوب', 'youtube-transcript'],
  ['ممكن ترتبلي الملفات اللي في التنزيلات', 'files'],
  ['promote my bakery on Instagram', 'replicate instagram'],
];

function expectTags(tags: readonly string[], listed: string): void {
  const [wanted = [], unwanted = []] = listed.split('!').map((list) => list.split(' ').filter(Boolean));
  expect(tags).toEqual(expect.arrayContaining(wanted));
  expect(tags.filter((tag) => unwanted.includes(tag))).toEqual([]);
}

test.for(REQUESTS)('"%s" is about %s', ([request, listed]) => expectTags(tagsOfTask(request), listed));

test('Hints are tags, then the program in front, then a few words of the request itself', () => {
  expect(TASK_TAGS).toHaveLength(169);
  expect(skillHints('tidy asp.net. api c++ excel', { focusProcess: ' EXCEL ' })).toEqual([
    'excel',
    'msexcel',
    'tidy',
    'asp.net',
  ]);
  expect(skillHints('', { focusProcess: 'WhatsApp.Root' })).toEqual(['whatsapp']);
  expect(skillHints('', { focusProcess: 'chrome.exe' })).toEqual([]);
  const letters = [...'abcdefghijklmnop'];
  expect(skillHints(letters.map((letter) => `zzz${letter}`).join(' '))).toHaveLength(12);
  expect(skillHints(TASK_TAGS.map(([tag]) => tag).join(' '))).toHaveLength(24);
});

test.for<readonly [request: string, tags: string]>([
  ['where is the letter from the bank?', '! documents'],
  ['فين عقد إيجار الشقة بتاعتي وبيخلص إمتى؟', '! documents'],
  ['copy the presentation and budget.csv to the stick', '! presentation excel'],
  ['Compare class.csv with account.csv, and write the names into missing.txt', '! research excel'],
  ['Put the totals into budget.xlsx and format them', 'msexcel'],
  ['put my expenses into a spreadsheet', 'excel'],
  ['use Excel to make a budget', 'excel'],
  ['how do I make a pivot table in Excel?', 'excel'],
  ['send Sara a presentation about bees', 'presentation'],
  ['research electric cars and save it as cars.docx', 'research'],
  ['The party is later. Change that in flyer.docx', 'msword ! documents'],
  ['Total Documents/expenses.csv and write it to Documents/totals.txt', '! documents excel'],
  ['The letters are in my Documents. Which one is the newest? Open it', '! documents'],
  ['open the letter from the bank and write an answer', 'documents'],
  ['back up my Documents to the stick', '! documents'],
  ['Write an agreement for lending our camper van, please.\n\nA refund when it breaks down', '! refunds'],
  ['a cover letter for the job at the library', 'documents resume'],
  ['ذكّرني أجدد عقد الإيجار يوم الأحد', '! documents'],
  ['Remind me to email Sara the letter. Then fix the totals in Excel', 'excel ! mail documents'],
  ['Make bakery.mp4 square for Facebook', '! social facebook'],
  ['Make a reel for our Instagram story and send it to Sara on WhatsApp', 'whatsapp ! social instagram'],
  ['خلي الفيديو مربع عشان انستجرام', '! social instagram'],
  ["Find the video for Sara's wedding on Facebook", 'facebook'],
  ['Write a post for LinkedIn', 'linkedin'],
])('"%s" gets procedures for %s', ([request, listed]) => expectTags(skillHints(request), listed));

test('what was pasted along holds nothing up', () => {
  expect(skillHints(`decode this: ${'a'.repeat(100_000)}`)).toEqual(['decode']);
  expect(skillHints('them and '.repeat(10_000))).toEqual([]);
});

test('Connected services and the role lead the list', () => {
  expect(withServiceTags(['pdf', 'excel'], ['meet', 'sheets'])).toEqual(['excel', 'pdf']);
  expect(withServiceTags(['pdf'], ['meet', 'telegram'])).toEqual(['pdf']);
  expect(withRole(['role.it', 'pdf'], 'teacher')).toEqual(['role.teacher', 'pdf']);
  expect(withRole(['role.it', 'pdf'], 'none')).toEqual(['role.it', 'pdf']);
});

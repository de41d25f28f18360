// Tells the user that the keys of outside assistants were ended, because another program has the address they are for.
import { platform } from '../../../../platform/current.ts';
import { wordedBy } from '../../store/interface-words.ts';
import { openDorvanePage } from '../../windows/main-window.ts';

const inWords = wordedBy({
  'Connect your assistants again': 'أعد ربط مساعديك',
  'Another program took the address at which Claude and others reach Dorvane. Their keys were ended, so that it cannot use them. Make new ones on the Integrations page.':
    'أخذ برنامج آخر العنوان الذي يصل به Claude وغيره إلى Dorvane. أُلغيت مفاتيحهم حتى لا يستخدمها. أنشئ مفاتيح جديدة في صفحة التكاملات.',
});

export function tellOfEndedKeys(): void {
  const { notifications } = platform();
  if (!notifications.isSupported()) return;
  notifications.show({
    title: inWords('Connect your assistants again'),
    body: inWords(
      'Another program took the address at which Claude and others reach Dorvane. Their keys were ended, so that it cannot use them. Make new ones on the Integrations page.',
    ),
    onClick: () => openDorvanePage('/integrations'),
  });
}

// Begins a new chat, as Ctrl+N does.
import { Plus } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';

export function NewChatButton(props: ComponentProps<typeof Button>) {
  const t = useTranslate();
  return (
    <Button icon={Plus} title={`${t('New chat')} (Ctrl+N)`} {...props}>
      {t('New chat')}
    </Button>
  );
}

// Asks before something that cannot be taken back. After a question box of the browser's own, text fields can stay dead.
import { type ReactNode, useState } from 'react';
import { Button } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { Modal } from './modal.tsx';

interface Question {
  question: string;
  /** What the button says that goes ahead. */
  action: string;
  onYes: () => void;
}

/** Put `confirmation` anywhere in the component. Texts are given already translated. */
export function useConfirmation(): {
  confirmation: ReactNode;
  ask: (question: string, action: string, onYes: () => void) => void;
} {
  const t = useTranslate();
  const [asked, setAsked] = useState<Question>();
  const close = () => setAsked(undefined);

  function confirm() {
    close();
    asked?.onYes();
  }

  const footer = (
    <>
      <Button onClick={close}>{t('Cancel')}</Button>
      <Button variant="danger" onClick={confirm}>
        {asked?.action}
      </Button>
    </>
  );
  return {
    ask: (question, action, onYes) => setAsked({ question, action, onYes }),
    confirmation: asked && (
      <Modal
        open
        className="narrow"
        showClose={false}
        ariaLabel={asked.question}
        footer={footer}
        onClose={close}
      >
        <p>{asked.question}</p>
      </Modal>
    ),
  };
}

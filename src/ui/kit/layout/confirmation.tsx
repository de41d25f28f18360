// Asks before something that cannot be taken back. After the browser's own question boxes, text fields can stay dead.
import { Button } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { Modal } from './modal.tsx';

interface ConfirmationProps {
  question: string;
  /** What the button says that goes ahead. */
  action: string;
  onConfirm: () => void;
  /** Called for either answer. */
  onClose: () => void;
}

export function Confirmation({ question, action, onConfirm, onClose }: ConfirmationProps) {
  const t = useTranslate();
  function confirm() {
    onClose();
    onConfirm();
  }
  const footer = (
    <>
      <Button onClick={onClose}>{t('Cancel')}</Button>
      <Button variant="danger" onClick={confirm}>
        {action}
      </Button>
    </>
  );
  return (
    <Modal open className="narrow" showClose={false} ariaLabel={question} footer={footer} onClose={onClose}>
      <p>{question}</p>
    </Modal>
  );
}

// Connects the user's Telegram: a code to scan, or the same link to open here.
import { useState } from 'react';
import { telegramAppLink } from '../../../../shared/telegram/bot-link.ts';
import { Button, LinkButton } from '../../../kit/controls/button.tsx';
import { COPIED_MS, copyText } from '../../../kit/controls/copy-button.tsx';
import { QrCode } from '../../../kit/controls/qr-code.tsx';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';

export function TelegramLinkDialog({ link, onClose }: { link: string; onClose: () => void }) {
  const t = useTranslate();
  const [copied, setCopied] = useState(false);
  const appLink = telegramAppLink(link);
  useSignalAfter(copied, COPIED_MS, () => setCopied(false));
  const copy = async () => setCopied(await copyText(link));
  return (
    <Modal open title={t('Connect Telegram')} onClose={onClose}>
      <Stack gap={4} style={{ alignItems: 'center' }}>
        <p>
          {t(
            "Scan this with your phone's camera or Telegram's QR scanner, then press Start, and say here that it is you. No password needed.",
          )}
        </p>
        <QrCode text={link} size={200} label={t('Telegram connect QR code')} />
        <Row gap={2} style={{ justifyContent: 'center' }}>
          {appLink && (
            <LinkButton href={appLink} target="_blank" rel="noreferrer" variant="primary">
              {t('Open Telegram on this computer')}
            </LinkButton>
          )}
          <LinkButton href={link} target="_blank" rel="noreferrer">
            {t('Open in the browser')}
          </LinkButton>
          <Button onClick={() => void copy()}>{t(copied ? 'Copied' : 'Copy the magic link')}</Button>
        </Row>
      </Stack>
    </Modal>
  );
}

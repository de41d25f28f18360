// Sharing progress. The program sends nothing itself: networks open in the browser, and the picture is copied or saved.
import { Copy, Download, Link } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { shareIntentUrl, shareTargets } from '../../../../shared/grow/share-targets.ts';
import type { GrowSnapshot } from '../../../../shared/grow/snapshot.ts';
import { mascotTier } from '../../../../shared/mascot/looks.ts';
import type { MascotMood } from '../../../../shared/mascot/moods.ts';
import { useStreakMood } from '../../../kit/brand/mascot.tsx';
import { Button, LinkButton } from '../../../kit/controls/button.tsx';
import { copyText } from '../../../kit/controls/copy-button.tsx';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { CARD_SIZE, drawShareCard } from './share-card.ts';
import styles from './share.module.css';

const PNG = 'image/png';
const DOWNLOAD_KEPT_MS = 10_000;
const GLOOMY_MOODS = new Set<MascotMood>(['sad', 'sleepy', 'worried']);
/** The other networks share a link or nothing. */
const TAKE_WORDS_ALONE = new Set(['x', 'whatsapp']);

function pictureOf(canvas: HTMLCanvasElement | null): Promise<Blob | null> {
  return new Promise((resolve) => (canvas ? canvas.toBlob(resolve, PNG) : resolve(null)));
}

function download(picture: Blob, name: string): void {
  const href = URL.createObjectURL(picture);
  Object.assign(document.createElement('a'), { href, download: name }).click();
  setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_KEPT_MS);
}

function Networks({ link, words, onOpen }: { link: string; words: string; onOpen: () => void }) {
  return (
    <Row>
      {shareTargets
        .filter(({ id }) => link || TAKE_WORDS_ALONE.has(id))
        .map(({ id, label, template }) => (
          <LinkButton
            key={id}
            href={shareIntentUrl(template, link, words)}
            target="_blank"
            rel="noreferrer"
            onClick={onOpen}
          >
            {label}
          </LinkButton>
        ))}
    </Row>
  );
}

export function ShareStreakDialog({ snapshot, onClose }: { snapshot: GrowSnapshot; onClose: () => void }) {
  const t = useTranslate();
  const isRightToLeft = useUiLanguage().dir === 'rtl';
  const link = useSitePages().productSiteUrl;
  const canvas = useRef<HTMLCanvasElement>(null);
  const [status, setStatus] = useState('');
  const { mood: ownMood, level } = useStreakMood(snapshot);
  const streak = snapshot.view.streak.current;

  const mood = GLOOMY_MOODS.has(ownMood) ? 'happy' : ownMood;
  const headline =
    streak > 0 ? t(streak === 1 ? '{n} day' : '{n} days', { n: streak }) : t('Level {n}', { n: level });
  const row = streak > 1 ? 'in a row with Dorvane · Level {n}' : 'with Dorvane · Level {n}';
  const sub = streak > 0 ? t(row, { n: level }) : t('with Dorvane');
  const look = t(mascotTier(level).name);
  const invitation =
    streak > 1
      ? t("I'm on a {n}-day streak with Dorvane: I talk, it types and gets the work done. Join me:", {
          n: streak,
        })
      : t("I'm using Dorvane: I talk, it types and gets the work done. Join me:");
  // With no link to lead up to, the closing "Join me:" goes too.
  const words = link ? invitation : invitation.slice(0, invitation.lastIndexOf('.') + 1);

  useEffect(() => {
    const drawing = new AbortController();
    if (canvas.current)
      void drawShareCard(
        canvas.current,
        { level, mood, headline, sub, look, link, isRightToLeft },
        drawing.signal,
      );
    return () => drawing.abort();
  }, [level, mood, headline, sub, look, link, isRightToLeft]);

  async function copyPicture() {
    const picture = await pictureOf(canvas.current);
    const isCopied =
      picture &&
      (await navigator.clipboard.write([new ClipboardItem({ [PNG]: picture })]).then(
        () => true,
        () => false,
      ));
    setStatus(
      t(
        isCopied
          ? 'Picture copied. Paste it into your post.'
          : 'The picture could not be copied. Save it instead.',
      ),
    );
  }

  async function savePicture() {
    const picture = await pictureOf(canvas.current);
    if (!picture) return;
    download(picture, streak > 0 ? `dorvane-${streak}-day-streak.png` : 'dorvane-progress.png');
    setStatus(t('The picture goes to your downloads.'));
  }

  async function copyWords() {
    const isCopied = await copyText(`${words} ${link}`.trim());
    setStatus(isCopied ? t(link ? 'Words and link copied.' : 'Copied') : link || words);
  }

  return (
    <Modal open title={t('Share your progress')} className={styles.dialog} onClose={onClose}>
      <Stack>
        <canvas ref={canvas} {...CARD_SIZE} className={styles.card} role="img" aria-label={words} />
        <Networks
          link={link}
          words={words}
          onOpen={() =>
            setStatus(t('For X, LinkedIn and Facebook, paste the picture into the post: copy it first.'))
          }
        />
        <Row>
          <Button variant="primary" icon={Copy} onClick={() => void copyPicture()}>
            {t('Copy picture')}
          </Button>
          <Button icon={Download} onClick={() => void savePicture()}>
            {t('Save picture')}
          </Button>
          <Button icon={Link} onClick={() => void copyWords()}>
            {t(link ? 'Copy words and link' : 'Copy words')}
          </Button>
        </Row>
        {status && <Muted role="status">{status}</Muted>}
      </Stack>
    </Modal>
  );
}

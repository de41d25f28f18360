// A video on the agent card: how far it is, then the video itself.
import { Copy, ExternalLink, FolderOpen, Scissors, Square, Volume2 } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { VideoCard } from '../../../shared/agent/run.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import type { VideoAction } from '../../../shared/video/card-actions.ts';
import { BUSY_STATES } from '../../../shared/video/project.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { ProgressBar } from '../../kit/status/progress.tsx';
import styles from './run-video-card.module.css';

const DID_NOT_WORK = phrase('That did not work this time.');

function Progress({ video: { kind, projectId, progress = 0, message } }: { video: VideoCard }) {
  const t = useTranslate();
  const [isStopping, setStopping] = useState(false);
  const stop = () => {
    setStopping(true);
    void dorvane.video.act(kind, projectId, 'cancel').catch(() => setStopping(false));
  };
  const percent = Math.min(100, Math.max(0, Math.round(progress * 100)));
  const line = t(message || 'Making the video');
  return (
    <div className={styles.progress}>
      <ProgressBar label={line} percent={percent} tone="accent" />
      <p dir="ltr">
        <bdi>{line}</bdi> {percent}%
      </p>
      <Button size="sm" icon={Square} disabled={isStopping} onClick={stop}>
        {t('Stop the video')}
      </Button>
    </div>
  );
}

/** An address for the file's bytes, which the page holds for as long as it shows them. */
function useVideoAddress({ kind, projectId, fileVersion }: VideoCard): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    let held: string | undefined;
    let isGone = false;
    dorvane.video.media(kind, projectId).then(
      (bytes) => {
        if (isGone || !bytes) return;
        held = URL.createObjectURL(new Blob([bytes], { type: 'video/mp4' }));
        setAddress(held);
      },
      () => {},
    );
    return () => {
      isGone = true;
      setAddress(undefined);
      if (held) URL.revokeObjectURL(held);
    };
  }, [kind, projectId, fileVersion]);
  return address;
}

function Player({ video }: { video: VideoCard }) {
  const t = useTranslate();
  const address = useVideoAddress(video);
  const player = useRef<HTMLVideoElement>(null);
  const [isMuted, setMuted] = useState(true);
  const [note, setNote] = useState('');
  const { width = 9, height = 16, kind, projectId } = video;

  const act = (action: VideoAction) => () =>
    void dorvane.video.act(kind, projectId, action).then(
      ({ message = '' }) => setNote(message),
      () => setNote(DID_NOT_WORK),
    );
  const soundOn = () => {
    if (!player.current) return;
    player.current.muted = false;
    void player.current.play().catch(() => {});
  };

  return (
    <div className={styles.video}>
      <div className={styles.frame} data-portrait={height > width || undefined}>
        <video
          ref={player}
          src={address}
          style={{ aspectRatio: `${width} / ${height}` }}
          muted
          autoPlay
          playsInline
          controls
          aria-label={video.fileName ?? undefined}
          onVolumeChange={({ currentTarget }) => setMuted(currentTarget.muted)}
        />
        {isMuted && address && (
          <Button size="sm" icon={Volume2} onClick={soundOn}>
            {t('Sound on')}
          </Button>
        )}
      </div>
      <div className={styles.actions}>
        <Button size="sm" icon={FolderOpen} onClick={act('reveal')}>
          {t('Show in folder')}
        </Button>
        <Button size="sm" icon={ExternalLink} onClick={act('open')}>
          {t('Open')}
        </Button>
        <Button size="sm" icon={Copy} onClick={act('copy')}>
          {t('Copy')}
        </Button>
        {kind === 'footage' && (
          <Button size="sm" icon={Scissors} onClick={() => void dorvane.footage.show(projectId)}>
            {t('Cut words')}
          </Button>
        )}
      </div>
      {note && (
        <p role="status" className={styles.note}>
          {t(note)}
        </p>
      )}
    </div>
  );
}

export function RunVideoCard({ video }: { video: VideoCard }) {
  if (video.state === 'done' && video.fileName) return <Player video={video} />;
  return isOneOf(video.state, BUSY_STATES) ? <Progress video={video} /> : null;
}

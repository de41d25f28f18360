// The chats of a team: the list of rooms, and the one that is open.
import { MessagesSquare, Plus } from 'lucide-react';
import { useState } from 'react';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { AGENT_MASCOT_NAME } from '../../../../shared/mascot/moods.ts';
import { type ChatRoom, readRooms } from '../../../../shared/team/workspace.ts';
import { Mascot } from '../../../kit/brand/mascot.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { ChatPanel } from './chat-panel.tsx';
import styles from './chats.module.css';
import { shareScopeIcons } from './share-scopes.ts';

async function listRooms(): Promise<{ rooms: ChatRoom[]; message?: string }> {
  const { ok, body, message } = await dorvane.teamchat.call('/api/chat/rooms', 'GET');
  return ok ? { rooms: readRooms(asRecord(body).rooms) } : { rooms: [], message };
}

/** `#/team-chat?room=<id>` opens that room. */
function roomInAddress(): string | undefined {
  return new URLSearchParams(location.hash.split('?')[1]).get('room') ?? undefined;
}

export function TeamChatList() {
  const t = useTranslate();
  const isHosted = useIsHosted();
  const { data, reload } = useBridgeData(listRooms, { area: 'team-chat' });
  const [roomId, setRoomId] = useState(roomInAddress);
  const [error, setError] = useState<string>();

  function choose(id: string | undefined): void {
    setError(undefined);
    setRoomId(id);
  }

  async function newChat(): Promise<void> {
    const { ok, body, message } = await dorvane.teamchat.call('/api/chat/rooms', 'POST', {
      title: t('New chat'),
    });
    const id = asString(asRecord(body).id);
    if (!ok || !id) return setError(message);
    reload();
    choose(id);
  }

  function leave(reason: string): void {
    choose(undefined);
    setError(reason);
  }

  return (
    <div className={styles.chats}>
      <section className={styles.rooms} aria-label={t('Team chats')}>
        <div className={styles.roomsHead}>
          <h1>{t('Team chat')}</h1>
          {isHosted && (
            <IconButton label={t('New chat')} onClick={() => void newChat()}>
              <Plus size={17} aria-hidden />
            </IconButton>
          )}
        </div>
        {data?.rooms.length === 0 && !data.message && (
          <Muted>{t('Chats shared with you, and the ones you share, are here.')}</Muted>
        )}
        {data?.rooms.map((room) => (
          <RoomRow key={room.id} room={room} chosen={room.id === roomId} onChoose={() => choose(room.id)} />
        ))}
      </section>
      <section className={styles.panel} aria-label={t('Team chat')}>
        {roomId ? (
          <ChatPanel key={roomId} roomId={roomId} onClosed={leave} onShared={reload} />
        ) : (
          <Invitation error={error} refusal={data?.message} />
        )}
      </section>
    </div>
  );
}

function RoomRow({ room, chosen, onChoose }: { room: ChatRoom; chosen: boolean; onChoose: () => void }) {
  const t = useTranslate();
  const Icon = shareScopeIcons[room.visibility];
  return (
    <button type="button" className={styles.room} aria-current={chosen} onClick={onChoose}>
      <span className={styles.scope}>{Icon && <Icon size={15} aria-hidden />}</span>
      <OneLine as="b" text={room.title} />
      <small>{room.mine ? t('Yours') : t('Shared with you')}</small>
    </button>
  );
}

/** `refusal` is why there can be no chats now. Nobody is invited to start one then. */
function Invitation({ error, refusal }: { error?: string; refusal?: string }) {
  const t = useTranslate();
  return (
    <div className={styles.invitation}>
      <Mascot character="kit" mood="happy" level={1} size={96} label={t(AGENT_MASCOT_NAME)} />
      <h2>{t('Talk with your team and the AI together')}</h2>
      <p dir="auto">
        {t(
          refusal ??
            'Start a chat, share it with the team or with people by email, and write @dorvane when you want the AI to answer.',
        )}
      </p>
      {error && <Notice icon={MessagesSquare}>{t(error)}</Notice>}
    </div>
  );
}

// Video sites under their true names in the user's browser. Only what the helper looks for is as on the real pages.
/**
 * A page that plays a WebM file as a stream: its video has no address that could be fetched. Between the two moments of
 * `advertisement`, in seconds, the page says that it shows one.
 */
export function streamPage(title: string, stream: string, advertisement = [0, 0]): string {
  return `<title>${title}</title><video id="player" width="640" height="360" autoplay muted></video><script>
    player.ontimeupdate = () => {
      const isAdvertisement = player.currentTime >= ${advertisement[0]} && player.currentTime < ${advertisement[1]};
      player.classList.toggle('ad-showing', isAdvertisement);
    };
    const source = new MediaSource();
    player.src = URL.createObjectURL(source);
    source.onsourceopen = async () => {
      const buffer = source.addSourceBuffer('video/webm; codecs="vp8,vorbis"');
      const bytes = await (await fetch('${stream}')).arrayBuffer();
      buffer.onupdateend = () => source.readyState === 'open' && !buffer.updating && source.endOfStream();
      buffer.appendBuffer(bytes);
    };
  </script>`;
}

interface WatchPage {
  id: string;
  title: string;
  lengthSeconds: number;
  /** The languages of its caption tracks. */
  tracks?: string[];
  /** The rows of the transcript panel, as clock and text. */
  panel?: [time: string, text: string][];
  /** Where its sound streams from. */
  stream?: string;
}

export function watchPage({
  id,
  title,
  lengthSeconds,
  tracks = [],
  panel = [],
  stream = '',
}: WatchPage): string {
  const response = {
    videoDetails: { videoId: id, title, author: 'Mona', lengthSeconds: String(lengthSeconds) },
    playabilityStatus: { status: 'OK' },
    captions: {
      playerCaptionsTracklistRenderer: {
        captionTracks: tracks.map((languageCode) => ({
          baseUrl: `/api/timedtext?v=${id}&lang=${languageCode}`,
          languageCode,
          name: { simpleText: languageCode === 'en' ? 'English' : languageCode },
          isTranslatable: true,
        })),
        translationLanguages: [{ languageCode: 'ar', languageName: { simpleText: 'Arabic' } }],
      },
    },
  };
  const rows = panel.map(
    ([time, text]) => `<ytd-transcript-segment-renderer><div class="segment-timestamp">${time}</div>
      <div class="segment-text">${text}</div></ytd-transcript-segment-renderer>`,
  );
  return `${stream ? streamPage(title, stream) : `<title>${title}</title>`}<div id="movie_player"></div>
    <ytd-video-description-transcript-section-renderer><button>Show transcript</button>
    </ytd-video-description-transcript-section-renderer><div id="panel"></div>
    <script>
      movie_player.getPlayerResponse = () => (${JSON.stringify(response)});
      document.querySelector('button').onclick = () => setTimeout(() => (panel.innerHTML = ${JSON.stringify(rows.join(''))}), 200);
    </script>`;
}

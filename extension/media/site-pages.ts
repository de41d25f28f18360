// All that the helper knows of video sites' pages. What a page lacks counts as absent, and the next way is tried.
import type { Site } from '../../src/shared/media/sites.ts';

interface SitePage {
  /** Holds the post's own words. */
  caption?: string;
  /** The path of its sign-in page. */
  login?: RegExp;
  /** Names in the page's embedded data under which addresses of media files lie, and what such a file holds. */
  media?: Readonly<Record<string, 'audio' | 'video' | 'muxed'>>;
}

export const SITE_PAGES: Partial<Record<Site, SitePage>> = {
  tiktok: {
    caption: '[data-e2e="browse-video-desc"], [data-e2e="video-desc"]',
    login: /^\/login/,
    media: { playAddr: 'muxed', downloadAddr: 'muxed' },
  },
  instagram: {
    caption: 'article h1',
    login: /^\/accounts\/login/,
    media: { video_versions: 'muxed', video_url: 'muxed' },
  },
  facebook: {
    caption: '[data-ad-preview="message"]',
    login: /^\/login/,
    media: {
      browser_native_sd_url: 'muxed',
      browser_native_hd_url: 'muxed',
      playable_url: 'muxed',
      playable_url_quality_hd: 'muxed',
    },
  },
  x: { caption: '[data-testid="tweetText"]', login: /^\/(?:i\/flow\/)?login/ },
  vimeo: { login: /^\/log_in/, media: { progressive: 'muxed' } },
  reddit: { caption: 'shreddit-post [slot="title"]', login: /^\/login/, media: { fallback_url: 'video' } },
};

/** Where any page may name a video's file: schema.org's word for it. */
export const ANY_MEDIA = { contentUrl: 'muxed' } as const;

export const YOUTUBE_PAGE = {
  player: '#movie_player',
  /** There while an advertisement plays in the video's place. */
  advertisement: '.ad-showing, .ad-interrupting',
  skipAdvertisement: '.ytp-skip-ad-button, .ytp-ad-skip-button, .ytp-ad-skip-button-modern',
  captionsPath: '/api/timedtext',
  transcriptPath: '/youtubei/v1/get_transcript?prettyPrint=false',
  moreDescription: '#description-inline-expander #expand',
  openTranscript: 'ytd-video-description-transcript-section-renderer button',
  closeTranscript:
    'ytd-engagement-panel-section-list-renderer[target-id*="transcript"] #visibility-button button',
  transcriptRow: 'ytd-transcript-segment-renderer',
  transcriptTime: '.segment-timestamp',
  transcriptText: '.segment-text',
  transcriptLanguage: 'ytd-transcript-footer-renderer #label-text',
} as const;

// How each site shows whether a public profile exists at a handle. {account} stands for it.

export interface Marker {
  status: number;
  /** What the body must hold, or the pattern that it must match as a whole. Without one, the status is enough. */
  text?: string | RegExp;
}

export interface SiteCheck {
  name: string;
  /** The address that is asked. */
  check: string;
  /** The profile's own page, where that is another one. */
  profile?: string;
  hit: Marker;
  miss: Marker;
  /** What a hit does not prove. */
  caveat?: string;
  /** Characters that the site leaves out of a handle. */
  strip?: string;
  /** Otherwise the redirect itself is the answer. */
  redirect?: 'follow';
  /** Otherwise the program presents itself as a browser. */
  agent?: 'polite';
  /** Markers are found in any letter case. */
  fold?: true;
  /** The environment variable whose value stands for {client} in `check`. Without it the site is not asked. */
  client?: string;
}

const found = (text: string | RegExp): Marker => ({ status: 200, text });
const NOT_FOUND: Marker = { status: 404 };

export const USERNAME_SITES: readonly SiteCheck[] = [
  {
    name: 'TikTok',
    check: 'https://www.tiktok.com/oembed?url=https://www.tiktok.com/@{account}',
    profile: 'https://www.tiktok.com/@{account}',
    hit: found('"author_url":'),
    miss: { status: 400, text: '"code":400' },
  },
  {
    name: 'X (Twitter)',
    check: 'https://api.x.com/i/users/username_available.json?username={account}',
    profile: 'https://x.com/{account}',
    hit: found('"reason":"taken"'),
    miss: found('"reason":"available"'),
    caveat: 'the name is taken — the account may be suspended or private',
  },
  {
    name: 'YouTube',
    check: 'https://www.youtube.com/@{account}',
    hit: found('canonicalBaseUrl'),
    miss: { status: 404, text: '<title>404 Not Found</title>' },
  },
  {
    name: 'GitHub',
    check: 'https://api.github.com/users/{account}',
    profile: 'https://github.com/{account}',
    hit: found('"id":'),
    miss: NOT_FOUND,
  },
  {
    name: 'GitLab',
    check: 'https://gitlab.com/api/v4/users?username={account}',
    profile: 'https://gitlab.com/{account}',
    hit: found('"id":'),
    miss: found(/^\s*\[\s*\]\s*$/),
  },
  {
    name: 'Twitch',
    check: 'https://twitchtracker.com/{account}',
    profile: 'https://www.twitch.tv/{account}',
    hit: found('Overview</a>'),
    miss: NOT_FOUND,
  },
  {
    name: 'Telegram',
    check: 'https://t.me/{account}',
    hit: found('tgme_page_title'),
    miss: found('noindex, nofollow'),
  },
  {
    name: 'SoundCloud',
    check: 'https://soundcloud.com/{account}',
    hit: found('"hydratable":"user"'),
    miss: NOT_FOUND,
  },
  {
    name: 'Substack',
    check: 'https://substack.com/api/v1/user/{account}/public_profile',
    profile: 'https://substack.com/@{account}',
    hit: found('"id":'),
    miss: NOT_FOUND,
  },
  { name: 'Linktree', check: 'https://linktr.ee/{account}', hit: found('"uuid":'), miss: NOT_FOUND },
  {
    name: 'Behance',
    check: 'https://www.behance.net/{account}',
    hit: found('"entityOwners":[{"username'),
    miss: NOT_FOUND,
  },
  { name: 'Dribbble', check: 'https://dribbble.com/{account}', hit: found(' | Dribbble'), miss: NOT_FOUND },
  {
    name: 'Tumblr',
    check: 'https://www.tumblr.com/{account}',
    hit: found('"queryKey":["user-info'),
    miss: NOT_FOUND,
    strip: '.',
  },
  {
    name: 'Steam',
    check: 'https://steamcommunity.com/id/{account}',
    hit: found('g_rgProfileData ='),
    miss: found('Steam Community :: Error'),
  },
  {
    name: 'Chess.com',
    check: 'https://api.chess.com/pub/player/{account}',
    profile: 'https://www.chess.com/member/{account}',
    hit: found('"player_id":'),
    miss: NOT_FOUND,
  },
  {
    name: 'Lichess',
    check: 'https://lichess.org/api/player/autocomplete?term={account}&exists=1',
    profile: 'https://lichess.org/@/{account}',
    hit: found(/^\s*true\s*$/),
    miss: found(/^\s*false\s*$/),
  },
  {
    name: 'Keybase',
    check: 'https://keybase.io/_/api/1.0/user/lookup.json?usernames={account}',
    profile: 'https://keybase.io/{account}',
    hit: found('"id":'),
    miss: found('"them":[null]'),
  },
  {
    name: 'Mastodon (mastodon.social)',
    check: 'https://mastodon.social/@{account}',
    hit: found('profile:username'),
    miss: NOT_FOUND,
  },
  {
    name: 'Bluesky',
    check: 'https://public.api.bsky.app/xrpc/app.bsky.actor.getProfile?actor={account}.bsky.social',
    profile: 'https://bsky.app/profile/{account}.bsky.social',
    hit: found('"handle":"'),
    miss: { status: 400 },
  },
  {
    name: 'Flickr',
    check: 'https://www.flickr.com/photos/{account}/',
    hit: found('| Flickr'),
    miss: NOT_FOUND,
  },
  {
    name: 'Hacker News',
    check: 'https://hacker-news.firebaseio.com/v0/user/{account}.json?print=pretty',
    profile: 'https://news.ycombinator.com/user?id={account}',
    hit: found('"id" :'),
    miss: found(/^\s*null\s*$/),
  },
  {
    name: 'Imgur',
    check: 'https://api.imgur.com/account/v1/accounts/{account}?client_id={client}',
    profile: 'https://imgur.com/user/{account}/about',
    hit: found('"username":'),
    miss: NOT_FOUND,
    client: 'DORVANE_IMGUR_CLIENT_ID',
  },
  {
    name: 'Mixcloud',
    check: 'https://api.mixcloud.com/{account}/',
    profile: 'https://www.mixcloud.com/{account}/',
    hit: found('"username":'),
    miss: NOT_FOUND,
  },
  {
    name: 'Bandcamp',
    check: 'https://bandcamp.com/{account}',
    hit: found(' collection | Bandcamp</title>'),
    miss: NOT_FOUND,
  },
  { name: 'about.me', check: 'https://about.me/{account}', hit: found(' | about.me'), miss: NOT_FOUND },
  {
    name: 'Kaggle',
    check: 'https://www.kaggle.com/{account}',
    hit: found('property="og:username"'),
    miss: NOT_FOUND,
  },
  {
    name: 'Docker Hub',
    check: 'https://hub.docker.com/v2/users/{account}/',
    profile: 'https://hub.docker.com/u/{account}',
    hit: found('"uuid":'),
    miss: NOT_FOUND,
  },
  {
    name: 'Dailymotion',
    check: 'https://api.dailymotion.com/user/{account}?fields=id,username',
    profile: 'https://www.dailymotion.com/{account}',
    hit: found('"id":'),
    miss: NOT_FOUND,
  },
  { name: 'ok.ru', check: 'https://ok.ru/{account}', hit: found('| OK'), miss: NOT_FOUND },
  {
    name: 'MyAnimeList',
    check: 'https://myanimelist.net/profile/{account}',
    hit: found('Profile - MyAnimeList.net'),
    miss: NOT_FOUND,
  },
  {
    name: 'Pinterest',
    check: 'https://www.pinterest.com/{account}/',
    hit: found(' - Profile | Pinterest'),
    miss: { status: 301 },
  },
  { name: 'Vimeo', check: 'https://vimeo.com/{account}', hit: found('og:type'), miss: NOT_FOUND },
  {
    name: 'Duolingo',
    check: 'https://www.duolingo.com/2017-06-30/users?username={account}',
    profile: 'https://www.duolingo.com/profile/{account}',
    hit: found('joinedClassroomIds'),
    miss: found(/"users"\s*:\s*\[\s*\]/),
  },
  {
    name: 'Trello',
    check: 'https://trello.com/1/Members/{account}',
    profile: 'https://trello.com/{account}',
    hit: found('"id":'),
    miss: NOT_FOUND,
  },
  {
    name: 'Snapchat',
    check: 'https://www.snapchat.com/@{account}',
    hit: found('(@{account})'),
    miss: NOT_FOUND,
    fold: true,
  },
  {
    name: 'Medium',
    check: 'https://medium.com/@{account}/about',
    profile: 'https://medium.com/@{account}',
    hit: found('Medium member since'),
    miss: found('Out of nothing, something'),
    strip: '.',
    redirect: 'follow',
  },
  {
    name: 'Patreon',
    check: 'https://www.patreon.com/{account}',
    hit: found('full_name":'),
    miss: NOT_FOUND,
    redirect: 'follow',
  },
  {
    name: 'DeviantArt',
    check: 'https://www.deviantart.com/{account}',
    hit: found(' on DeviantArt</title>'),
    miss: NOT_FOUND,
  },
  {
    name: 'Strava',
    check: 'https://www.strava.com/athletes/{account}',
    hit: found('/athletes/'),
    miss: NOT_FOUND,
    redirect: 'follow',
  },
  {
    name: 'Kick',
    check: 'https://kick.com/api/v2/channels/{account}',
    profile: 'https://kick.com/{account}',
    hit: found('"id"'),
    miss: NOT_FOUND,
    agent: 'polite',
  },
  {
    name: 'last.fm',
    check: 'https://www.last.fm/user/{account}',
    hit: found('class="header-info"'),
    miss: NOT_FOUND,
  },
];

/** Sites that only a person can check, and why. */
export const BY_HAND: readonly { name: string; profile: string; why: string }[] = [
  {
    name: 'Instagram',
    profile: 'https://www.instagram.com/{account}/',
    why: 'answers the same for real and missing accounts without signing in',
  },
  { name: 'Facebook', profile: 'https://www.facebook.com/{account}', why: 'needs signing in' },
  { name: 'LinkedIn', profile: 'https://www.linkedin.com/in/{account}', why: 'needs signing in' },
  {
    name: 'Threads',
    profile: 'https://www.threads.com/@{account}',
    why: 'answers the same for real and missing accounts',
  },
  {
    name: 'Reddit',
    profile: 'https://www.reddit.com/user/{account}',
    why: 'blocks requests from outside a browser',
  },
  { name: 'Quora', profile: 'https://www.quora.com/profile/{account}', why: 'Cloudflare challenge' },
  {
    name: 'Product Hunt',
    profile: 'https://www.producthunt.com/@{account}',
    why: 'Cloudflare challenge',
  },
  { name: 'Letterboxd', profile: 'https://letterboxd.com/{account}/', why: 'Cloudflare challenge' },
];

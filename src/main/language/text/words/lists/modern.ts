// The modern words by field, in normalised form: lower case, with no hyphens or spaces inside a word.

export const SOFTWARE = `
  app apps appdata backend backends frontend frontends fullstack middleware runtime runtimes api apis endpoint
  endpoints webhook webhooks payload payloads deploy deploys deployed deployment redeploy redeployed rollback
  rollbacks rollout rebuild rebuilt prebuilt prebuild bundler bundlers bundling transpile transpiled transpiler
  repo repos monorepo submodule submodules commit commits uncommitted rebase rebased rebasing cherrypick checkout
  unstaged staging localhost devops devtools dev devs prod serverless containerised containerized dockerise
  dockerize memoise memoize memoization async await callback callbacks coroutine coroutines oauth auth authn authz
  refreshtoken accesstoken jwt sso mfa totp passkey passwordless signup signin signout logout login onboarding
  offboarding schema schemas rowlevel foreignkey primarykey upsert sharding denormalise denormalize orm crud config
  configs env envs dotenv linter linters linting prettier formatter debugger debugging breakpoint stacktrace
  traceback refactor refactored refactoring changelog readme backlog standup standups retro kanban viewport
  rerender rerendering renderer hydration rehydrate prefetch preload lazyload minify minified minifier treeshaking
  sourcemap codegen codemod codebase codebases boilerplate draggable droppable dismissible scrollable clickable
  resizable focusable collapsible dropdown dropdowns tooltip tooltips navbar topbar sidebar toolbar taskbar
  scrollbar statusbar titlebar menubar checkbox combobox textbox textarea popover popup snackbar lightbox favicon
  flexbox stylesheet keyframes wireframe wireframes mockup mockups darkmode lightmode theming addon addons plugin
  plugins sdk sdks cli gui ide ui ux semver versioning prerelease hotfix bugfix uptime downtime observability
  telemetry healthcheck reverseproxy loadbalancer failover autoscale autoscaling microservice microservices
  multitenant subdomain subnet hostname cdn dns vpn vpc ip tcp udp tls ssl ssh ftp smtp imap cors csrf xss url urls
  uri uuid guid timezone timestamp datetime boolean booleans bool nullable nonnull struct structs enum enums
  iterator iterable idempotent idempotency regex regexp serialise serialize deserialise deserialize serializer
  stringify debounce debounced polyfill polyfills shim shims crossplatform opensource namespace namespaces
  getter setter accessor mutex semaphore multithreaded multithreading subprocess subclass superclass subtype
  typecheck typechecker typedef typeof tuple hashmap hashset substring subtree subquery subtask lookahead
  lookbehind args params param varargs stdin stdout stderr stdlib syscall symlink filesystem filepath pathname
  dirname mkdir chmod sudo grep cron cronjob daemon bytecode opcode bitmask bitwise endianness malloc segfault
  allocator profiler flamegraph fuzzer fuzzing unittest testcase testbed mocking stubbing sandboxed sandboxing
  allowlist denylist blocklist ratelimit backoff backpressure pubsub dequeue enqueue cacheable uncached prefill
  autocomplete autofill autosave paginate pagination permalink deeplink webapp webview webpage iframe dom ssr pwa
  init impl util utils lib libs deps lockfile makefile toolchain installer uninstaller cpu gpu vram ssd vm vms qa
  repro todo todos wontfix deprecate deprecated backport upstream mergeable diffing diffs gitops noop`;

export const AI = `
  ai ml llm llms slm vlm genai agi nlp asr tts stt ocr pretrained pretrain pretraining posttraining finetune
  finetuned finetuning finetunes inferencing inference embedding embeddings vectorise vectorize vectorised
  vectorized vectorstore tokenise tokenize tokeniser tokenizer tokenisation tokenization detokenize subword
  transformer transformers selfattention crossattention multihead feedforward softmax relu sigmoid logits logprob
  logprobs backprop backpropagation autograd optimiser optimizer hyperparameter hyperparameters minibatch
  overfit overfitting underfit underfitting regularisation regularization quantise quantize quantised quantized
  quantization quantisation distil distill distillation reprompt prompting topk topp zeroshot fewshot oneshot
  hallucinate hallucinated hallucination hallucinations agentic subagent subagents multiagent orchestrator
  orchestration rag reranker rerank reranking retriever multimodal unimodal diarisation diarization dataset
  datasets dataloader benchmark benchmarks benchmarking eval evals leaderboard chunking chunker guardrail
  guardrails jailbreak redteam redteaming openweights safetensors onnx gguf upscaler upscale upscaling inpainting
  outpainting denoise denoiser denoising autoencoder autoregressive convolutional interpretability explainability
  voiceover texttospeech speechtotext wakeword deepfake copilot chatbot chatbots`;

export const FORMATS = `
  png jpg jpeg gif webp avif svg heic bmp tiff ico mp3 mp4 mov mkv avi wmv webm wav flac opus ogg aac m4a pdf epub
  docx xlsx pptx xls ppt odt ods rtf txt csv tsv zip rar gzip tarball iso json jsonl jsonc yaml yml toml ini xml
  html css scss markdown mdx jsx tsx ipynb ttf otf woff exe dll dmg msi msix appimage apk sqlite parquet gitignore
  dockerfile npmrc tsconfig psd indd figma aep prproj fbx srt vtt`;

export const LANGUAGES = `
  javascript typescript python java kotlin swift golang rust ruby php perl scala haskell elixir erlang clojure lua
  dart csharp cpp sql wasm nodejs deno dotnet react vue angular tailwind svelte nextjs nuxt astro jquery redux
  django flask fastapi laravel tauri flutter reactnative numpy esbuild vite webpack eslint postcss npm pnpm gradle
  cmake vitest jest cypress playwright pytest docker kubernetes kubectl terraform ansible nginx aws gcp git github
  gitlab bitbucket postgres postgresql mysql mariadb mongodb dynamodb redis elasticsearch kafka prisma graphql
  restful websocket websockets grpc http https webrtc linux ubuntu debian fedora macos ios android bash zsh
  powershell latex unix chroot manpage manpages ncurses passwd readdir modeline elementor`;

export const BUSINESS = `
  virality viraly evergreen rebrand rebranded rebranding copywriting copywriter retargeting remarketing funnel
  funnels leadgen outreach churn churned upsell upselling crosssell downsell saas paas iaas b2b b2c dtc freemium
  paywall paywalled roi roas cpm cpc cpa cpl ctr cvr aov ltv cac mrr arr arpu dau mau nps kpi kpis okr okrs sla nda
  sow rfp mvp poc gtm crm erp cms ceo cto cfo coo cmo ebitda capex opex cashflow cohort cohorts persona personas
  seo sem serp ppc backlink backlinks longtail landingpage cta utm influencer influencers ugc affiliate advertorial
  webinar whitepaper waitlist pitchdeck termsheet captable burnrate bootstrapped preseed seedround crowdfunding
  cofounder solopreneur startup startups scaleup fintech edtech proptech freelancer stakeholder stakeholders
  deliverable deliverables roadmap headcount timesheet offsite offshoring nearshoring upskill gdpr hipaa kyc
  ecommerce omnichannel dropshipping sku fulfilment storefront chargeback`;

export const CREATOR = `
  podcast podcasts podcaster podcasting vlog vlogs vlogger vlogging blog blogger youtuber streamer reel reels
  shorts thumbnail thumbnails subscriber subscribers unsubscribe unfollow unfriend unlisted livestream
  livestreaming repost reshare retweet crosspost hashtag hashtags caption captions captioning subtitling emoji
  emojis meme memes selfie dm dms algorithmic shadowban clickbait newsfeed monetise monetize monetisation
  monetization demonetised demonetized watchtime clickthrough niche merch unboxing storyboard storyboarding broll
  aroll lowerthird greenscreen colourgrade colorgrade lut keyframe crossfade jumpcut timelapse slowmo framerate fps
  bitrate aspectratio widescreen letterbox footage reedit cutdown mixdown mastering preroll midroll outro`;

export const EVERYDAY = `
  collab collabs etcetera cetera etc gonna wanna gotta kinda sorta dunno lemme gimme outta lotta tryna yall alright
  nope yep yup okay asap fyi btw imo lol omg tbd eta convo info intro recap screenshot screenshots screenshotted
  screenshare screencast screensaver lockscreen homescreen touchscreen touchpad trackpad smartphone smartwatch
  earbuds webcam wifi bluetooth hotspot usb hdmi username usernames passcode inbox outbox voicemail notify unsync
  sync synced syncing resync backedup subfolder subfolders filename hotkey hotkeys keybinding keybindings keypress
  clipboard swipe fullscreen multitask dashboard dashboards preset presets toolkit troubleshoot setup setups
  workaround workarounds followup followups handoff walkthrough deepdive checkin catchup signoff unmute unpin
  uncheck unhide unarchive unshare unsend resend reinstall uninstall redownload reupload autocorrect autoplay
  spellcheck googled googling online offline paren parens inline
  charset stdio exif builtin mixin mixins
  reddit ikea segway hoverboard pilates hiit vaping vape adhd bday hehe oughta tues dedupe sustainably feng shui
  careem talabat onesie onesies stepdad stepdads bestie besties kitesurf
  matcha tostones carne asada burrata macaron macarons giallo koshari halawa habibti khalas ramadan
  pro forma propos situ silico vitro nervosa`;

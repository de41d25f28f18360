// Words that sound libraries use for the same thing. A synonym is also found by its head word, never the other way round.
import { wordTable } from './word-table.ts';

export const SYNONYMS = wordTable(`
  whoosh: swoosh, swish, woosh, whooshes, swooshes, swishes, passby, flyby, doppler, whip, air
  swish: swoosh, swishes, whip
  swoosh: whoosh, swish, swooshes
  pass by: passby, flyby, doppler
  doppler: passby, flyby
  air: gust, blow, breath, wind
  swell: swells, crescendo, reverse, riser, build
  reverse: reversed, rev, backwards, suck
  suck: suction, vacuum, inhale
  riser: rise, risers, rising, uplifter, build up, buildup, build, sweep, ascend
  uplifter: riser, rise, up sweep
  build: build up, buildup, riser, crescendo
  tension: suspense, tense, suspenseful, drone, eerie
  hit: impact, hits, strike, punch, smack, slam, thump, stab, ضربة
  impact: hit, impacts, crash, slam, collision, bang, smash, صدمة
  thump: thud, thumps, bump, knock
  thud: thump, thuds, bodyfall, drop
  boom: booms, explosion, blast, bass drop, rumble, انفجار
  braam: bram, braaam, bwaam, inception, brass hit
  stinger: sting, stingers, stab, ident
  sting: stinger, jingle, ident
  sub drop: subdrop, bass drop, bass dive, sub boom
  sub: subs, sub bass, subbass, low end, rumble
  low: deep, bass, sub, rumble
  soft impact: soft hit, muffled hit, padded hit
  low impact: deep impact, low hit, bass hit
  kick: kicks, kick drum, bass drum, bd
  crack: cracks, snap, whip crack, break
  smack: slap, smacks, whack
  punch: punches, jab, fist, fight
  body: bodyfall, weight
  tail: tails, reverb, decay, ring out
  reverb: reverberation, echo, hall, tail
  ring: rings, ringing, resonance, resonant, chime
  decay: fade out, release, tail
  shimmer: sparkle, glitter, twinkle, glisten, magic
  soft: gentle, subtle, light, quiet
  small: little, tiny, mini, short
  pop: pops, bubble, plop, cork
  tick: ticks, ticking, clock, tock
  click: clicks, clicking, tick, snap, tap, نقرة
  blip: beep, bleep, ping, blips
  beep: beeps, bleep, blip, tone
  ui: interface, user interface, menu, notification, hud, app
  tap: taps, tapping, touch
  select: confirm, choose, accept
  button: buttons, push, key press, زر
  switch: switches, toggle, lever, relay
  press: push, pressed, presses
  debris: rubble, shards, fragments, crumble, collapse
  rattle: rattles, rattling, shake, clatter, jingle
  crunch: crunches, crunchy, crush, munch
  metal: metallic, steel, iron, tin, aluminium, aluminum, brass, معدن
  glass: bottle, window pane, crystal, زجاج
  wood: wooden, timber, plank, خشب
  concrete: cement, pavement, asphalt, tarmac, stone
  gravel: pebbles, stones, grit
  footstep: footsteps, steps, step, walk, walking, foot, feet, running, boots, heels, خطوات
  step: steps, footstep, stairs
  walk: walks, walking, stroll, pace
  cloth: clothes, clothing, fabric, textile, garment, قماش
  fabric: cloth, textile, linen, cotton
  rustle: rustles, rustling, crinkle
  jacket: coat, leather jacket, sleeve
  door: doors, doorway, gate, باب
  close: closes, closing, shut, closed, إغلاق
  slam: slams, slammed, bang shut, slamming
  latch: latches, catch, bolt
  lock: locks, unlock, padlock, deadbolt, قفل
  handle: handles, grip, lever
  knob: knobs, doorknob, dial
  ambience: ambiance, ambient, ambiences, atmosphere, atmos, atmo, background, soundscape, أجواء
  atmos: atmosphere, atmo, ambience, ambient
  background: bg, backgrounds, backdrop, bed
  room tone: roomtone, room ambience, empty room
  interior: indoor, indoors, inside, int
  exterior: outdoor, outdoors, outside, ext
  logo: ident, branding, intro
  ident: logo, jingle
  chime: chimes, bell, ding, glockenspiel
  bell: bells, chime, ding, gong, جرس
  rain: raining, rainfall, drizzle, downpour, مطر
  thunder: thunderstorm, lightning, storm, رعد
  wind: windy, breeze, gust, ريح
  water: river, stream, liquid, wave, splash, ماء
  sea: ocean, surf, beach, seaside, بحر
  fire: flame, flames, burning, campfire, نار
  crowd: crowds, audience, people, walla, جمهور
  applause: clapping, clap, claps, ovation, تصفيق
  laugh: laughs, laughter, laughing, giggle, ضحك
  scream: screams, screaming, shriek, yell
  car: cars, automobile, vehicle, سيارة
  traffic: street, road, highway, motorway
  engine: engines, motor, motors
  bird: birds, birdsong, chirp, tweet, طيور
  dog: dogs, bark, barking, puppy, كلب
  cat: cats, meow, kitten, قطة
  typing: keyboard, type, keystrokes
  camera: shutter, photo, snapshot
  phone: telephone, cellphone, mobile, ringtone, هاتف
  glitch: glitches, stutter, error, distortion
  laser: lasers, zap, ray gun, blaster
  robot: robots, robotic, servo, android
  explosion: explosions, explode, blast, detonation
  gunshot: gunshots, gun, shot, shooting, pistol, rifle
  money: coin, coins, cash register, kaching
  magic: magical, spell, fairy, sparkle
  drum: drums, percussion, snare, tom
  music: musical, song, track, soundtrack, موسيقى
`);

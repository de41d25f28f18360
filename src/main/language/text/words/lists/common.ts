// The built-in common words, in normalised form. They answer even when the published English list cannot be
// loaded, and hold what that list lacks: single letters, contractions, and the names of places, days and months.
import { ENGLISH_NUMBERS } from '../../../../../shared/language/english-numbers.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { DESCRIBING_WORDS } from '../describing-words.ts';
import { IRREGULAR_VERBS } from '../irregular-verbs.ts';
import { PLAIN_VERBS } from '../plain-verbs.ts';
import { SMALL_WORDS } from '../word-classes.ts';

const BASE = `
  time people year other look back use work well way day most more above below along beside except inside near outside
  past youve youd theyd itll thats theres heres whats whos lets cannot mustnt aint couldve wouldve shouldve mr mrs ms
  dr season ocean crisis crises christmas holiday price crisp car cat par part card case class cross course call
  change check city ability able access accident according act action activity address adult advance advantage advice
  afraid age agency ago ahead aim alone amount analysis answer apart appeal approach area argument art article artist
  aspect attack attempt attention attitude audience author authority available average award aware away baby balance
  base basis behavior belief benefit best better bill birth block blood board body book born boss bottom budget
  building burn business campaign candidate capital care career cause center centre century chair challenge chance
  chapter character charge chief child children choice church citizen civil claim client climb coach cold collect
  college color colour combine comfort comment commercial community company concern condition conference connect
  consumer contact content context contract control conversation cook count country cover credit crime culture cup
  current customer damage dance danger dark date dear death debate decade decision defense degree delay demand design
  desire despite detail die difference direction director disease distance divide doctor dog door doubt dream dress
  drop dry due duty east economy edge education effect effort election else employee end energy environment escape
  especially establish event ever evidence example exchange executive experience expert express fact factor family far
  fast fear feature field figure fill film finance fine finish fire floor focus follow food force form former forward
  free friend front fun fund future gain game garden gas generation gift girl glad glass goal gold government group
  growth guess guest guide gun guy handle health heat help history home hope hospital hotel hour house however human
  idea image impact income increase indeed individual industry information instead interest interview involve issue
  item job join joke judge jump key kid kill kind kitchen knowledge land language later laugh law lawyer leader length
  lesson letter level life lift likely limit line link list local lock loss love luck machine manager mark market
  marriage material matter maybe measure media meeting member memory mention message method middle military mind
  minute miss mistake model moment money month mood move movement movie music name nation nature nectar need network
  news north note notice number offer office officer official oil operation opinion opportunity option order
  organization original owner page pain paint paper partner party pass patient pattern peace perhaps period person
  phone physical pick picture place plan plant player point police policy position power practice present president
  press pressure private problem process produce product professional program project promise property public pull
  purpose push quality question race radio raise range rate reach reality realize reason region relationship repeat
  reply report request research resource response rest result return review right risk road rock role room round rule
  sale save scene school science score sea search seat section security senior sense series serve service shape share
  side sign similar simply site situation size skill smile society song sort sound source south space speech speed
  sport staff stage standard star start state statement station stay step stock stop store story strategy street
  structure student study stuff style subject success summer supply support suppose sure surface system table talk
  task tax teacher team technology term test text thank theory thing threat together top total touch town trade train
  travel treat tree trial trip trouble true trust truth try turn type unit value view visit vote wait walk wall war
  wash watch water weather week weight welcome west winter wish woman women men wonder word world worry worth writer
  yard yes yield dreamt arose awoke bound burnt clung gotten knelt leapt learnt mistook overcame smelt spelt spilt
  stung withdrew wove absent alive ashamed asleep awake bored classic complex confused cosy crowded damp deaf dense
  dizzy evil fake false familiar fat flexible fragile frequent genuine guilty hollow holy honest hungry idle lean
  mature modest precise rapid regular rigid scared secure shiny shy slim solid steep sweet thirsty valid vivid worst`;

const AT_A_COMPUTER = `
  dictation dictate transcript transcribe transcription app window screen file folder button click mute unmute pause
  resume play skip rewind volume louder quieter minimize minimise maximize maximise restore launch copy paste undo
  redo scroll tab browser cursor pointer keyboard typing record recording edit fix update install download upload
  restart reload refresh settings mode agent assistant voice mic microphone camera bar panel overlay notification
  hover highlight delete insert rename drag toggle switch enable disable exit sentence paragraph bullet comma spell
  spelling grammar punctuation capitalize capitalise uppercase lowercase italic underline font dictionary snippet
  command shortcut prompt chat mail draft reminder alarm timer schedule calendar brightness unlock snooze shuffle
  track playlist album desktop menu icon tray pin dock resize snap arrow backspace shift somebody somewhere anybody
  anywhere everybody everywhere nowhere whatever whenever wherever whoever whichever rather sometimes usually rarely
  seldom basically literally honestly certainly obviously exactly totally absolutely completely seriously hopefully
  finally quickly slowly hardly barely mostly mainly currently recently immediately eventually apparently anyway
  otherwise meanwhile besides therefore somehow anymore please thanks sorry haha yay hello hi hey bye goodbye cheers
  congratulations pardon excuse bro mate man dude buddy folks sir madam okay ok yeah nope yep wow oops oh nevermind
  alright kidding joking account admin analytics api archive array attachment backup bandwidth agenda alert algorithm
  application asset audio audit authentication automation avatar banner batch beta binary bitmap bookmark broadband
  buffer bug bundle byte cache capture certificate checklist cluster code codec column compiler component computer
  configuration connection console container cookie crash credential dashboard data database deadline debug demo
  department dependency developer device diagram dialog digital directory disk display document documentation domain
  email encryption entry error ethernet export expression extension feedback filter firewall firmware footer format
  formula forum framework function gateway gigabyte graph graphic grid hardware hash header homepage hyperlink import
  inbox index input instance integer integration interface internet invoice kernel keyword latency layout legacy
  license licence log logic login logo loop macro malware manual margin megabyte memo merge metadata metric migration
  milestone mobile module navigation newsletter node notebook offline online operator output overview packet padding
  parameter parser partition password patch payment payroll performance permission pipeline pixel portal portfolio
  preference presentation preview priority privacy procedure processor profile progress proposal protocol prototype
  provider proxy query queue quota quote reboot reference registry release repository requirement reset resolution
  revenue revision sandbox scope script selection sequence server signature slideshow snapshot socket software
  solution spam specification spreadsheet sprint stack statistic status storage subscription summary syntax tag
  template terminal thread threshold timeline timeout token transaction trigger tutorial upgrade usage user utility
  variable vector vendor version video virtual virus warranty web webhook website widget wifi workflow workspace
  wrapper zoom enhance optimise optimize customise customize summarise summarize translate navigate align allocate
  analyse append assign attach authorise authorize automate browse calculate clone collaborate collapse compile
  compress configure convert decode decrypt detect disconnect duplicate embed encode encrypt estimate evaluate execute
  extract fetch finalise finalize generate implement initialise initialize inspect integrate iterate migrate modify
  organise override overwrite parse print prioritise prioritize redirect register render reorder rephrase retrieve
  retry revert revise rewrite rotate scan simplify simulate submit subscribe synchronise synchronize transfer
  transform trim validate wrap laptop tablet printer scanner speaker headphone headset earphone monitor router modem
  charger battery cable adapter projector television tv pc controller sensor keypad joystick stylus telephone
  calculator`;

/** Ordinary words that sound like names or product terms. */
const GUARDED = `
  bed beds bedroom billion billions million millions trillion hate hates cube cubes rust rusty boon metal metals
  metallic session sessions dash dashes gourmet named naming namely`;

const PLACES = `
  china chinese japan japanese india indian korea korean france french germany german spain spanish italy italian
  russia russian brazil brazilian mexico mexican canada canadian egypt egyptian africa african america american europe
  european asia asian australia australian england britain british ireland irish scotland scottish holland dutch
  sweden swedish norway norwegian denmark danish finland finnish poland polish turkey turkish greece greek israel
  israeli saudi arabia arab emirates dubai london paris berlin tokyo york moscow rome madrid cairo`;

const NOUNS = `
  air apple bag ball band bank airport alley anchor angel angle animal ant apartment army ash autumn avenue badge
  balcony balloon barn barrel basket bat bath bathroom battle bay beach beam bean bee bell belt bench bicycle bike bin
  bird blade blanket boat bolt bomb bond bone bonus boot border bottle bow bowl box boy branch brick bride bridge
  brush bubble bucket bull bunch bus bush cabin cabinet cage camp canal candle canvas cap captain carpet cart cash
  castle cattle cave ceiling cell chain chalk channel chart chest chip cinema circle clay clerk cliff climate clinic
  clock cloth clothes cloud club clue coal coast coat coin collar colleague comb concert copper cord corner costume
  cottage cotton couch council counter court cow crack craft crew crop crowd crown curtain curve cushion cycle dawn
  debt deck deer desert desk diamond diary dirt dish doll dollar dot dragon drama drawer driver drug drum duck dust
  eagle earth echo editor elephant elevator empire enemy engine engineer entrance envelope estate exam fabric factory
  faith fan farm farmer fashion fault feather fee fence festival fever fiction flag flame flash flat flight flood
  flower fog fool forest fork fortune fountain fox frame fridge frog fuel furniture gallery gap garage gate gear ghost
  glove glue goat god golf grade grain grass guard guitar gym habit hall hammer harbor hat heaven hedge height helmet
  hero highway hill hint hobby hole honor hook horizon horn horse host hunter ice ink insect instrument insurance iron
  island jacket jail jar jet jewel journal journey joy jungle jury kettle king kingdom kiss kit knife knight knot lab
  label labor ladder lady lake lamp lane laundry lawn layer leaf league leather lecture lens library lid lion liquid
  load loan lobby luggage magazine magic manner map marble mask master mat match mayor meadow medal medicine mess
  meter mile mill mirror mission mist monkey monster moon motion motor mountain mouse mud museum mystery nail needle
  neighbor neighbour nest net newspaper noise novel nurse oak object opera orchestra oven owl pace pack package pad
  palace pan parcel park passage passenger passport path pearl pen pencil penny pet photo piano pig pile pill pillow
  pilot pipe pitch plane planet plate platform pleasure plot plug pocket poem poet poison pole pond pool port post
  poster pot pound powder prayer pride priest prince princess prison prize profit proof pump pupil purse puzzle queen
  rabbit rail rain rainbow rank rat ray receipt recipe rent restaurant reward rhythm ribbon river robot rocket rod
  roof root rope route row rubber rug ruler sail salary sample sand scale scarf scheme scissors scream screw seal
  secret secretary seed shade shadow shame shark sheep sheet shelf shell shelter shield ship shirt shock shoe shop
  shore shower sight signal silence silk skirt sky slice slope smell smoke snake snow soap sock sofa soil soldier soul
  spark spider spirit spoon spot square stadium stair stamp statue steam steel stem stone stool storm stove stranger
  straw stream strength stress string stripe studio suit suitcase sun surprise sweater sword symbol tail tale talent
  tank tap tape target taste taxi temple tennis tent theater theatre theme thief thunder ticket tide tie tiger tile
  timber tin tip title toilet tone tool topic torch tour tourist towel tower toy traffic trail trap trash treasure
  trend triangle trick truck trunk tube tune tunnel twin umbrella uniform union universe university vacation valley
  van vehicle victim victory village violin vision visitor wage wagon wallet warning waste wave wax wealth weapon
  wedding whale wheat wheel whistle wing winner wire wisdom witness wolf wood wool worker worm wrist yesterday
  breakfast brunch lunch dinner supper snack meal dessert bread butter cheese milk egg rice pasta pizza soup salad
  sandwich meat beef chicken fish fruit banana orange lemon grape tomato potato onion garlic carrot pepper salt sugar
  honey cake chocolate cream coffee tea juice wine beer mother father mom mum dad parent brother sister son daughter
  husband wife uncle aunt cousin nephew niece grandma grandpa grandmother grandfather grandson granddaughter monday
  tuesday wednesday thursday friday saturday sunday weekday weekend january february march april june july august
  september october november december today tomorrow tonight morning noon afternoon evening night midnight head hair
  face forehead eye ear nose cheek mouth lip tooth teeth tongue chin jaw neck throat shoulder arm elbow hand finger
  thumb stomach waist hip leg knee ankle foot feet heel toe skin muscle heart lung liver brain spine hundred thousand
  sixth seventh eighth ninth tenth half quarter dozen couple less least plenty lot lots piece none`;

/** Small words, verbs, adjectives and numbers stand in lists of their own. */
const ELSEWHERE = [SMALL_WORDS, DESCRIBING_WORDS, PLAIN_VERBS, ENGLISH_NUMBERS].flatMap((words) => [
  ...words.keys(),
]);

export const COMMON_WORDS = wordSet(
  [BASE, AT_A_COMPUTER, GUARDED, PLACES, NOUNS, ...ELSEWHERE, ...IRREGULAR_VERBS.flat()].join(' '),
);

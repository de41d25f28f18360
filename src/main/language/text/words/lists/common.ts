// The built-in common words, in normalised form. They answer even when the published English list cannot be
// loaded, and hold what that list lacks: single letters, contractions, and the names of places, days and months.
import { wordSet } from '../../../../../shared/text/word-sets.ts';

const BASE = `
  the be to of and a in that have i it for not on with he as you do at this but his by from they we say her she or
  an will my one all would there their what so up out if about who get which go me when make can like time no just
  him know take people into year your good some could them see other than then now look only come its over think
  also back after use two how our work first well way even new want because any these give day most us is are was
  were been has had did does said am being those through where why here much many more very such own same few both
  each while before between under too should may might must shall off down above below across against along among
  around behind beside beyond during except inside near onto outside past since toward towards until upon within
  without although though unless whether whom whose nor yet either neither every another mine yours hers ours theirs
  im ive id ill youre youve youll youd hes shes theyre theyve theyll theyd weve itll thats theres heres whats whos
  lets dont doesnt didnt isnt arent wasnt werent cant cannot couldnt wont wouldnt shouldnt mustnt havent hasnt
  hadnt aint couldve wouldve shouldve mr mrs ms dr
  season ocean crisis crises christmas holiday price crisp car cat par part card cast cost case class cross course
  call change check choose city ability able accept access accident according act action active activity actual add
  address admit adult advance advantage advice affect afford afraid age agency ago agree ahead aim allow alone amount
  analysis announce annual answer apart appeal appear apply approach approve area argue argument arrange arrive art
  article artist ask aspect assume attack attempt attend attention attitude audience author authority available
  average avoid award aware away baby bad balance base basis bear beat beautiful become begin behave behavior belief
  believe belong benefit best better big bill birth black block blood blue board body book born borrow boss bottom
  break brief bring broad budget build building burn business busy buy campaign cancel candidate capital care career
  careful carry catch cause center centre central century certain chair challenge chance chapter character charge
  cheap chief child children choice church citizen civil claim clean clear client climb close coach cold collect
  college color colour combine comfort comment commercial common community company compare compete complain complete
  concern condition conference confirm connect consider consumer contact contain content context continue contract
  control conversation cook correct count country cover create credit crime culture cup current customer cut damage
  dance danger dark date dead deal dear death debate decade decide decision deep defense degree delay deliver demand
  deny depend describe design desire despite destroy detail determine develop die difference different difficult
  direct direction director discover discuss disease distance divide doctor dog door doubt draw dream dress drink
  drive drop dry due duty early earn east easy eat economic economy edge education effect effort election else
  employee encourage end energy enjoy enter entire environment equal escape especially establish event ever evidence
  exact example exchange executive exist expect expensive experience expert explain express extra fact factor fail
  fair fall family famous far fast fear feature federal feel field fight figure fill film final finance find fine
  finish fire firm fit floor fly focus follow food force foreign forget form former forward free fresh friend front
  full fun fund future gain game garden gas general generation gift girl glad glass goal gold government great green
  ground group grow growth guess guest guide gun guy handle hang happen happy hard health hear heat heavy help high
  history hit hold home hope hospital hot hotel hour house however huge human hurt idea identify image imagine impact
  important improve include income increase indeed indicate individual industry inform information instead interest
  international interview introduce invest invite involve issue item job join joke judge jump keep key kid kill kind
  kitchen knowledge land language large last late later laugh law lawyer lay lead leader learn leave left legal
  length lesson let letter level lie life lift light likely limit line link list little live local lock long lose
  loss loud love low luck machine main maintain major manage manager mark market marriage material matter maybe mean
  measure media medical meet meeting member memory mention message method middle military mind minute miss mistake
  model modern moment money month mood move movement movie music name nation national natural nature necessary nectar
  need network never news nice north note nothing notice number occur offer office officer official often oil old
  once open operation opinion opportunity option order organization original owner page pain paint paper particular
  partner party pass patient pattern pay peace perform perhaps period person personal phone physical pick picture
  place plan plant player point police policy political poor popular position positive possible power practice
  prefer prepare present president press pressure pretty prevent private probably problem process produce product
  professional program project promise property protect prove provide public pull purpose push put quality question
  quick quiet quite race radio raise range rate reach read ready real reality realize really reason receive recent
  recognize red reduce reflect region relate relationship remain remember remove repeat replace reply report
  represent request require research resource respond response rest result return reveal review rich ride right rise
  risk road rock role room round rule run safe sale save scene school science score sea search seat section security
  seek seem sell send senior sense series serious serve service set shake shape share shoot short shot show side sign
  similar simple simply sing single sit site situation size skill sleep slow small smile social society soft solve
  song soon sort sound source south space special specific speech speed spend sport spring staff stage stand standard
  star start state statement station stay step still stock stop store story strategy street strong structure student
  study stuff style subject success suffer suggest summer supply support suppose sure surface system table talk task
  tax teach teacher team technology tell tend term test text thank theory thing threat throw together top total touch
  tough town trade train travel treat tree trial trip trouble true trust truth try turn type understand unit usual
  value various view visit vote wait walk wall war warm wash watch water wear weather week weight welcome west white
  wide win wind winter wish woman women men wonder word world worry worth write writer yard yes yield young`;

const APP_AND_CONVERSATION = `
  dictation dictate transcript transcribe transcription app window screen file folder button click mute unmute pause
  resume play skip next previous rewind volume louder quieter minimize minimise maximize maximise restore hide launch
  quit copy paste undo redo scroll tab browser cursor pointer keyboard typing record recording listen speak edit fix
  update install download upload restart reload refresh settings mode default agent assistant voice mic microphone
  camera bar panel overlay notification hover highlight select delete insert rename drag toggle switch enable disable
  exit shut sentence paragraph bullet comma spell spelling grammar punctuation capitalize capitalise uppercase
  lowercase bold italic underline font dictionary snippet command shortcut prompt chat mail draft subject remind
  reminder alarm timer schedule calendar brightness wake unlock snooze repeat shuffle track playlist album desktop
  menu icon tray pin dock resize snap arrow backspace shift escape myself yourself himself herself itself ourselves
  themselves someone somebody something somewhere anyone anybody anything anywhere everyone everybody everything
  everywhere nobody nowhere whatever whenever wherever whoever whichever again already almost rather always
  sometimes usually rarely seldom actually basically literally honestly definitely certainly obviously exactly
  totally absolutely completely seriously hopefully finally quickly slowly nearly hardly barely mostly mainly
  currently recently immediately eventually apparently anyway otherwise meanwhile besides therefore somehow anymore
  please thanks sorry haha yay hello hi hey bye goodbye cheers congratulations pardon excuse bro mate man dude buddy folks sir
  madam okay ok yeah nope yep wow oops oh cool awesome amazing perfect excellent brilliant lovely weird crazy
  nevermind alright indeed fantastic wonderful terrible horrible kidding joking`;

/** Ordinary words that sound like names or product terms. */
const GUARDED = `
  bed beds bedroom billion billions million millions trillion hate hates cube cubes rust rusty boon metal metals
  metallic session sessions dash dashes electric electrical gourmet named naming namely`;

const PLACES = `
  china chinese japan japanese india indian korea korean france french germany german spain spanish italy italian
  russia russian brazil brazilian mexico mexican canada canadian egypt egyptian africa african america american
  europe european asia asian australia australian england english britain british ireland irish scotland scottish
  holland dutch sweden swedish norway norwegian denmark danish finland finnish poland polish turkey turkish greece
  greek israel israeli saudi arabia arabic arab emirates dubai london paris berlin tokyo york moscow rome madrid cairo`;

const NOUNS = `
  air apple bag ball band bank airport alley anchor angel angle animal ant apartment army ash autumn avenue badge
  balcony balloon barn barrel basket bat bath bathroom battle bay beach beam bean bee bell belt bench bicycle bike bin
  bird blade blanket boat bolt bomb bond bone bonus boot border bottle bow bowl box boy branch brand brick bride
  bridge brush bubble bucket bull bunch bus bush cabin cabinet cage camp canal candle canvas cap captain carpet cart
  cash castle cattle cave ceiling cell chain chalk channel chart chest chip cinema circle clay clerk cliff climate
  clinic clock cloth clothes cloud club clue coal coast coat coin collar colleague comb concert copper cord corner
  costume cottage cotton couch council counter court cow crack craft crew crop crowd crown curtain curve cushion
  cycle dawn debt deck deer desert desk diamond diary dirt dish doll dollar dot dragon drama drawer driver drug drum
  duck dust eagle earth echo editor elephant elevator empire enemy engine engineer entrance envelope estate exam
  fabric factory faith fan farm farmer fashion fault feather fee fence festival fever fiction flag flame flash flat
  flight flood flower fog fool forest fork fortune fountain fox frame fridge frog fuel furniture gallery gap garage
  gate gear ghost giant glove glue goat god golf grade grain grass grave guard guitar gym habit hall hammer harbor hat
  heaven hedge height helmet hero highway hill hint hobby hole honor hook horizon horn horse host hunter ice ink
  insect instrument insurance iron island jacket jail jar jet jewel journal journey joy jungle jury kettle king
  kingdom kiss kit knife knight knot lab label labor ladder lady lake lamp lane laundry lawn layer leaf league leather
  lecture lens library lid lion liquid load loan lobby luggage magazine magic manner map marble mask master mat match
  mayor meadow medal medicine mess meter mile mill mirror mission mist monkey monster moon motion motor mountain mouse
  mud museum mystery nail needle neighbor neighbour nest net newspaper noise novel nurse oak object opera orchestra
  oven owl pace pack package pad palace pan parcel park passage passenger passport path pearl pen pencil penny pet
  photo piano pig pile pill pillow pilot pipe pitch plane planet plastic plate platform pleasure plot plug pocket poem
  poet poison pole pond pool port post poster pot pound powder prayer pride priest prince princess prison prize
  profit proof pump pupil purse puzzle queen rabbit rail rain rainbow rank rat ray receipt recipe rent restaurant
  reward rhythm ribbon ring river robot rocket rod roof root rope rose route row rubber rug ruler sail salary sample
  sand scale scarf scheme scissors scream screw seal secret secretary seed shade shadow shame shark sheep sheet shelf
  shell shelter shield ship shirt shock shoe shop shore shower sight signal silence silk silver sink skirt sky slice
  slide slope smell smoke snake snow soap sock sofa soil soldier soul spark spider spirit spoon spot square stable
  stadium stair stamp statue steam steel stem stick stone stool storm stove stranger straw stream strength stress
  string stripe studio suit suitcase sun surprise sweater swing sword symbol tail tale talent tank tap tape target
  taste taxi tear temple tennis tent theater theatre theme thief thunder ticket tide tie tiger tile timber tin tip
  title toilet tone tool topic torch tour tourist towel tower toy traffic trail trap trash treasure trend triangle
  trick truck trunk tube tune tunnel twin umbrella uniform union universe university vacation valley van vehicle
  victim victory village violin vision visitor wage wagon wallet warning waste wave wax wealth weapon wedding whale
  wheat wheel whistle wing winner wire wisdom witness wolf wood wool worker worm wound wrist yesterday young zero`;

const VERBS_AND_ADJECTIVES = `
  ate began begun bent blew blown bought brought caught chose dealt dug drank drawn dreamt arose awoke beaten became
  bet bit bitten bled bore bound bred broke broken built burnt burst came chosen clung crept done drew driven drove
  drunk eaten fallen fed fell felt fled flew flown forbade forgave forgiven forgot forgotten fought found froze
  frozen gave given gone got gotten grew grown heard held hid hidden hung kept knelt knew known laid lain leapt learnt
  led lent lit lost made meant met mistook overcame paid ran rang ridden risen rode rung sang sank sat saw seen sent
  shaken shone shook shown shrank slept slid smelt sold sought spelt spent spilt split spoke spoken sprang spread spun
  stole stolen stood struck stuck stung sung sunk swam swept swore sworn swum swung taken taught thought threw thrown
  told took tore torn understood went wept withdrew woke woken wore worn wove won wrote written
  angry basic brave absent accurate alive ancient anxious ashamed asleep awake awful awkward bare bitter blank blind
  blunt bored boring bright brown calm capable casual cheerful classic clever clumsy comfortable complex confident
  confused constant convenient cosy crowded cruel curious cute daily damp dangerous deaf decent delicate dense dirty
  dizzy dull dumb eager efficient elegant empty essential evil excited faint fake false familiar fancy fat fierce
  flexible fond foolish formal fragile frequent friendly funny generous gentle genuine grand grateful gray grey
  greedy guilty handsome harsh healthy helpful hollow holy honest humble hungry ideal idle innocent jealous keen lazy
  lean lonely loose loyal lucky mad massive mature mild minor modest moral narrow nasty neat negative nervous neutral
  noble noisy normal obvious odd ordinary pale pink plain pleasant polite precious precise proper proud pure purple
  rapid rare raw regular reliable remote rigid ripe rough royal rude sad scared secure severe shallow sharp shiny shy
  sick silent silly slight slim smart smooth solid sore sour spare steady steep sticky stiff straight strange strict
  stupid subtle sudden sweet tall tender thick thin thirsty tidy tight tiny tired typical ugly unique upset urgent
  useful vague valid vast vital vivid weak wet wild wise wooden yellow worse worst worried worthy wrong`;

const COMPUTING_AND_OFFICE = `
  account admin analytics api archive array attachment backup bandwidth agenda alert algorithm application asset
  audio audit authentication automation avatar banner batch beta binary bitmap bookmark boot broadband buffer bug
  bundle byte cache campaign capture certificate checklist chip cluster code codec column compiler component computer
  configuration connection console container cookie crash credential dashboard data database deadline debug demo
  department dependency developer device diagram dialog digital directory disk display document documentation domain
  driver email encryption entry error ethernet export expression extension feed feedback filter firewall firmware
  footer format formula forum framework function gateway gigabyte graph graphic grid hardware hash header homepage
  hyperlink import inbox index input instance integer integration interface internet invoice kernel keyword latency
  layout legacy license licence log logic login logo loop macro malware manual margin megabyte memo merge metadata
  metric migration milestone mobile module navigation newsletter node notebook offline online operator output overview
  packet padding parameter parser partition password patch payment payroll performance permission pipeline pixel
  portal portfolio preference presentation preview priority privacy procedure processor profile progress proposal
  protocol prototype provider proxy query queue quota quote reboot reference registry release repository requirement
  reset resolution revenue revision sandbox scope script selection sequence server signature slideshow snapshot
  socket software solution spam specification spreadsheet sprint stack statistic status storage subscription summary
  syntax tag template terminal thread threshold timeline timeout token transaction trigger tutorial upgrade usage
  user utility variable vector vendor version video virtual virus warranty web webhook website widget wifi workflow
  workspace wrapper zoom
  enhance optimise optimize customise customize summarise summarize translate navigate activate adjust align allocate
  analyse analyze append assign attach authorise authorize automate browse calculate clone collaborate collapse
  compile compress configure convert crop decode decrypt define detect disconnect dismiss duplicate embed encode
  encrypt estimate evaluate execute expand extract fetch finalise finalize generate implement initialise initialize
  inspect integrate iterate locate migrate modify notify organise organize override overwrite parse print prioritise
  prioritize publish recover redirect register render reorder rephrase resolve retrieve retry revert revise rewrite
  rotate scan simplify simulate submit subscribe synchronise synchronize transfer transform trim validate verify wrap
  laptop tablet printer scanner speaker headphone headset earphone monitor router modem charger battery cable adapter
  projector television tv pc controller sensor keypad joystick stylus telephone calculator`;

const DAILY_LIFE = `
  breakfast brunch lunch dinner supper snack meal dessert bread butter cheese milk egg rice pasta pizza soup salad
  sandwich meat beef chicken fish fruit banana orange lemon grape tomato potato onion garlic carrot pepper salt sugar
  honey cake chocolate cream coffee tea juice wine beer
  mother father mom mum dad parent brother sister son daughter husband wife uncle aunt cousin nephew niece grandma
  grandpa grandmother grandfather grandson granddaughter
  monday tuesday wednesday thursday friday saturday sunday weekday weekend january february march april may june july
  august september october november december today tomorrow tonight morning noon afternoon evening night midnight
  head hair face forehead eye ear nose cheek mouth lip tooth teeth tongue chin jaw neck throat shoulder arm elbow hand
  finger thumb stomach waist hip leg knee ankle foot feet heel toe skin muscle heart lung liver brain spine`;

const NUMBERS_AND_AMOUNTS = `
  zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand million billion trillion
  first second third fourth fifth sixth seventh eighth ninth tenth half quarter double triple dozen couple few several
  many much more most less least plenty enough lot lots bit piece part whole all none any some`;

export const COMMON_WORDS = wordSet(
  [
    BASE,
    APP_AND_CONVERSATION,
    GUARDED,
    PLACES,
    NOUNS,
    VERBS_AND_ADJECTIVES,
    COMPUTING_AND_OFFICE,
    DAILY_LIFE,
    NUMBERS_AND_AMOUNTS,
  ].join(' '),
);

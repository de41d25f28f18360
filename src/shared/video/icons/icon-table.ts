// Written by scripts/video-icons.ts from the icon set.

export const ICON_NAMES = `
a-arrow-down a-arrow-up a-large-small activity ad air-vent airplay alarm-clock-check
alarm-clock-minus alarm-clock-off alarm-clock-plus alarm-clock alarm-smoke align-center-horizontal
align-center-vertical align-end-horizontal align-end-vertical align-horizontal-distribute-center
align-horizontal-distribute-end align-horizontal-distribute-start align-horizontal-justify-center
align-horizontal-justify-end align-horizontal-justify-start align-horizontal-space-around
align-horizontal-space-between align-start-horizontal align-start-vertical
align-vertical-distribute-center align-vertical-distribute-end align-vertical-distribute-start
align-vertical-justify-center align-vertical-justify-end align-vertical-justify-start
align-vertical-space-around align-vertical-space-between ambulance ampersand ampersands amphora
anchor angle antenna anvil aperture app-window-mac-minus app-window-mac-plus app-window-mac-x
app-window-mac app-window-minus app-window-plus app-window-x app-window apple archive-arrow-down
archive-arrow-up archive-x archive armchair armenian-dram arrow-big-down-dash arrow-big-down
arrow-big-left-dash arrow-big-left arrow-big-right-dash arrow-big-right arrow-big-up-dash
arrow-big-up arrow-down-0-1 arrow-down-1-0 arrow-down-a-z arrow-down-from-line arrow-down-left
arrow-down-narrow-wide arrow-down-right arrow-down-to-dot arrow-down-to-line arrow-down-up
arrow-down-wide-narrow arrow-down-z-a arrow-down arrow-left-from-line arrow-left-right
arrow-left-to-line arrow-left arrow-right-from-line arrow-right-left arrow-right-to-line arrow-right
arrow-up-0-1 arrow-up-1-0 arrow-up-a-z arrow-up-down arrow-up-from-dot arrow-up-from-line
arrow-up-left arrow-up-narrow-wide arrow-up-right arrow-up-to-line arrow-up-wide-narrow arrow-up-z-a
arrow-up arrows-from-axis-dashed-horizontal arrows-from-axis-dashed-vertical
arrows-from-axis-horizontal arrows-from-axis-vertical arrows-to-axis-dashed-horizontal
arrows-to-axis-dashed-vertical arrows-to-axis-horizontal arrows-to-axis-vertical arrows-up-from-line
asterisk asterism astroid at-sign atom audio-lines-off audio-lines-x audio-lines audio-waveform
avocado award axe axis-3d azerbaijani-manat baby backpack bacon badge-cent badge-check
badge-dollar-sign badge-euro badge-exclamation-point badge-indian-rupee badge-info
badge-japanese-yen badge-minus badge-off badge-percent badge-plus badge-pound-sterling
badge-question-mark badge-russian-ruble badge-swiss-franc badge-turkish-lira badge-x badge
baggage-claim balcony ball-wave balloon ban banana bandage bangladeshi-taka banknote-arrow-down
banknote-arrow-up banknote-check banknote-x banknote barcode barrel baseball baseline basketball
bath battery-charging battery-exclamation-point battery-full battery-low battery-medium battery-plus
battery beach-ball beaker bean-off bean bed-double bed-single bed beef-off beef beer-off beer
belarusian-ruble bell-check bell-dot bell-electric bell-minus bell-off bell-plus bell-ring bell
between-horizontal-end between-horizontal-start between-vertical-end between-vertical-start
biceps-flexed big-wave binary binoculars biohazard bird birdhouse bitcoin blend blender blinds
blocks bluetooth-connected bluetooth-off bluetooth-searching bluetooth bolt bomb bone-fracture bone
book-a book-audio book-bookmark book-check book-copy book-dashed book-down book-exclamation-point
book-headphones book-heart book-image book-key book-lock book-minus book-open-check book-open-text
book-open book-plus book-search book-text book-type book-up-2 book-up book-user book-x book
bookmark-check bookmark-minus bookmark-off bookmark-plus bookmark-x bookmark boom-box bot-check
bot-message-square bot-minus bot-off bot-plus bot-x bot bottle-wine bow-arrow bowl-chopsticks
bowling box-dashed box boxes-linked boxes boxing-glove braces-sigma braces brackets brain-circuit
brain-cog brain-off brain brick-wall-fire brick-wall-shield brick-wall bridge briefcase-business
briefcase-conveyor-belt briefcase-medical briefcase-plus briefcase bring-to-front broccoli
broom-sparkles broom brush-cleaning brush bubbles bug-off bug-play bug-stop bug-x bug
building-complex-plus building-complex building bus-front bus cable-car cable cake-slice cake
calculator calendar-1 calendar-arrow-down calendar-arrow-left calendar-arrow-right calendar-arrow-up
calendar-check-2 calendar-check calendar-chevrons-left calendar-chevrons-right calendar-clock
calendar-cog calendar-day-first calendar-day-last calendar-days calendar-dot calendar-fold
calendar-heart calendar-minus-2 calendar-minus calendar-off calendar-plus-2 calendar-plus
calendar-range calendar-rss calendar-search calendar-sync calendar-x-2 calendar-x calendar calendars
camcorder-off camcorder camera-off camera can-soda can candy-cane candy-off candy cannabis-off
cannabis cap captions-off captions car-battery car-front car-plug car-taxi-front car-zap car caravan
card-sim carets-from-axis-dashed-horizontal carets-from-axis-dashed-vertical
carets-from-axis-horizontal carets-from-axis-vertical carets-to-axis-dashed-horizontal
carets-to-axis-dashed-vertical carets-to-axis-horizontal carets-to-axis-vertical carrot carton-off
carton case-lower case-sensitive case-upper cassette-tape cast castle cat cctv-off cctv certificate
chart-area chart-bar-big chart-bar-decreasing chart-bar-increasing chart-bar-stacked chart-bar
chart-bell-curve chart-candlestick chart-column-big chart-column-decreasing chart-column-increasing
chart-column-stacked chart-column chart-gantt chart-line chart-network
chart-no-axes-column-decreasing chart-no-axes-column-increasing chart-no-axes-column
chart-no-axes-combined chart-no-axes-gantt chart-pie chart-quadrant chart-radar chart-scatter
chart-spline check-check check-line check cheese chef-hat cherry chess-bishop chess-king
chess-knight chess-pawn chess-queen chess-rook chevron-down chevron-first chevron-last chevron-left
chevron-right chevron-up chevrons-down-up-offset chevrons-down-up chevrons-down
chevrons-from-axis-dashed-horizontal chevrons-from-axis-dashed-vertical
chevrons-from-axis-horizontal chevrons-from-axis-vertical chevrons-left-right-ellipsis
chevrons-left-right chevrons-left chevrons-right-left-offset chevrons-right-left chevrons-right
chevrons-to-axis-dashed-horizontal chevrons-to-axis-dashed-vertical chevrons-to-axis-horizontal
chevrons-to-axis-vertical chevrons-up-down chevrons-up chocolate-bar church cigarette-off cigarette
cinema circle-arrow-down-left-exit circle-arrow-down-right-exit circle-arrow-down circle-arrow-left
circle-arrow-right circle-arrow-up-left-exit circle-arrow-up-right-exit circle-arrow-up
circle-bounce circle-check-big circle-check circle-chevron-down circle-chevron-left
circle-chevron-right circle-chevron-up circle-chevrons-down circle-chevrons-left
circle-chevrons-right circle-chevrons-up circle-dashed-check circle-dashed circle-divide
circle-dollar-sign-off circle-dollar-sign circle-dot-dashed circle-dot circle-ellipsis circle-equal
circle-euro circle-exclamation-point circle-fading-arrow-up circle-fading-check circle-fading-play
circle-fading-plus circle-gauge circle-letter-a circle-letter-b circle-letter-c circle-letter-d
circle-letter-e circle-letter-f circle-letter-g circle-letter-h circle-letter-i circle-letter-j
circle-letter-k circle-letter-l circle-letter-m circle-letter-n circle-letter-o circle-letter-p-off
circle-letter-p circle-letter-q circle-letter-r circle-letter-s circle-letter-t circle-letter-u
circle-letter-v circle-letter-w circle-letter-x circle-letter-y circle-letter-z circle-list
circle-minus circle-off circle-pause circle-percent circle-person-arms-spread circle-pile
circle-play circle-plus circle-pound-sterling circle-power circle-question-mark circle-slash-2
circle-slash circle-small-off circle-small circle-speed-lines circle-star circle-stop
circle-user-round circle-user circle-x circle circles-small circuit-board citrus clapperboard
clef-alto clef-bass clef-treble clipboard-check clipboard-clock clipboard-copy clipboard-list
clipboard-minus clipboard-paste clipboard-pen-line clipboard-pen clipboard-plus clipboard-type
clipboard-x clipboard clock-1 clock-10 clock-11 clock-12 clock-2 clock-3 clock-4 clock-5 clock-6
clock-7 clock-8 clock-9 clock-arrow-down clock-arrow-left clock-arrow-right clock-arrow-up
clock-check clock-exclamation-point clock-fading clock-plus clock-x clock closed-caption
cloud-backup cloud-check cloud-cog cloud-download cloud-drizzle cloud-exclamation-point cloud-fog
cloud-hail cloud-lightning cloud-moon-rain cloud-moon cloud-off cloud-rain-wind cloud-rain
cloud-snow cloud-sun-rain cloud-sun cloud-sync cloud-upload cloud cloudy clover club code-xml code
coffee cog coins columns-2-plus-left columns-2-plus-right columns-2 columns-3-cog columns-3
columns-4 combine command compass component computer concierge-bell cone construction contact-round
contact container contrast cookie cooking-pot copy-check copy-minus copy-plus copy-slash copy-x copy
copyleft corner-down-left corner-down-right corner-left-down corner-left-up corner-right-down
corner-right-up corner-up-left corner-up-right cpu-ai cpu creative-commons credit-card-check
credit-card-minus credit-card-plus credit-card-reader credit-card-x credit-card croissant crop cross
crosshair crown cuboid cup-soda cupcake currency cylinder dam database-arrow-down database-arrow-up
database-backup database-check database-cog database-minus database-plus database-search database-x
database-zap database decimals-arrow-left decimals-arrow-right delete dessert
diagram-flow-horizontal diagram-flow-vertical diagram-sankey diameter diamond-minus diamond-percent
diamond-plus diamond dice-1 dice-2 dice-3 dice-4 dice-5 dice-6 dices diff disc-2 disc-3 disc-album
disc display-port divide dna-off dna dock dog doghouse dollar-sign dome donut door-closed-cog
door-closed-locked door-closed-package door-closed door-open door-stairwell dot download
drafting-compass drama drill drone droplet-off droplet droplets drum drumstick duck dumbbell ear-off
ear earbuds-off earbuds earth-lock earth eclipse egg-crack egg-fried egg-off egg eighth-note
eighth-notes eject elevator ellipse ellipsis-vertical ellipsis emirati-dirham engine
equal-approximately-not equal-approximately equal-not equal eraser ethernet-port euro ev-charger
exclamation-mark expand external-link eye-closed eye-dashed eye-off eye face-angry
face-expressionless face-grinning face-neutral face-slightly-frowning face-slightly-smiling-plus
face-slightly-smiling factory fan fast-forward faucet feather fence ferris-wheel file-archive
file-axis-3d file-badge file-box file-braces-corner file-braces file-chart-column-increasing
file-chart-column file-chart-line file-chart-pie file-check-corner file-check file-clock
file-code-corner file-code file-cog file-database file-diff file-digit file-down
file-exclamation-point file-headphone file-heart file-image file-input file-key file-lock
file-minus-corner file-minus file-music file-output file-pen-line file-pen file-play
file-plus-corner file-plus file-question-mark file-scan file-search-corner file-search file-signal
file-sliders file-spreadsheet file-stack file-symlink file-terminal file-text-sparkles file-text
file-type-corner file-type file-up file-user file-video-camera file-volume file-x-corner file-x file
files film fingerprint-pattern fire-extinguisher fish-off fish-symbol fish fishing-hook fishing-rod
flag-off flag-triangle-left flag-triangle-right flag flame-kindling flame flashlight-off flashlight
flask-conical-off flask-conical flask-round flower-2 flower focus folder-archive folder-bookmark
folder-box folder-check folder-clock folder-closed folder-code folder-cog folder-dot folder-down
folder-git-2 folder-git folder-heart folder-input folder-kanban folder-key folder-lock folder-minus
folder-network folder-open-dot folder-open folder-output folder-pen folder-plus-corner folder-plus
folder-root folder-search-2 folder-search folder-symlink folder-sync folder-tree folder-up
folder-user folder-users folder-x folder folders football-helmet football footprints forklift form
forward frame fuel fullscreen funnel-plus funnel-x funnel galaxy gallery-horizontal-end
gallery-horizontal gallery-thumbnails gallery-vertical-end gallery-vertical gamepad-2
gamepad-directional gamepad gap-horizontal gap-vertical gauge gavel gem georgian-lari germ-off germ
ghost gift git-branch-minus git-branch-plus git-branch git-commit-horizontal git-commit-vertical
git-compare-arrows git-compare git-fork git-graph git-merge-conflict git-merge
git-pull-request-arrow git-pull-request-closed git-pull-request-create-arrow git-pull-request-create
git-pull-request-draft git-pull-request glass-water glasses globe-ban globe-check globe-clock
globe-code globe-lock globe-off globe-plus globe-x globe goal golf-ball gpu graduation-cap grape
graph-hub graph-path graph-ring graph-star grid-2x2-check grid-2x2-plus grid-2x2-x grid-2x2 grid-3x2
grid-3x3-off grid-3x3 grid-lines-horizontal grid-lines-vertical grid-lines grip-horizontal
grip-vertical grip groceries group guitar-electric guitar half-note ham hamburger hammer-ball-peen
hammer hand-coins hand-fist hand-grab hand-heart hand-helping hand-metal hand-platter hand-truck
hand handbag handle-bottom-right hands-folded handshake hard-drive-download hard-drive-upload
hard-drive hard-hat hash hat-glasses haze hd hdmi-port heading-1 heading-2 heading-3 heading-4
heading-5 heading-6 headphone-off headphones headset heart-crack heart-handshake heart-minus
heart-off heart-plus heart-pulse heart-x heart heater helicopter hexagon highlighter hiking-stick
hockey-stick hole hop-off hop hospital hot-air-balloon hotel hourglass-cog hourglass
house-arrow-left house-arrow-right house-cog house-crack-ground house-heart house-plug
house-plus-center house-plus house-wifi house houses ice-cream-bowl ice-cream-cone ice-skate
id-card-lanyard id-card image-down image-exclamation-point image-minus image-off image-play
image-plus image-sparkles image-up image-upscale image images import inbox indian-rupee infinity
info inspection-panel italic iteration-ccw iteration-cw iv-bag jacket japanese-yen joystick kanban
kayak kazakh-tenge key-round key-square key keyboard-music keyboard-off keyboard lambda lamp-ceiling
lamp-desk lamp-floor lamp-wall-down lamp-wall-up lamp land-plot landmark languages
laptop-minimal-check laptop-minimal-off laptop-minimal-x laptop-minimal laptop laser lasso-select
lasso layer-arrow-down layer-arrow-up layers-2 layers-arrow-down layers-arrow-up layers-minus
layers-plus layers layout-arrow-down layout-arrow-right layout-dashboard layout-freeform
layout-grid-circles layout-grid-plus layout-grid layout-list layout-panel-left layout-panel-top
layout-template leaf leafy-green leather-off leather lectern lens-concave lens-convex lens letter-a
letter-b letter-c letter-d letter-e letter-f letter-g letter-h letter-i letter-j letter-k letter-l
letter-m letter-n letter-o letter-p letter-q letter-r letter-s letter-spacing letter-t letter-u
letter-v letter-w letter-x letter-y letter-z letters library-big library life-buoy ligature
lightbulb-off lightbulb lighthouse line-dot-bottom-vertical line-dot-left-horizontal
line-dot-right-horizontal line-dot-top-vertical line-height line-squiggle line-style link-broken
link-horizontal-broken link-horizontal-off link-horizontal link-interlocked link-off link list-check
list-checks list-chevrons-down-up list-chevrons-up-down list-clock list-collapse list-end
list-filter-plus list-filter list-indent-decrease list-indent-increase list-minus list-music
list-ordered list-plus list-restart list-sort-ascending list-sort-descending list-start list-todo
list-tree list-video list-x-corner list-x list loader-circle loader-pinwheel loader locate-fixed
locate-off locate lock-keyhole-open lock-keyhole lock-open lock log-in log-out logs lollipop luggage
magnet mail-badge mail-check mail-clock mail-dot mail-exclamation-point mail-minus mail-open
mail-pen mail-plus mail-question-mark mail-search mail-send mail-x mail mailbox mails mango
map-minus map-pin-check-inside map-pin-check map-pin-house map-pin-minus-inside map-pin-minus
map-pin-off map-pin-pen map-pin-plus-inside map-pin-plus map-pin-search map-pin-x-inside map-pin-x
map-pin map-pinned map-plus map margin-bottom margin-horizontal margin-left margin-right margin-top
margin-vertical margin mars-stroke mars martini maximize-2 maximize medal megaphone-off megaphone
memory-stick menu merge message-circle-check message-circle-code message-circle-dashed-check
message-circle-dashed message-circle-exclamation-point message-circle-heart message-circle-more
message-circle-off message-circle-plus message-circle-question-mark message-circle-reply
message-circle-text message-circle-x message-circle message-square-check message-square-code
message-square-dashed message-square-diff message-square-dot message-square-exclamation-point
message-square-heart message-square-lock message-square-more message-square-off message-square-plus
message-square-quote message-square-reply message-square-share message-square-text message-square-x
message-square messages-circle messages-square metronome mic-audio-lines mic-off mic-signal
mic-vocal mic microchip microscope microwave midi-port milestone milk-off milk minimize-2 minimize
minus mirror-rectangular mirror-round monitor-activity monitor-check monitor-cloud monitor-cog
monitor-dot monitor-down monitor-off monitor-pause monitor-pc monitor-play monitor-smartphone
monitor-speaker monitor-stop monitor-up monitor-x monitor moon-star moon mop-sparkles mop moped
mosque motorbike mound-shovel mountain-snow mountain mouse-left mouse-off mouse-pointer-2-off
mouse-pointer-2 mouse-pointer-ban mouse-pointer-click mouse-pointer mouse-right mouse mouth-off
mouth move-3d move-diagonal-2 move-diagonal move-down-left move-down-right move-down move-horizontal
move-left move-right move-up-left move-up-right move-up move-vertical move navigation-off
navigation-vertical-off navigation-vertical navigation nepali-rupee network newspaper nfc
nigerian-naira non-binary notebook-dot notebook-pen notebook-tabs notebook-text notebook
notepad-text-dashed notepad-text numbers nut-off nut octagon-exclamation-point octagon-minus
octagon-pause octagon-x octagon omega opacity option orbit origami package-2
package-arrow-bend-up-left package-check package-minus package-open package-pen package-plus
package-question-mark package-search package-x package paint-bucket paint-gun paint-roller
paintbrush-vertical paintbrush palette panda panel-bottom-close panel-bottom-dashed
panel-bottom-open panel-bottom panel-left-close panel-left-dashed panel-left-open
panel-left-right-dashed panel-left panel-right-close panel-right-dashed panel-right-open panel-right
panel-top-bottom-dashed panel-top-close panel-top-dashed panel-top-open panel-top panels-left-bottom
panels-right-bottom panels-top-left paper-bag paperclip parallelogram parasol parentheses park
parking-meter party-popper pause paw-print pc-case pen-line pen-off pen-tool pen pencil-line
pencil-off pencil-ruler pencil-sparkles pencil pentagon percent perfume-bottle person-arms-spread
person-cycling person-ellipse person-height person-running person-sitting person-swimming
person-walking-cane person-walking-stick person-walking person-wheelchair-mobility person-wheelchair
person persons-holding-hands phi philippine-peso phone-call phone-forwarded phone-incoming phone-log
phone-missed phone-off phone-outgoing phone pi piano pickaxe picture-in-picture-2 picture-in-picture
piggy-bank pilcrow-left pilcrow-right pilcrow pill-bottle pill pin-off pin pipette pizza
plane-landing plane-off plane-takeoff plane plant-pot play-off play playing-card playing-cards-fan
playing-cards plug-2 plug-zap plug plus pocket-knife podium pointer-off pointer popcorn popsicle
pound-sterling power-off power presentation printer-3d printer-check printer-x printer projector
proportions puzzle pyramid qr-code question-mark quote rabbit radar radiation radical radio-off
radio-receiver radio-tower radio radius rainbow rat ratio receipt-cent receipt-euro
receipt-indian-rupee receipt-japanese-yen receipt-pound-sterling receipt-russian-ruble
receipt-swiss-franc receipt-text receipt-turkish-lira receipt rectangle-circle rectangle-ellipsis
rectangle-goggles rectangle-horizontal-play rectangle-horizontal-plus rectangle-horizontal
rectangle-vertical-arrow-down rectangle-vertical recycle redo-2 redo-dot redo refresh-ccw-dot
refresh-ccw refresh-cw-off refresh-cw refrigerator regex remove-formatting repeat-1 repeat-2
repeat-off repeat replace-all replace reply-all reply rewind ribbon road robot-arm robot-vacuum
rocket rocking-chair roller-coaster rose rotate-3d rotate-ccw-clock rotate-ccw-key rotate-ccw-square
rotate-ccw rotate-cw-clock rotate-cw-fading-clock rotate-cw-square rotate-cw route-arrow-right
route-off route router rows-2-plus-bottom rows-2-plus-top rows-2 rows-3 rows-4 rss rugby-ball
ruler-dimension-line ruler russian-ruble sailboat salad sandwich satellite-dish satellite
saudi-riyal save-all save-check save-off save-pen save-plus save scale-3d scale scaling scan-barcode
scan-box scan-eye scan-face scan-heart scan-line scan-qr-code scan-search scan-square scan-text scan
school scissors-line-dashed scissors scooter scratch-blocks screen-share-off screen-share screw
screwdriver scroll-text scroll search-check search-code search-exclamation-point search-plus
search-slash search-sparkles search-x search section send-horizontal send-to-back send
separator-horizontal separator-vertical server-cog server-crash server-nas server-off server-plus
server settings-2 settings shapes share-2 share sheet shell shelving-unit shield-arrow-right-enter
shield-ban shield-check shield-cog-corner shield-cog shield-ellipsis shield-exclamation-point
shield-half shield-house shield-keyhole shield-lock shield-minus shield-off shield-plus
shield-question-mark shield-user shield-x shield ship-cargo ship-wheel ship shirt shopping-bag
shopping-basket shopping-cart-minus shopping-cart-plus shopping-cart shovel shower-head shredder
shrimp-off shrimp shrink shrub shuffle shuttlecock sigma signal-high signal-low signal-medium
signal-zero signal signature signpost-big signpost siren-off siren sixteenth-notes skip-back
skip-forward skull slash slice sliders-horizontal sliders-vertical smartphone-charging
smartphone-nfc smartphone-user-round smartphone snail snowflake soap-dispenser-droplet sofa
solar-panel soup space spade sparkle sparkles speaker speech spell-check-2 spell-check
spline-pointer spline split spool sport-shoe spotlight spray-can sprout square-activity
square-arrow-down-enter square-arrow-down-exit square-arrow-down-left-enter
square-arrow-down-left-exit square-arrow-down-left square-arrow-down-right-enter
square-arrow-down-right-exit square-arrow-down-right square-arrow-down square-arrow-left-enter
square-arrow-left-exit square-arrow-left square-arrow-right-enter square-arrow-right-exit
square-arrow-right square-arrow-up-enter square-arrow-up-exit square-arrow-up-left-enter
square-arrow-up-left-exit square-arrow-up-left square-arrow-up-right-enter
square-arrow-up-right-exit square-arrow-up-right square-arrow-up square-asterisk
square-axis-dashed-horizontal square-axis-dashed-vertical square-axis-horizontal
square-axis-vertical square-bookmark square-bottom-dashed-scissors square-chart-gantt
square-check-big square-check square-chevron-down square-chevron-left square-chevron-right
square-chevron-up square-chevrons-down square-chevrons-left square-chevrons-right square-chevrons-up
square-code square-dashed-bottom-code square-dashed-bottom square-dashed-kanban
square-dashed-mouse-pointer square-dashed-plus square-dashed-search square-dashed-text
square-dashed-top-solid square-dashed-x-corner square-dashed-x square-dashed square-dimensions
square-divide square-dot square-equal square-exclamation-point square-function square-kanban-plus
square-kanban square-letter-a square-letter-b square-letter-c square-letter-d square-letter-e
square-letter-f square-letter-g square-letter-h square-letter-i square-letter-j square-letter-k
square-letter-l square-letter-m square-letter-n square-letter-o square-letter-p-off square-letter-p
square-letter-q square-letter-r square-letter-s square-letter-t square-letter-u square-letter-v
square-letter-w square-letter-x square-letter-y square-letter-z square-library square-list
square-menu square-minus square-mouse-pointer square-off square-padding-bottom
square-padding-horizontal square-padding-left square-padding-right square-padding-top
square-padding-vertical square-padding square-pause square-pen square-percent square-pi
square-pilcrow square-play square-plus-corner square-plus square-power square-radical
square-round-corner square-scissors square-sigma square-slash square-sparkles square-square
square-stack square-star square-stop square-terminal square-text-align-bottom-center
square-text-align-bottom-left square-text-align-bottom-right square-text-align-middle-center
square-text-align-middle-left square-text-align-middle-right square-text-align-top-center
square-text-align-top-left square-text-align-top-right square-text square-user-round square-user
square-x square squares-exclude squares-intersect squares-subtract squares-unite squircle-dashed
squircle squirrel stairs-arrow-down-left stairs-arrow-up-right stamp star-check star-half star-minus
star-off star-plus star-x star steering-wheel step-back step-forward stethoscope sticker
sticky-note-check sticky-note-minus sticky-note-off sticky-note-plus sticky-note-x sticky-note
sticky-notes stone store stretch-horizontal stretch-vertical strikethrough stroke-line-cap-butt
stroke-line-cap-round stroke-line-cap-square stroke-line-join-bevel stroke-line-join-miter
stroke-line-join-round stroke-width subscript summary sun-dim sun-medium sun-moon sun-snow sun
sunrise sunset superscript swatch-book swiss-franc switch-camera sword swords syringe table-2
table-cells-merge table-cells-split table-columns-split table-dictionary table-of-contents
table-properties table-rows-split table-tennis table tablet-smartphone tablet tablets tag-cog
tag-plus tag-x tag tags tally-1 tally-2 tally-3 tally-4 tally-5 tangent target telescope tennis-ball
tent-tree tent terminal test-tube-diagonal test-tube test-tubes text-align-center text-align-end
text-align-justify-center text-align-justify-end text-align-justify-start text-align-justify
text-align-start text-cursor-input text-cursor text-initial text-pen text-quote text-search
text-wrap theater thermometer-snowflake thermometer-sun thermometer thumbs-down thumbs-up
tic-tac-toe ticket-check ticket-minus ticket-percent ticket-plus ticket-slash ticket-x ticket
tickets-plane tickets timeline timer-off timer-reset timer toggle-left toggle-right toilet tombstone
tool-case toolbox toothbrush-sparkles toothbrush tornado torus touchpad-off touchpad towel-rack
tower-control toy-brick tractor traffic-cone trailer train-front-tunnel train-front train-high-speed
train-track tram-front transgender trash-leaf trash-off trash tree-deciduous tree-palm tree-pine
trees trending-down trending-up-down trending-up triangle-dashed triangle-exclamation-point
triangle-right triangle trophy trowel truck-electric truck tube-lotion turkish-lira turntable turtle
tv-minimal-play tv-minimal tv type-outline type umbrella-off umbrella underline undo-2 undo-dot undo
ungroup university unplug upload usb-c-port usb user-check user-clock user-cog
user-exclamation-point user-group user-key user-lock user-minus user-pen user-plus
user-question-mark user-round-arrow-left user-round-check user-round-clock user-round-cog
user-round-exclamation-point user-round-group user-round-key user-round-minus user-round-pen
user-round-plus user-round-question-mark user-round-search user-round-shield user-round-star
user-round-stethoscope user-round-x user-round user-search user-shield user-star user-x user
users-collaboration users-round-collaboration users-round users utensils-crossed utensils
utility-pole van variable vault vector-polygon vector-square vegan venetian-mask venus-and-mars
venus vibrate-off vibrate video-off video videotape view virus-off virus voicemail volcano
volleyball volume-1 volume-2 volume-off volume-x volume vote wallet-cards wallet-minimal wallet
wallpaper wand-sparkles wand wardrobe warehouse-waves warehouse washing-machine watch
waves-arrow-down waves-arrow-up waves-horizontal waves-ladder waves-vertical waypoints webcam-off
webcam webhook-off webhook weight-tilde weight wheat-off wheat whistle whole-word wifi-cog wifi-high
wifi-lock wifi-low wifi-off wifi-pen wifi-sync wifi-zero wifi wind-arrow-down wind-arrow-up wind
wine-off wine workflow worm wrench-off wrench x-line-top x zap-off zap zodiac-aquarius zodiac-aries
zodiac-cancer zodiac-capricorn zodiac-gemini zodiac-leo zodiac-libra zodiac-ophiuchus zodiac-pisces
zodiac-sagittarius zodiac-scorpio zodiac-taurus zodiac-virgo zoom-in zoom-out`;

/** Older names, each with the present one. */
export const ICON_ALIASES = `
alarm-check>alarm-clock-check alarm-minus>alarm-clock-minus alarm-plus>alarm-clock-plus
archive-restore>archive-arrow-up arrow-down-01>arrow-down-0-1 arrow-down-10>arrow-down-1-0
arrow-down-az>arrow-down-a-z sort-desc>arrow-down-wide-narrow arrow-down-za>arrow-down-z-a
arrow-up-01>arrow-up-0-1 arrow-up-10>arrow-up-1-0 arrow-up-az>arrow-up-a-z
sort-asc>arrow-up-narrow-wide arrow-up-za>arrow-up-z-a
unfold-vertical>arrows-from-axis-dashed-horizontal
unfold-horizontal>arrows-from-axis-dashed-vertical fold-vertical>arrows-to-axis-dashed-horizontal
fold-horizontal>arrows-to-axis-dashed-vertical axis-3-d>axis-3d verified>badge-check
badge-alert>badge-exclamation-point badge-help>badge-question-mark
battery-warning>battery-exclamation-point between-horizonal-end>between-horizontal-end
between-horizonal-start>between-horizontal-start book-marked>book-bookmark book-template>book-dashed
book-alert>book-exclamation-point curly-braces>braces building-2>building-complex subtitles>captions
flip-horizontal-2>carets-to-axis-dashed-horizontal
triangles-centerline-dashed-horizontal>carets-to-axis-dashed-horizontal
flip-vertical-2>carets-to-axis-dashed-vertical
triangles-centerline-dashed-vertical>carets-to-axis-dashed-vertical area-chart>chart-area
bar-chart-horizontal-big>chart-bar-big bar-chart-horizontal>chart-bar
candlestick-chart>chart-candlestick bar-chart-big>chart-column-big
bar-chart-4>chart-column-increasing bar-chart-3>chart-column line-chart>chart-line
bar-chart>chart-no-axes-column-increasing bar-chart-2>chart-no-axes-column
gantt-chart>chart-no-axes-gantt pie-chart>chart-pie scatter-chart>chart-scatter
arrow-down-left-from-circle>circle-arrow-down-left-exit
circle-arrow-out-down-left>circle-arrow-down-left-exit
arrow-down-right-from-circle>circle-arrow-down-right-exit
circle-arrow-out-down-right>circle-arrow-down-right-exit arrow-down-circle>circle-arrow-down
arrow-left-circle>circle-arrow-left arrow-right-circle>circle-arrow-right
arrow-up-left-from-circle>circle-arrow-up-left-exit
circle-arrow-out-up-left>circle-arrow-up-left-exit
arrow-up-right-from-circle>circle-arrow-up-right-exit
circle-arrow-out-up-right>circle-arrow-up-right-exit arrow-up-circle>circle-arrow-up
check-circle>circle-check-big check-circle-2>circle-check chevron-down-circle>circle-chevron-down
chevron-left-circle>circle-chevron-left chevron-right-circle>circle-chevron-right
chevron-up-circle>circle-chevron-up divide-circle>circle-divide
alert-circle>circle-exclamation-point circle-alert>circle-exclamation-point
gauge-circle>circle-gauge copyright>circle-letter-c parking-circle-off>circle-letter-p-off
circle-parking-off>circle-letter-p-off parking-circle>circle-letter-p circle-parking>circle-letter-p
minus-circle>circle-minus pause-circle>circle-pause percent-circle>circle-percent
play-circle>circle-play plus-circle>circle-plus power-circle>circle-power
help-circle>circle-question-mark circle-help>circle-question-mark circle-slashed>circle-slash-2
stop-circle>circle-stop user-circle-2>circle-user-round user-circle>circle-user x-circle>circle-x
clipboard-signature>clipboard-pen-line clipboard-edit>clipboard-pen
clock-alert>clock-exclamation-point download-cloud>cloud-download
cloud-alert>cloud-exclamation-point upload-cloud>cloud-upload code-2>code-xml columns>columns-2
columns-settings>columns-3-cog table-config>columns-3-cog panels-left-right>columns-3
contact-2>contact-round percent-diamond>diamond-percent globe-2>earth music-2>eighth-note
music>eighth-notes more-vertical>ellipsis-vertical more-horizontal>ellipsis angry>face-angry
annoyed>face-expressionless laugh>face-grinning meh>face-neutral frown>face-slightly-frowning
smile-plus>face-slightly-smiling-plus smile>face-slightly-smiling file-axis-3-d>file-axis-3d
file-badge-2>file-badge file-json-2>file-braces-corner file-json>file-braces
file-bar-chart>file-chart-column-increasing file-bar-chart-2>file-chart-column
file-line-chart>file-chart-line file-pie-chart>file-chart-pie file-check-2>file-check-corner
file-code-2>file-code-corner file-cog-2>file-cog file-warning>file-exclamation-point
file-audio>file-headphone file-audio-2>file-headphone file-key-2>file-key file-lock-2>file-lock
file-minus-2>file-minus-corner file-signature>file-pen-line file-edit>file-pen file-video>file-play
file-plus-2>file-plus-corner file-question>file-question-mark file-search-2>file-search-corner
file-volume-2>file-signal file-type-2>file-type-corner file-video-2>file-video-camera
file-x-2>file-x-corner fingerprint>fingerprint-pattern folder-cog-2>folder-cog
folder-edit>folder-pen filter-x>funnel-x filter>funnel git-commit>git-commit-horizontal
grid-2-x-2-check>grid-2x2-check grid-2-x-2-plus>grid-2x2-plus grid-2-x-2-x>grid-2x2-x
grid-2-x-2>grid-2x2 grid-3-x-2>grid-3x2 grid-3-x-3-off>grid-3x3-off grid>grid-3x3
grid-3-x-3>grid-3x3 music-3>half-note grab>hand-grab helping-hand>hand-helping
ice-hockey>hockey-stick home>house ice-cream-2>ice-cream-bowl ice-cream>ice-cream-cone
laptop-2>laptop-minimal layers-3>layers bold>letter-b heading>letter-h unlink>link-broken
unlink-2>link-horizontal-broken link-2-off>link-horizontal-off link-2>link-horizontal
outdent>list-indent-decrease indent-decrease>list-indent-decrease indent>list-indent-increase
indent-increase>list-indent-increase loader-2>loader-circle unlock-keyhole>lock-keyhole-open
unlock>lock-open mail-warning>mail-exclamation-point mail-alert>mail-exclamation-point
mail-question>mail-question-mark location-edit>map-pin-pen
message-circle-warning>message-circle-exclamation-point
message-circle-alert>message-circle-exclamation-point
message-circle-question>message-circle-question-mark
message-square-warning>message-square-exclamation-point
message-square-alert>message-square-exclamation-point podcast>mic-signal mic-2>mic-vocal
move-3-d>move-3d navigation-2-off>navigation-vertical-off navigation-2>navigation-vertical
alert-octagon>octagon-exclamation-point octagon-alert>octagon-exclamation-point
pause-octagon>octagon-pause x-octagon>octagon-x paintbrush-2>paintbrush-vertical
panel-bottom-inactive>panel-bottom-dashed sidebar-close>panel-left-close
panel-left-inactive>panel-left-dashed sidebar-open>panel-left-open sidebar>panel-left
panel-right-inactive>panel-right-dashed panel-top-inactive>panel-top-dashed layout>panels-top-left
edit-3>pen-line edit-2>pen person-standing>person-arms-spread bike>person-cycling
accessibility>person-wheelchair-mobility plug-zap-2>plug-zap printer-3-d>printer-3d
form-input>rectangle-ellipsis rectangle-landscape-play>rectangle-horizontal-play
rotate-3-d>rotate-3d history>rotate-ccw-clock rows>rows-2 panels-top-bottom>rows-3
scale-3-d>scale-3d search-alert>search-exclamation-point send-horizonal>send-horizontal
shield-alert>shield-exclamation-point shield-question>shield-question-mark shield-close>shield-x
music-4>sixteenth-notes sliders>sliders-vertical stars>sparkles activity-square>square-activity
arrow-down-left-from-square>square-arrow-down-left-exit
square-arrow-out-down-left>square-arrow-down-left-exit arrow-down-left-square>square-arrow-down-left
arrow-down-right-from-square>square-arrow-down-right-exit
square-arrow-out-down-right>square-arrow-down-right-exit
arrow-down-right-square>square-arrow-down-right arrow-down-square>square-arrow-down
arrow-left-square>square-arrow-left arrow-right-square>square-arrow-right
arrow-up-left-from-square>square-arrow-up-left-exit
square-arrow-out-up-left>square-arrow-up-left-exit arrow-up-left-square>square-arrow-up-left
arrow-up-right-from-square>square-arrow-up-right-exit
square-arrow-out-up-right>square-arrow-up-right-exit arrow-up-right-square>square-arrow-up-right
arrow-up-square>square-arrow-up asterisk-square>square-asterisk
flip-vertical>square-axis-dashed-horizontal
square-centerline-dashed-vertical>square-axis-dashed-horizontal
flip-horizontal>square-axis-dashed-vertical
square-centerline-dashed-horizontal>square-axis-dashed-vertical
square-split-vertical>square-axis-horizontal split-square-vertical>square-axis-horizontal
square-split-horizontal>square-axis-vertical split-square-horizontal>square-axis-vertical
album>square-bookmark scissors-square-dashed-bottom>square-bottom-dashed-scissors
gantt-chart-square>square-chart-gantt square-gantt-chart>square-chart-gantt
check-square>square-check-big check-square-2>square-check chevron-down-square>square-chevron-down
chevron-left-square>square-chevron-left chevron-right-square>square-chevron-right
chevron-up-square>square-chevron-up code-square>square-code
kanban-square-dashed>square-dashed-kanban mouse-pointer-square-dashed>square-dashed-mouse-pointer
text-selection>square-dashed-text text-select>square-dashed-text box-select>square-dashed
divide-square>square-divide dot-square>square-dot equal-square>square-equal
function-square>square-function kanban-square>square-kanban m-square>square-letter-m
square-m>square-letter-m parking-square-off>square-letter-p-off
square-parking-off>square-letter-p-off parking-square>square-letter-p square-parking>square-letter-p
library-square>square-library menu-square>square-menu minus-square>square-minus
inspect>square-mouse-pointer pen-box>square-pen edit>square-pen pen-square>square-pen
percent-square>square-percent pi-square>square-pi pilcrow-square>square-pilcrow
play-square>square-play plus-square>square-plus power-square>square-power
scissors-square>square-scissors sigma-square>square-sigma slash-square>square-slash
terminal-square>square-terminal user-square-2>square-user-round user-square>square-user
x-square>square-x test-tube-2>test-tube-diagonal align-center>text-align-center
align-right>text-align-end align-justify>text-align-justify text>text-align-start
align-left>text-align-start letter-text>text-initial wrap-text>text-wrap train>tram-front
trash-2>trash palmtree>tree-palm alert-triangle>triangle-exclamation-point
triangle-alert>triangle-exclamation-point tv-2>tv-minimal school-2>university
user-check-2>user-round-check user-cog-2>user-round-cog user-minus-2>user-round-minus
user-plus-2>user-round-plus user-x-2>user-round-x user-2>user-round users-2>users-round
fork-knife-crossed>utensils-crossed fork-knife>utensils wallet-2>wallet-minimal wand-2>wand-sparkles
waves>waves-horizontal`;

#!/usr/bin/env bash
# command_lines.sh BIN: calls the programs in that folder as an operator would, rightly and wrongly.
set -uo pipefail
export PATH=$1:$PATH
root=$(dirname "$(readlink -f "$0")")/../..
work=$(mktemp -d)
trap 'rm -r "$work"' EXIT
cd "$work"
failed=0

# expect STATUS PATTERN COMMAND: the command exits so, and prints a line that matches.
expect() {
  bash -o pipefail -c "$3" >said 2>&1 </dev/null
  local status=$?
  [ $status = "$1" ] && grep -aqE -- "$2" said && return
  echo "FAILED: $3"
  echo "  expected status $1 and \"$2\"; got $status and: $(head -c 500 said | cat -v)"
  failed=1
}
on_terminal() { script -qec "$1" /dev/null; }
export -f on_terminal

play_battle small --request >request
cp request before
ln request link

expect 0 Corwin 'validate --in request --out response && cat response'
expect 2 overwrite 'validate --in request --out request'
expect 2 overwrite 'validate --out link <request'
expect 0 same 'cmp request before && echo same'
expect 1 "can't open" 'validate --in nothing'
expect 0 'request 1: .* cut off' 'head -c 100 request | validate'

expect 1 'could not be written' 'validate --in request --out /dev/full'
expect 1 'could not be written' 'validate --in request >/dev/full'
for command in 'play_battle small --request' 'play_battle small' show_config; do
  expect 1 'write' "$command >/dev/full"
done

for command in 'validate --threads 0' 'validate --what' 'show_config --what'; do
  expect 2 . "$command"
done
expect 1 'only: big' 'play_battle none'
expect 1 'only: big' 'look --battle none'
expect 0 threads 'validate --help'
expect 1 "can't be read" 'drive .'
expect 1 'no such step' 'drive <(echo frobnicate)'
expect 2 'no journey' 'monkey --journeys nothing; status=$?; [ ! -e monkey-1.journey ] && exit $status'
expect 2 'portraits is no earlier' 'mkdir portraits && gallery . portraits'

expect 2 'waits for ValidatorRequests' 'on_terminal validate'
expect 0 'waits for ValidatorRequests' 'on_terminal "validate >response"'
expect 2 binary 'on_terminal "play_battle small --request"'

expect 0 '1920 x 400' 'look demo/assets/models/buildings/lumarch/mortar.xml --clip Attack --out strip.png && od -An -tu4 --endian=big -j16 -N8 strip.png | xargs printf "%s x %s"'
expect 0 'PNG' 'ln -s picture to && look samples/widgets/controls --out to && head -c 4 picture && [ -L to ]'
expect 0 'hud.png' 'look ui/home/hud --out hud.png'  # which needs a player
# What an interrupted program has left goes, and nothing else.
expect 0 kept 'mkdir -p t/ostvale-main t/ostvale.tmp.aB3dE6 && touch -d "1 hour ago" t/* && TMPDIR=$PWD/t look ui/home/hud && [ "$(ls t)" = ostvale-main ] && echo kept'
expect 1 'run gallery' 'look ui/battle/hud/hud'  # and this a battle
expect 1 'no asset "nothing"' 'look nothing'
expect 1 'no clip "dance"' 'look models/buildings/lumarch/mortar --clip dance'
expect 2 'not in range' 'look models/nature/fir --size 0x9'
mkdir assets && printf '<model>\n<cone hight="2"/></model>' >assets/hat.xml
echo '<assets><builtIn holds="*"/></assets>' >list.xml
cp -r "$1/../resources" .
expect 1 'hat.xml:2: .*hight' \
  'pack_assets --list list.xml --assets assets --resources resources --content content'

expect 0 'stand-in.*localhost:[0-9]' 'timeout --preserve-status 2 gateway --data kept --port 0'
expect 1 'no account nobody' 'gateway --data kept --recovery-code nobody'
expect 1 'key.pem is damaged' 'truncate -s 100 kept/key.pem && gateway --data kept --port 0'
expect 2 . 'gateway --port 65535'

# The README's round trip, as it is printed there.
sed -n '/^protoc=/,/^```/{s|\./run battle|play_battle|;s|\./run ||;/^```/!p}' "$root/README.md" >round_trip
expect 0 '^2$' "cd '$root' && source '$work/round_trip' | grep -c '^  battleResult'"

exit $failed

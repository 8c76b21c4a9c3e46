#!/usr/bin/env bash
# same_bits.sh [PRESET...]: plays the demo's battles with each of these builds, on one thread and on
# eight, and compares their results and logs with the digests in demo/battles/digests.txt.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/setup.sh

if [[ ${1-} = -* ]]; then
  sed -n '2,/^[^#]/s/^# //p' "tools/same_bits.sh"
  exit
fi
[ $# -gt 0 ] || set -- dev clang-O0 gcc gcc-O0
for preset in "$@"; do
  build "$preset" battle_digests
  for threads in 1 8; do
    "build/$preset/bin/battle_digests" --threads $threads | diff demo/battles/digests.txt -
    echo "same bits: $preset, threads: $threads"
  done
done

#!/usr/bin/env bash
# any_path.sh SOURCE_ROOT: the build's folder may have any name, and still a shell reads its commands.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
build="$folder/The game's (2) & more"
cmake -S "$1" -B "$build" -G Ninja >"$folder/log" 2>&1 || { cat "$folder/log" && exit 1; }
ninja -C "$build" -t commands >"$folder/commands"
bash -n "$folder/commands"

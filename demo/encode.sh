#!/usr/bin/env bash
# encode.sh PROTOC SCHEMA MESSAGE PROTO OUTPUT TEXT
# Encodes a text file, or a folder of them that each hold a part of one message: what they list
# adds up.
# "@DIGEST@" in them becomes a digest of the whole, so that a version changes with the content.
set -euo pipefail
protoc=$1 schema=$2 message=$3 proto=$4 output=$5
shift 5
[ ! -d "$1" ] || { export LC_ALL=C && set -- "$1"/*.txtpb; }

encode() { "$protoc" "-I$schema" --deterministic_output "--encode=$message" "$proto"; }

mkdir -p "$(dirname "$output")"
if cat "$@" | encode >"$output.new" 2>"$output.errors"; then
  # Of the same length, since the encoding has counted the letters.
  LC_ALL=C sed -i "s/@DIGEST@/$(sha256sum "$output.new" | cut -c -8)/" "$output.new"
  mv "$output.new" "$output"
  rm "$output.errors"
  exit
fi

# The line numbers are those of all files together, so say it again file by file.
found=
for text in "$@"; do
  if ! errors=$(encode <"$text" 2>&1 >/dev/null); then
    sed "s|^input:|$text:|" <<<"$errors" >&2
    found=yes
  fi
done
[ "$found" ] || cat "$output.errors" >&2
rm -f "$output.new" "$output.errors"
exit 1

#!/usr/bin/env bash
# builds.sh SOURCE_ROOT: two builds of a fresh clone at once, one of a copied clone, one that fails
# or is killed, and a compiler whose locks can't be written.
set -euo pipefail
folder=$(mktemp -d)
trap 'wait; rm -rf "$folder"' EXIT
export TMPDIR=$folder
source "$1/tools/setup.sh"
packages=()  # these builds need none
mkdir "$folder/first"
cd "$folder/first"

cat >CMakePresets.json <<'END'
{"version": 6, "configurePresets": [
  {"name": "dev", "generator": "Ninja", "binaryDir": "${sourceDir}/build/dev"}]}
END
cat >CMakeLists.txt <<'END'
cmake_minimum_required(VERSION 3.25)
project(alone LANGUAGES NONE)
if(EXISTS ${CMAKE_BINARY_DIR}/busy)
  message(FATAL_ERROR "Two at once")
endif()
file(TOUCH ${CMAKE_BINARY_DIR}/busy)
execute_process(COMMAND sleep 0.5)
file(REMOVE ${CMAKE_BINARY_DIR}/busy)
END

build dev &
build dev
wait $!

cp -r . ../second
cd ../second
build dev
grep -q "HOME_DIRECTORY:INTERNAL=$PWD\$" build/dev/CMakeCache.txt

[ "$(quietly bash -c 'echo why; exit 3' 2>&1 || echo $?)" = $'why\n3' ]
(quietly bash -c 'kill $PPID') || true
[ "$(ls "$folder")" = $'first\nsecond' ]

status=0
XDG_CACHE_HOME=/proc timeout 10 "$1/tools/compile.sh" . true 2>/dev/null || status=$?
[ $status = 1 ]

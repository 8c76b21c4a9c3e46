#!/usr/bin/env bash
# links_no_media.sh PROGRAM: fails if the program needs a library that draws or sounds.
set -euo pipefail
libraries=$(ldd "$1")
! grep -E 'SDL|GL|freetype|X11|wayland|asound|pulse' <<<"$libraries"

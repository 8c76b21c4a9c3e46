#!/usr/bin/env bash
# Runs one compiler command for CMake. All build folders and checkouts of a user share one cache,
# and together they run no more compilers than the machine has cores.
#
#   compile.sh SOURCE_ROOT COMPILER ARGUMENT...
set -e  # a folder for locks that can't be written would keep it waiting for ever

export CCACHE_BASEDIR=$1 CCACHE_NOHASHDIR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_INODECACHE=1
shift

# Headers that are compiled ahead must be the same to the byte, not only once their comments are
# gone: the compiler knows by their bytes that it has seen them.
[[ " $* " != *" c++-header "* ]] || export CCACHE_DEPEND=1

# A core is a locked file. The wait for a free one is behind a lock too, so that nobody starves.
locks=${XDG_CACHE_HOME:-$HOME/.cache}/ostvale/cores
cores=$(nproc)
mkdir -p "$locks"
exec {queue}>"$locks/queue"
flock $queue
for ((core = 0; ; core = (core + 1) % cores)); do
  exec {lock}>"$locks/$core"
  flock -n $lock && break
  exec {lock}>&-
  ((core + 1 < cores)) || sleep 0.05
done
exec {queue}>&-

ccache "$@" {lock}>&-

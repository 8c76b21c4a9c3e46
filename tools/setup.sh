# Sourced by ./run and ./test: installs what the build lacks and builds. For Debian 12.

# Large pages: a tenth less time for the compiler, a fifth less for a software renderer.
export GLIBC_TUNABLES=glibc.malloc.hugetlb=1

packages=(
  clang libclang-rt-dev g++ cmake ninja-build ccache mold
  libssl-dev libcurl4-openssl-dev zlib1g-dev libicu-dev nlohmann-json3-dev libfmt-dev libcli11-dev
  protobuf-compiler libprotobuf-dev libprotoc-dev
  libpugixml-dev libzip-dev sox espeak-ng libsdl2-dev libsdl2-mixer-dev libsdl2-image-dev
  libsqlite3-dev libcpp-httplib-dev
  libfreetype-dev libharfbuzz-dev librsvg2-dev libpng-dev libjpeg-dev pkg-config
  fonts-play fonts-lato
  libegl-dev libgles-dev libegl-mesa0 libgl1-mesa-dri libdecor-0-plugin-1-cairo xdg-utils
  libgtest-dev xvfb xdotool libxcb1-dev
)

# quietly COMMAND...: shows what it says only if it fails.
quietly() {
  local log status=0
  log=$(mktemp)
  "$@" >"$log" 2>&1 || { status=$? && cat "$log" >&2; }
  rm -f "$log"
  return $status
}

install_packages() {
  local missing=() package
  for package in "$@"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] ||
      missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "installing ${#missing[@]} missing packages with apt-get" >&2
  quietly fetch_packages "${missing[@]}" || {
    echo "As root, this installs them: apt-get install --no-install-recommends ${missing[*]}" >&2
    return 1
  }
}

# It waits while another installation is under way, such as the system's own after a start. The
# lists may be updated just then too, or one source be out of order: what counts is the second step.
fetch_packages() {
  local sudo=()
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive bash -c '
    apt-get update
    apt-get -o DPkg::Lock::Timeout=1800 install -y --no-install-recommends "$@"' bash "$@"
}

# Passes the build's output on, but for its counts of steps: those move one line of the terminal.
show_progress() {
  local line
  while IFS= read -r line; do
    if [[ ! $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
      printf '%s\n' "$line"
    elif [ -t $terminal ] && ((BASH_REMATCH[2] > 2)); then
      printf '\rbuilding: step %d of %d\e[K' "${BASH_REMATCH[@]:1}" >&$terminal
    fi
  done
  [ ! -t $terminal ] || printf '\r\e[K' >&$terminal
}

compile() {
  local preset=$1 home
  shift
  # A folder that came along from another checkout would go on building that one.
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null)
  [ -z "$home" ] || [ "$home" -ef . ] || rm -rf "build/$preset"
  [ -e "build/$preset/build.ninja" ] || cmake --preset "$preset" || return
  # A lock, since two Ninjas in one folder would spoil each other's files.
  if [ -t $terminal ] && ! flock -n "build/$preset" true; then
    printf 'waiting for another build' >&$terminal
  fi
  NINJA_STATUS='[%f/%t] ' flock "build/$preset" cmake --build "build/$preset" \
    --target "${@:-all}" | show_progress
  return "${PIPESTATUS[0]}"
}

# build PRESET [TARGET...]
build() {
  local terminal
  install_packages "${packages[@]}"
  quietly compile "$@" {terminal}>&2
}

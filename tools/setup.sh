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
  local file log status=0
  file=$(mktemp)
  exec {log}>"$file"
  rm "$file"  # at once, since a build may be killed
  "$@" >&$log 2>&1 || { status=$? && cat /dev/fd/$log >&2; }
  exec {log}>&-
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

# It holds the folder, its input 9, until the end: two at once would spoil each other's files.
compile() {
  local preset=$1 home
  shift
  if ! flock -n 9; then
    [ ! -t $terminal ] || printf 'waiting for another build' >&$terminal
    flock 9
  fi
  # What came along from another checkout would go on building that one.
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null)
  [ -z "$home" ] || [ "$home" -ef . ] || find "build/$preset" -mindepth 1 -delete
  [ -e "build/$preset/build.ninja" ] || cmake --preset "$preset" || return
  NINJA_STATUS='[%f/%t] ' cmake --build "build/$preset" --target "${@:-all}" | show_progress
  return "${PIPESTATUS[0]}"
}

# build PRESET [TARGET...]
build() {
  local terminal
  if ! grep -q "\"name\": \"$1\"" CMakePresets.json; then
    echo "There is no build \"$1\"." >&2
    return 2
  fi
  install_packages "${packages[@]}"
  mkdir -p "build/$1"
  quietly compile "$@" {terminal}>&2 9<"build/$1"
}

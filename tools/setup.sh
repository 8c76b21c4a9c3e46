# Sourced by ./run and ./test: installs what the build lacks and builds. Debian 12 or later.

packages=(
  g++ cmake ninja-build ccache
  libssl-dev libcurl4-openssl-dev nlohmann-json3-dev libfmt-dev libcli11-dev
  protobuf-compiler libprotobuf-dev libprotoc-dev
  libgtest-dev
)

install_packages() {
  local missing=() package
  for package in "$@"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] ||
      missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "installing ${missing[*]}" >&2
  local sudo=()
  [ "$(id -u)" = 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -qq >&2
  DEBIAN_FRONTEND=noninteractive "${sudo[@]}" apt-get install -y -qq "${missing[@]}" >&2
}

# build PRESET [TARGET...]: says nothing unless it fails.
build() {
  local preset=$1 log
  shift
  install_packages "${packages[@]}"
  case $preset in clang*) install_packages clang ;; esac
  log=$(mktemp)
  if ! { cmake --preset "$preset" && cmake --build "build/$preset" --target "${@:-all}"; } \
      >"$log" 2>&1; then
    cat "$log" >&2
    rm -f "$log"
    return 1
  fi
  rm -f "$log"
}

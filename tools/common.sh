# What the commands of this project share. They are run in its folder.

export no_proxy=localhost,${no_proxy:-${NO_PROXY:-}}  # the service is on this machine, where no proxy leads

# How many compilers or tests run at once. Each takes up to 700 MB, and the system kills some where memory is short.
jobs=$({ nproc; awk '/^MemAvailable/ { print int($2 / 700000) + 1 }' /proc/meminfo; } | sort -n | head -n 1)

fail() {
  echo "$1" >&2
  exit 1
}

# install_packages [PACKAGE...]: installs what is missing of these and of tools/packages.txt, and says so before.
install_packages() {
  local installed package missing=()
  installed=$(dpkg-query --show --showformat='${db:Status-Abbrev}${Package} ')
  for package in $(sed 's/#.*//' tools/packages.txt) "$@"; do
    [[ $installed == *ii\ $package\ * ]] || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  echo "Installing" "${missing[@]}"
  local root=""
  [ "$(id -u)" = 0 ] || root=sudo
  {
    $root apt-get update &&
      $root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
        -o Dpkg::Progress-Fancy=1 "${missing[@]}"
  } || fail "The packages above can't be installed: the lines before this say why.
If you may not use sudo, ask somebody who may to install them, then start this again."
}

# build PRESET TARGET...: one start at a time
build() {
  [ "$(df --output=avail -k . | tail -n 1)" -gt 1000000 ] ||
    fail "The disk is nearly full: the build needs 1 GB. Free some space, then start this again."
  mkdir -p "build/$1" && [ -z "$(find "build/$1" -user root ! -type l ! -writable -print -quit 2> /dev/null)" ] ||
    fail "Not all here is yours, as after a start with sudo. This helps: sudo chown -R $(id -un) ${PWD@Q}"
  {
    flock --nonblock 9 || { echo "Another start is building. This one waits for it." && flock 9; }
    cmake --preset "$1" &> /dev/null ||
      cmake --preset "$1" --fresh > /dev/null ||  # as after the folder was moved
      fail "The build can't be set up."
    cmake --build --preset "$1" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$jobs}" --target "${@:2}" ||
      fail "The build has failed."
  } 9> "build/$1/turn"
}

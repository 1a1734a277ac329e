# Functions for the scripts of this project, which run in its root folder.

export PATH=/usr/bin:$PATH  # an older cmake elsewhere couldn't read the presets
export no_proxy=localhost,${no_proxy:-${NO_PROXY:-}}  # a proxy can't reach the local service

# Number of compilers or tests that run in parallel. Each takes up to 700 MB, and the system kills some if memory runs
# out.
jobs=$({ nproc; awk '/^MemAvailable/ { print int($2 / 700000) + 1 }' /proc/meminfo; } | sort -n | head -n 1)

fail() {
  echo "$1" >&2
  exit 1
}

# install_packages [PACKAGE...]: installs these packages and those in tools/packages.txt, if they are missing.
install_packages() {
  local installed package missing=()
  installed=$(dpkg-query --show --showformat='${db:Status-Abbrev}${Package} ')
  for package in $(sed 's/#.*//' tools/packages.txt) "$@"; do
    [[ $installed == *i\ $package\ * ]] || missing+=("$package")  # "ii", or "hi" if its version is on hold
  done
  [ ${#missing[@]} = 0 ] && return
  echo "Installing" "${missing[@]}"
  local root=""
  [ "$(id -u)" = 0 ] || root=sudo
  $root apt-get update || true  # also fails because of sources that the game doesn't need
  # Waits for up to ten minutes while the system installs updates, as many do after a login.
  local install=(apt-get install -o DPkg::Lock::Timeout=600 --no-install-recommends "${missing[@]}")
  # Without --yes, apt asks first. That matters if it would remove packages that somebody has chosen, such as another
  # version of Boost.
  local chosen answer=--yes
  chosen=$("${install[@]}" --simulate | awk '/^Remv / { print $2 }' | xargs --no-run-if-empty apt-mark showmanual) || true
  [ -z "$chosen" ] || answer=
  $root env DEBIAN_FRONTEND=noninteractive "${install[@]}" -o Dpkg::Progress-Fancy=1 $answer ||
    fail "The packages above could not be installed. The reason is in the lines before this one.
If you are not allowed to use sudo, ask an administrator to install them, then try again."
}

# remove_outdated_files PRESET: removes what another version of the compiler has built. This one can't use the same
# precompiled headers, but the build would keep them, because it compares only dates.
remove_outdated_files() {
  local version_file=build/$1/compiler_version
  clang-19 --version | cmp --silent - "$version_file" && return
  cmake --build --preset "$1" --target clean > /dev/null
  clang-19 --version > "$version_file"
}

# build PRESET TARGET...: builds the targets. Waits if another script is building.
build() {
  local gigabytes=1
  [ "$1" = release ] || gigabytes=5
  [ -e "build/$1" ] || [ "$(df --output=avail -k . | tail -n 1)" -gt ${gigabytes}000000 ] ||
    fail "The disk is almost full: the build needs $gigabytes GB. Free some space, then try again."
  mkdir -p "build/$1" && [ -z "$(find "build/$1" -user root ! -type l ! -writable -print -quit 2> /dev/null)" ] ||
    fail "Some files here belong to root. To fix this, run: sudo chown -R $(id -un) ${PWD@Q}"
  {
    flock --nonblock 9 || { echo "Waiting for another build to finish." && flock 9; }
    cmake --preset "$1" &> /dev/null ||
      cmake --preset "$1" --fresh > /dev/null ||  # in case the folder was moved
      fail "CMake failed to configure the build."
    remove_outdated_files "$1"
    cmake --build --preset "$1" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$jobs}" --target "${@:2}" ||
      fail "The build failed."
  } 9> "build/$1/lock"
}

# Shared by ./run, ./test and ./serve: installs what is missing, and builds a preset. Sourced from the project's top folder.

# install_packages [HEADINGS]: those under the headings of Tools/packages.txt that begin so, "Building|The program"; else all
install_packages() {
    local wanted
    wanted=$(awk -v RS= -v headings="^# (${1:-.*})" '$0 ~ headings' Tools/packages.txt | grep -v '^#')
    if ! command -v dpkg-query >/dev/null; then
        echo "This is not a Debian system. If the build fails, install the counterparts of these packages:" $wanted >&2
        return
    fi
    local installed missing=() package
    installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' $wanted 2>/dev/null || true)
    for package in $wanted; do
        grep -qxF "installed $package" <<<"$installed" || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    echo "Installing: ${missing[*]}"
    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    if "${as_root[@]}" apt-get update -qq &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"; then
        return
    fi
    cat >&2 <<END

These packages could not be installed; the lines above say why. Without a network, connect this machine and try again.
Without the right to use sudo, ask whoever looks after this machine to run this as root, and then try again:
    apt-get update && apt-get install --no-install-recommends ${missing[*]}
END
    return 1
}

# build PRESET [TARGET...]
build() {
    local preset=$1
    shift
    [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" --log-level=WARNING >/dev/null
    [ $# = 0 ] || cmake --build "build/$preset" --target build.ninja >/dev/null # a new folder brings a new target
    cmake --build "build/$preset" ${1:+--target "$@"}
}

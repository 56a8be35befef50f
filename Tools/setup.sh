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

    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    echo "Installing what is missing, which takes a few minutes${as_root:+ (sudo may ask for your password)}: ${missing[*]}"
    mkdir -p build
    local log=build/packages.log
    if "${as_root[@]}" apt-get update -qq >"$log" 2>&1 &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}" \
            2>&1 | tee -a "$log" | show_progress; then
        return
    fi
    tail -n 20 "$log" >&2
    cat >&2 <<END

These packages could not be installed; the lines above say why, and $log has all of them.
Without a network, connect this machine and try again.
Without the right to use sudo, ask whoever looks after this machine to run this as root, and then try again:
    apt-get update && apt-get install --no-install-recommends ${missing[*]}
END
    return 1
}

# Of what the package manager says: how many packages there are, and at a terminal how many are ready.
show_progress() {
    local at_terminal=0
    [ ! -t 1 ] || at_terminal=1
    awk '/newly installed/ { all = $1 + $3; print "  " all " packages, with those that they need" }
        /^Setting up / && at_terminal { printf "\r  %d ready", ++ready; fflush() }
        END { if (ready) print "" }' at_terminal=$at_terminal
}

# configure FOLDER PROCESSOR-MINUTES OPTION...: prepares a build folder, unless it is ready. One that was moved or copied begins anew.
configure() {
    local folder=$1 work=$2 made_in
    shift 2
    made_in=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [ ! -f "$folder/build.ninja" ] || [ ! "$made_in" -ef "$folder" ] || return 0

    echo "Building in $folder. The first time takes about $((work / $(nproc) + 1)) min; later only what has changed is built."
    rm -rf "$folder"
    cmake "$@" --log-level=WARNING >/dev/null || explain_failed_build "$folder"
}

# compile FOLDER [TARGET...]
compile() {
    local folder=$1 jobs
    shift
    # A compiler takes up to 600 MB. A machine that has many cores but little memory runs fewer.
    jobs=$(awk -v cores="$(nproc)" '/^MemAvailable/ { fit = int($2 / 600000); print fit < 1 ? 1 : fit < cores ? fit : cores }' /proc/meminfo)
    cmake --build "$folder" --parallel "$jobs" ${1:+--target "$@"} || explain_failed_build "$folder"
}

explain_failed_build() {
    cat >&2 <<END

The build failed; the lines above say why. If the disk is full, make room and try again. If you have changed nothing yourself,
delete the folder $1 and try again; should it fail once more, send those lines to the makers.
END
    return 1
}

# prepare PRESET
prepare() {
    local work=8
    [ "$1" = play ] || work=45
    configure "build/$1" "$work" --preset "$1"
}

# build PRESET [TARGET...]
build() {
    local preset=$1
    shift
    prepare "$preset"
    [ $# = 0 ] || compile "build/$preset" build.ninja >/dev/null # a new folder brings a new target
    compile "build/$preset" "$@"
}

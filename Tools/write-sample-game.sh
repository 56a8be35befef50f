#!/usr/bin/env bash
# write-sample-game.sh TOOL TEXTS GAME
# The tool is linked anew after every change to the engine, but its code and data seldom come out different: only then is it run.
set -euo pipefail
tool=$1 texts=$2 game=$3
objcopy --strip-all --remove-section=.note.gnu.build-id "$tool" "$game.tool"
sum=$({ cat "$game.tool"; find "$texts" -name '*.txt' -print0 | sort -z | xargs -0r cat; } | cksum)
rm "$game.tool"
if [ ! -d "$game" ] || [ "$(cat "$game.stamp" 2>/dev/null)" != "$sum" ]; then
    rm -rf "$game" "$game.stamp"
    "$tool" "$texts" "$game"
fi
echo "$sum" >"$game.stamp"

#!/usr/bin/env bash
# write-sample-game.sh TOOL TEXTS GAME
# The tool is linked anew after every change to the engine, but seldom comes out different: only then is it run.
set -euo pipefail
tool=$1 texts=$2 game=$3
sum=$({ cat "$tool"; find "$texts" -type f -print0 | sort -z | xargs -0r cat; } | cksum)
if [ ! -d "$game" ] || [ "$(cat "$game.stamp" 2>/dev/null)" != "$sum" ]; then
    rm -rf "$game" "$game.stamp"
    "$tool" "$texts" "$game"
fi
echo "$sum" >"$game.stamp"

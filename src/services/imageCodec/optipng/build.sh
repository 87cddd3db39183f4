#!/bin/sh
# Makes optipng.mjs and optipng.wasm again, from the source that the npm package optipng-bin ships.
# Needs emscripten: apt-get install --no-install-recommends emscripten
set -eu
here=$(cd "$(dirname "$0")" && pwd)
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cd "$work"

npm pack --silent optipng-bin@9.0.0 > /dev/null
tar xzf optipng-bin-9.0.0.tgz
tar xzf package/vendor/source/optipng.tar.gz
cp optipng-0.7.7/LICENSE.txt "$here"

cd optipng-0.7.7/src
cp libpng/pnglibconf.h.optipng libpng/pnglibconf.h
# What only other programs of theirs need, or other machines.
rm -f libpng/pngtest.c libpng/example.c zlib/gz*.c
# The same results in two thirds of the time.
patch -s -p1 < "$here/shorterTrials.patch"
NODE_PATH=/usr/share/nodejs emcc -O3 -DNDEBUG -DUNALIGNED_OK -w \
  -I. -Izlib -Ilibpng -Icexcept -Iopngreduc -Ipngxtern -Ipnmio -Igifread -Iminitiff \
  "$here/compressPng.c" \
  optipng/bitset.c optipng/ioutil.c optipng/optim.c optipng/ratio.c \
  opngreduc/opngreduc.c gifread/gifread.c pngxtern/*.c pnmio/*.c minitiff/*.c libpng/*.c zlib/*.c \
  -o "$here/optipng.mjs" -sMODULARIZE=1 -sEXPORT_ES6=1 -sENVIRONMENT=web,worker \
  -sUSE_ES6_IMPORT_META=0 -sALLOW_MEMORY_GROWTH=1 -sEXPORTED_FUNCTIONS=_malloc,_free
chmod 644 "$here/optipng.wasm"

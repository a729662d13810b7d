#!/bin/bash
# Builds the codec module from Debian's sources: build.sh [work folder]. The README tells what it needs.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
work=${1:-/tmp/codec}
jobs=${JOBS:-4}
mkdir -p "$work/dl" "$work/src" "$work/lib" "$here/built"

# --- sources, with Debian's fixes -----------------------------------------------------------------------------------
cd "$work/src"
for name in zlib xz-utils libpng1.6 libjpeg-turbo freetype ffmpeg jxrlib; do
  [ -d $name ] && continue
  (cd ../dl && { ls ${name}_*.orig.tar.* >/dev/null 2>&1 || apt-get source --download-only $name || true; })
  if ls ../dl/${name}_*.debian.tar.* >/dev/null 2>&1; then
    dpkg-source --no-check -x ../dl/${name}_*.dsc $name
  else # Debian's server lacks the packaging half of jxrlib
    mkdir $name && tar xf ../dl/${name}_*.orig.tar.* -C $name --strip-components=1
  fi
done

# --- licences: the makers' own files, which the game's release hands on ---------------------------------------------
{
  cat <<'text'
Movies' data, pictures, fonts and videos are read by the libraries named here. This software is based in part on the work of
the Independent JPEG Group. Portions of this software are copyright © 2022 The FreeType Project (www.freetype.org). All
rights reserved. It uses FFmpeg's libavcodec under the GNU Lesser General Public License 2.1, which lets everybody exchange
that: whoever publishes this software offers the sources for it.

The versions are Debian's:
text
  (cd "$work/dl" && ls *.dsc | sed 's/^/  /; s/\.dsc$//')
  cd "$work/src"
  ln -sfn "$(dirname "$(readlink -f "$(command -v emcc)")")/system/lib/libc/musl" musl
  for file in zlib/LICENSE xz-utils/COPYING libpng1.6/LICENSE libjpeg-turbo/{LICENSE.md,README.ijg} jxrlib/LICENSE \
    freetype/docs/FTL.TXT ffmpeg/{LICENSE.md,COPYING.LGPLv2.1} musl/COPYRIGHT; do
    printf '\n\n======== %s ========\n\n' "$file"
    tr -d '\r\f' <"$file"
  done
} >"$here/built/licences.txt"

# emcc's optimiser looks for this package.
[ -d "$work/node_modules/acorn" ] || npm install --silent --no-audit --no-fund --prefix "$work" acorn@8
export NODE_PATH=$work/node_modules

# --- libraries ------------------------------------------------------------------------------------------------------
# compile <library> <flags> <files…>
compile() {
  local name=$1 flags=$2 out=$work/lib/$1
  shift 2
  [ -f "$out.a" ] && return
  rm -rf "$out" && mkdir -p "$out"
  echo "$name"
  # Two files of a library may have one name, so objects are named after their paths.
  for file in "$@"; do echo "$file"; done |
    xargs -P "$jobs" -I{} bash -c 'o=${1//\//_}; emcc -O2 -w '"$flags"' -c "$1" -o "'"$out"'/${o//../}.o"' _ {}
  emar rcs "$out.a" "$out"/*.o
}

cd "$work/src/zlib"
compile zlib '-DHAVE_UNISTD_H' adler32.c crc32.c deflate.c infback.c inffast.c inflate.c inftrees.c trees.c zutil.c compress.c

cd "$work/src/libpng1.6"
cp scripts/pnglibconf.h.prebuilt pnglibconf.h
compile png "-I$work/src/zlib" png.c pngerror.c pngget.c pngmem.c pngpread.c pngread.c pngrio.c pngrtran.c pngrutil.c \
  pngset.c pngtrans.c pngwio.c pngwrite.c pngwtran.c pngwutil.c

cd "$work/src/xz-utils/src/liblzma"
compile lzma "-DSIZEOF_SIZE_T=4 -DHAVE_STDBOOL_H -DHAVE_STDINT_H -DHAVE_INTTYPES_H -DHAVE_LIMITS_H -DHAVE_STRING_H \
  -DHAVE_ENCODERS -DHAVE_DECODERS -DHAVE_ENCODER_LZMA1 -DHAVE_DECODER_LZMA1 -DHAVE_MF_BT4 -DTUKLIB_SYMBOL_PREFIX=lzma_ \
  -Iapi -Icommon -Icheck -Ilz -Ilzma -Irangecoder -I../common" \
  common/{common,alone_decoder,alone_encoder}.c lz/{lz_decoder,lz_encoder,lz_encoder_mf}.c rangecoder/price_table.c \
  lzma/{lzma_decoder,lzma_encoder,lzma_encoder_presets,lzma_encoder_optimum_fast,lzma_encoder_optimum_normal,fastpos_table}.c \
  check/crc32_table.c

if [ ! -f "$work/lib/jpeg.a" ]; then
  mkdir -p "$work/lib/jpeg" && cd "$work/lib/jpeg"
  emcmake cmake "$work/src/libjpeg-turbo" -DCMAKE_BUILD_TYPE=Release -DENABLE_SHARED=0 -DWITH_SIMD=0 -DWITH_TURBOJPEG=0 \
    -DSIZE_T=4 -DCMAKE_C_FLAGS=-DSIZEOF_SIZE_T=4 >/dev/null
  make -j"$jobs" jpeg-static >/dev/null && cp libjpeg.a ../jpeg.a
fi

# _ARM_: reads words as halves, since the fallback cannot read them at odd addresses.
cd "$work/src/jxrlib"
compile jxr '-D_ARM_ -D__ANSI__ -DDISABLE_PERF_MEASUREMENT -Icommon/include -Iimage/sys -Iimage/x86 -Ijxrgluelib' \
  image/sys/{adapthuff,image,strcodec,strPredQuant,strTransform}.c \
  image/decode/{decode,postprocess,segdec,strdec,strInvTransform,strPredQuantDec}.c \
  image/encode/{encode,segenc,strenc,strFwdTransform,strPredQuantEnc}.c \
  jxrgluelib/{JXRGlue,JXRGlueJxr,JXRGluePFC,JXRMeta}.c

cd "$work/src/freetype"
compile freetype "-DFT2_BUILD_LIBRARY -I$here/freetype -Iinclude -DFT_CONFIG_MODULES_H=\\<modules.h\\> -DFT_CONFIG_OPTIONS_H=\\<options.h\\>" \
  src/base/{ftsystem,ftinit,ftdebug,ftbase,ftbbox,ftbitmap}.c src/truetype/truetype.c src/sfnt/sfnt.c src/smooth/smooth.c

if [ ! -f "$work/lib/avcodec.a" ]; then
  mkdir -p "$work/lib/ffmpeg" && cd "$work/lib/ffmpeg"
  "$work/src/ffmpeg/configure" --cc=emcc --cxx=em++ --ar=emar --ranlib=emranlib --nm=emnm --enable-cross-compile \
    --target-os=none --arch=x86_32 --disable-all --disable-asm --disable-runtime-cpudetect --disable-pthreads \
    --disable-stripping --disable-debug --enable-avcodec --enable-decoder=vp6,vp6a,vp6f >/dev/null
  make -j"$jobs" libavcodec/libavcodec.a libavutil/libavutil.a >make.log 2>&1
  cp libavcodec/libavcodec.a ../avcodec.a && cp libavutil/libavutil.a ../avutil.a
fi

# --- the module -----------------------------------------------------------------------------------------------------
src=$work/src
cd "$here/src"
em++ -O2 -std=c++17 -fno-exceptions -fno-rtti -Wall -Wextra -Wno-missing-field-initializers -Wno-unused-parameter \
  -I"$src/zlib" -I"$src/xz-utils/src/liblzma/api" -I"$src/libpng1.6" -I"$src/libjpeg-turbo" -I"$work/lib/jpeg" \
  -I"$src/jxrlib/common/include" -I"$src/jxrlib/image/sys" -I"$src/jxrlib/jxrgluelib" -D__ANSI__ -DDISABLE_PERF_MEASUREMENT \
  -I"$src/freetype/include" -I"$src/ffmpeg" -I"$work/lib/ffmpeg" \
  *.cpp "$work"/lib/{png,zlib,lzma,jpeg,jxr,freetype,avcodec,avutil}.a --no-entry -o "$work/codec.js" \
  -s IMPORTED_MEMORY=1 -s INITIAL_MEMORY=4259840 -s MAXIMUM_MEMORY=536870912 -s ALLOW_MEMORY_GROWTH=1 \
  -s TOTAL_STACK=262144 -s ERROR_ON_UNDEFINED_SYMBOLS=0 -s WARN_ON_UNDEFINED_SYMBOLS=0

# The loader is the runtime's own (src/kernel/codec/Instance.ts), so emcc's script is left behind. The fallback is the same
# module as JavaScript.
cp "$work/codec.wasm" "$here/built/codec.wasm"
wasm2js --emscripten -O2 "$work/codec.wasm" -o "$work/fallback.js"
cd "$here/.." # where the project's bundler is, which also minifies
node --input-type=module - "$work/fallback.js" "$here/built/fallback.js" <<'script'
import { readFileSync, writeFileSync } from 'node:fs';
import { minifySync } from 'rolldown/utils';
const [from, to] = process.argv.slice(2);
const source = readFileSync(from, 'utf8').replace('function instantiate(', 'function codecFallback(');
writeFileSync(to, minifySync('fallback.js', source, { module: false, compress: { target: 'es2017' } }).code);
script
ls -l "$here/built"

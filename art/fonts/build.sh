#!/bin/bash
# Makes the fonts in this folder from Debian's packages: build.sh [work folder]. Needs apt-get, dpkg-deb and python3-fonttools.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
work=${1:-/tmp/fonts}
mkdir -p "$work"
cd "$work"
for package in fonts-open-sans fonts-sora fonts-rocknroll fonts-lemonada fonts-play; do
  ls ${package}_*.deb >/dev/null 2>&1 || apt-get download $package
  dpkg-deb -x ${package}_*.deb .
done
/usr/bin/python3 "$here/subset.py" "$work/usr/share/fonts" "$here"

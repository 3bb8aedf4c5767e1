#!/usr/bin/env bash
# Compares what a library exports with a list of what its headers declare.
set -euo pipefail
diff <(nm -D --defined-only --format=posix "$1" | cut -d' ' -f1 | LC_ALL=C sort) \
  <(LC_ALL=C sort "$2") >&2 || {
  echo "< is exported without a declaration, > is declared and missing" >&2
  exit 1
}

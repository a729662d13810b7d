// zlib streams, raw deflate data and LZMA with the 13-byte header of .lzma files.
#include "codec.h"

#include <lzma.h>
#include <string.h>
#include <zlib.h>

enum Packing { ZLIB, DEFLATE, LZMA };

// Room for the output of a decompression. A hint counts only as far as the input makes it likely: the memory it takes
// is never given back to the system.
static uint32_t likelySize(uint32_t length, uint32_t expected) {
  const uint64_t most = (uint64_t)length * 32 + 65536;
  return !expected ? most / 8 : expected < most ? expected : most;
}

static int windowBits(int packing) { return packing == ZLIB ? 15 : -15; }

static int deflateAll(int packing, const uint8_t* input, uint32_t length, Output& out) {
  z_stream z = {};
  if (deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, windowBits(packing), 8, Z_DEFAULT_STRATEGY) != Z_OK) return 1;
  int status = Z_MEM_ERROR;
  if (out.reserve(deflateBound(&z, length))) {
    z.next_in = (Bytef*)input;
    z.avail_in = length;
    z.next_out = out.data;
    z.avail_out = out.room;
    status = deflate(&z, Z_FINISH);
    out.size = z.total_out;
  }
  deflateEnd(&z);
  return status != Z_STREAM_END;
}

static int inflateAll(int packing, const uint8_t* input, uint32_t length, uint32_t expected, Output& out) {
  if (!out.reserve(likelySize(length, expected))) return 1;
  z_stream z = {};
  if (inflateInit2(&z, windowBits(packing)) != Z_OK) return 1;
  z.next_in = (Bytef*)input;
  z.avail_in = length;
  int status;
  do {
    if (out.size == out.room && !out.reserve(out.size / 2 + 64)) {
      status = Z_MEM_ERROR;
      break;
    }
    z.next_out = out.data + out.size;
    z.avail_out = out.room - out.size;
    status = inflate(&z, Z_NO_FLUSH);
    out.size = z.total_out;
  } while (status == Z_OK || (status == Z_BUF_ERROR && z.avail_out == 0));
  inflateEnd(&z);
  return status != Z_STREAM_END;
}

static const uint32_t LZMA_HEADER = 13;

static int packLzma(const uint8_t* input, uint32_t length, Output& out) {
  lzma_options_lzma options;
  if (lzma_lzma_preset(&options, 6)) return 1;
  // A dictionary larger than the data only costs memory, on both sides.
  while (options.dict_size / 2 >= length && options.dict_size > LZMA_DICT_SIZE_MIN) options.dict_size /= 2;
  lzma_stream z = LZMA_STREAM_INIT;
  if (lzma_alone_encoder(&z, &options) != LZMA_OK) return 1;
  z.next_in = input;
  z.avail_in = length;
  lzma_ret status = LZMA_OK;
  while (status == LZMA_OK) {
    if (out.size == out.room && !out.reserve(out.size ? out.size / 2 : length / 2 + 256)) break;
    z.next_out = out.data + out.size;
    z.avail_out = out.room - out.size;
    status = lzma_code(&z, LZMA_FINISH);
    out.size = z.total_out;
  }
  lzma_end(&z);
  if (status != LZMA_STREAM_END) return 1;
  // The encoder leaves the length open; readers that allocate ahead want to know it.
  const uint32_t size[2] = {length, 0};
  memcpy(out.data + 5, size, 8);
  return 0;
}

static int unpackLzma(const uint8_t* input, uint32_t length, uint32_t expected, Output& out) {
  if (length < LZMA_HEADER) return 1;
  uint8_t header[LZMA_HEADER];
  memcpy(header, input, LZMA_HEADER);
  uint32_t dictionary;
  uint64_t size;
  memcpy(&dictionary, header + 1, 4);
  memcpy(&size, header + 5, 8);
  const bool known = size != UINT64_MAX;
  if (known) {
    if (size > UINT32_MAX / 2) return 1;
    // The decoder allocates what the header asks for; more than the output is never looked at.
    if (dictionary > size) dictionary = size;
    memcpy(header + 1, &dictionary, 4);
    expected = size;
  }
  if (!out.reserve(likelySize(length, expected))) return 1;
  lzma_stream z = LZMA_STREAM_INIT;
  if (lzma_alone_decoder(&z, 200 << 20) != LZMA_OK) return 1;
  z.next_in = header;
  z.avail_in = LZMA_HEADER;
  lzma_ret status = LZMA_OK;
  while (status == LZMA_OK) {
    if (z.avail_in == 0 && z.total_in == LZMA_HEADER) {
      z.next_in = input + LZMA_HEADER;
      z.avail_in = length - LZMA_HEADER;
    }
    if (out.size == out.room && !(known && out.size == size) && !out.reserve(out.size / 2 + 64)) break;
    z.next_out = out.data + out.size;
    z.avail_out = out.room - out.size;
    status = lzma_code(&z, z.total_in < LZMA_HEADER ? LZMA_RUN : LZMA_FINISH);
    out.size = z.total_out;
  }
  lzma_end(&z);
  return status != LZMA_STREAM_END;
}

static int deliver(int error, Output& out) {
  if (error)
    out.drop();
  else
    out.finish();
  return error;
}

EXPORT int pack(int packing, const uint8_t* input, uint32_t length) {
  Output out(ARCH);
  return deliver(packing == LZMA ? packLzma(input, length, out) : deflateAll(packing, input, length, out), out);
}

EXPORT int unpack(int packing, const uint8_t* input, uint32_t length, uint32_t expected) {
  Output out(ARCH);
  return deliver(
      packing == LZMA ? unpackLzma(input, length, expected, out) : inflateAll(packing, input, length, expected, out),
      out);
}

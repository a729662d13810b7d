// The first frame of a GIF file.
#include "codec.h"

#include <string.h>

struct Reader {
  const uint8_t* at;
  const uint8_t* end;
  bool has(uint32_t count) const { return (uint32_t)(end - at) >= count; }
  // Past the end everything is 0, which ends every list of blocks.
  uint8_t byte() { return at < end ? *at++ : 0; }
  uint16_t word() {
    const uint8_t low = byte();
    return low | byte() << 8;
  }
  void skip(uint32_t count) { at = has(count) ? at + count : end; }
};

// Codes of growing width out of the file's blocks of up to 255 bytes.
struct Codes {
  Reader& in;
  uint32_t block = 0;
  uint32_t bits = 0;
  uint32_t count = 0;
  int next(uint32_t width) {
    while (count < width) {
      if (block == 0 && (block = in.byte()) == 0) return -1;
      if (!in.has(1)) return -1;
      bits |= in.byte() << count;
      count += 8;
      block--;
    }
    const int code = bits & ((1 << width) - 1);
    bits >>= width;
    count -= width;
    return code;
  }
};

struct Frame {
  uint32_t left, top, width, height;
  bool interlaced;
  int transparent = -1;
  const uint8_t* palette = nullptr;
  uint32_t colors = 0;

  // The row of the frame in which the n-th stored row is shown.
  uint32_t row(uint32_t n) const {
    if (!interlaced) return n;
    static const uint8_t start[] = {0, 4, 2, 1}, step[] = {8, 8, 4, 2};
    for (int pass = 0; pass < 4; pass++) {
      const uint32_t rows = height > start[pass] ? (height - start[pass] + step[pass] - 1) / step[pass] : 0;
      if (n < rows) return start[pass] + n * step[pass];
      n -= rows;
    }
    return 0;
  }
};

static void usePalette(Reader& in, uint8_t flags, Frame& frame) {
  if (!(flags & 0x80)) return;
  frame.colors = 2 << (flags & 7);
  frame.palette = in.at;
  if (!in.has(frame.colors * 3)) frame.colors = 0;
  in.skip((2 << (flags & 7)) * 3);
}

// Goes to the first frame; false when there is none.
static bool findFrame(Reader& in, Frame& frame) {
  for (;;) {
    const uint8_t kind = in.byte();
    if (kind == 0x2C) {
      frame.left = in.word();
      frame.top = in.word();
      frame.width = in.word();
      frame.height = in.word();
      const uint8_t flags = in.byte();
      frame.interlaced = flags & 0x40;
      usePalette(in, flags, frame);
      return frame.width && frame.height && in.has(1);
    }
    if (kind != 0x21) return false;
    const bool control = in.byte() == 0xF9;
    if (control && in.has(5) && in.at[0] == 4 && in.at[1] & 1) frame.transparent = in.at[4];
    while (const uint8_t size = in.byte()) in.skip(size);
  }
}

bool decodeGif(const uint8_t* file, uint32_t length, Image& image, bool headOnly) {
  Reader in = {file, file + length};
  Frame frame;
  in.skip(6);
  image.width = in.word();
  image.height = in.word();
  const uint8_t flags = in.byte();
  in.skip(2);
  usePalette(in, flags, frame);
  if (!findFrame(in, frame)) return false;
  // Some writers leave the screen's size at 0 or smaller than the frame.
  if (image.width < frame.left + frame.width) image.width = frame.left + frame.width;
  if (image.height < frame.top + frame.height) image.height = frame.top + frame.height;
  if (headOnly) return true;
  if (frame.colors == 0 || !image.allocate()) return false;
  memset(image.pixels, 0, image.width * image.height * 4);

  // A code stands for a string: its last color and the code of what comes before.
  uint16_t before[4096];
  uint8_t last[4096], first[4096], string[4096];
  const uint32_t rootWidth = in.byte();
  if (rootWidth < 1 || rootWidth > 8) return false;
  const int clear = 1 << rootWidth;
  for (int i = 0; i < clear; i++) first[i] = last[i] = i;
  Codes codes = {in};
  uint32_t width = rootWidth + 1;
  int known = clear + 2, previous = -1;
  uint32_t x = 0, y = 0;
  uint8_t* row = image.pixels + ((frame.top + frame.row(0)) * image.width + frame.left) * 4;
  while (y < frame.height) {
    const int code = codes.next(width);
    if (code < 0 || code == clear + 1) return false;  // the data ends before the picture does
    if (code == clear) {
      width = rootWidth + 1;
      known = clear + 2;
      previous = -1;
      continue;
    }
    if (code > known || (code == known && previous < 0) || (code > clear && previous < 0)) return false;
    if (previous >= 0 && known < 4096) {
      before[known] = previous;
      first[known] = first[previous];
      last[known] = first[code == known ? previous : code];
      if (++known == 1 << width && width < 12) width++;
    } else if (code >= known) {
      return false;
    }
    int size = 0;
    int part = code;
    for (; part > clear; part = before[part]) string[size++] = last[part];
    string[size++] = part;
    while (size-- && y < frame.height) {
      const uint32_t color = string[size];
      if ((int)color != frame.transparent && color < frame.colors) {
        memcpy(row + x * 4, frame.palette + color * 3, 3);
        row[x * 4 + 3] = 255;
      }
      if (++x == frame.width) {
        x = 0;
        if (++y < frame.height) row = image.pixels + ((frame.top + frame.row(y)) * image.width + frame.left) * 4;
      }
    }
    previous = code;
  }
  return true;
}

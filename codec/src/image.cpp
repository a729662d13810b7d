#include "codec.h"

#include <string.h>

bool Image::allocate() {
  // 64 million pixels: more than any texture holds, and little enough for a phone to refuse politely.
  if (width == 0 || height == 0 || (uint64_t)width * height > 1 << 26) return false;
  pixels = getBuffer(width * height * 4, IMAGE);
  return pixels;
}

void Image::drop() {
  freeBuffer(pixels);
  pixels = nullptr;
}

static bool read(const uint8_t* file, uint32_t length, Image& image, bool headOnly) {
  struct Format {
    uint8_t size;
    const char* start;
    bool (*decode)(const uint8_t*, uint32_t, Image&, bool);
  };
  static const Format formats[] = {
      {8, "\x89PNG\r\n\x1A\n", decodePng},
      {2, "\xFF\xD8", decodeJpeg},
      {4, "\xFF\xD9\xFF\xD8", decodeJpeg},
      {4, "GIF8", decodeGif},
      {3, "II\xBC", decodeJpegXr},
  };
  for (const Format& format : formats)
    if (length >= format.size && !memcmp(file, format.start, format.size))
      return format.decode(file, length, image, headOnly);
  return false;
}

EXPORT int decode(const uint8_t* file, uint32_t length) {
  Image image;
  if (!read(file, length, image, false)) {
    image.drop();
    return 0;
  }
  results[0] = (uintptr_t)image.pixels;
  results[1] = image.width * image.height * 4;
  results[2] = image.width;
  results[3] = image.height;
  return 1;
}

EXPORT int decodeHead(const uint8_t* file, uint32_t length) {
  Image image;
  const bool ok = read(file, length, image, true) && image.width && image.height;
  results[0] = ok ? image.width : 0;
  results[1] = ok ? image.height : 0;
  return ok;
}

EXPORT void imageAlphaJoin(uint8_t* image, uint32_t imageSize, const uint8_t* alpha, uint32_t alphaSize) {
  const uint32_t pixels = imageSize / 4 < alphaSize ? imageSize / 4 : alphaSize;
  for (uint32_t i = 0; i < pixels; i++) image[i * 4 + 3] = alpha[i];
}

void unmultiply(uint8_t* to, const uint8_t* from, uint32_t pixels) {
  for (; pixels--; to += 4, from += 4) {
    const uint32_t alpha = from[3];
    for (int i = 0; i < 3; i++) {
      const uint32_t color = alpha ? (from[i] * 255 + alpha / 2) / alpha : 0;
      to[i] = color < 255 ? color : 255;
    }
    to[3] = alpha;
  }
}

enum ImageFormat { PNG, JPEG, JPEG_XR };

EXPORT int encode(int format, const uint8_t* pixels, uint32_t length, uint32_t width, uint32_t height, int level) {
  Image image;
  image.width = width;
  image.height = height;
  if ((uint64_t)width * height * 4 != length || !image.allocate()) return 0;
  unmultiply(image.pixels, pixels, width * height);
  Output out(IMAGE);
  const bool ok = format == PNG    ? encodePng(image, out)
                  : format == JPEG ? encodeJpeg(image, level, out)
                                   : encodeJpegXr(image, level, out);
  image.drop();
  if (ok)
    out.finish();
  else
    out.drop();
  return ok;
}

// What the files of the codec module share. The runtime's side of each exported function is src/kernel/codec/.
#pragma once
#include <emscripten.h>
#include <stddef.h>
#include <stdint.h>

#define EXPORT extern "C" EMSCRIPTEN_KEEPALIVE

enum Owner : uint32_t { TMP = 1, FONT = 2, VIDEO = 3, ARCH = 4, IMAGE = 5 };

// Blocks that the runtime sees. An operation hands its output over in one, and the caller frees it.
EXPORT uint8_t* getBuffer(uint32_t size, uint32_t owner);
EXPORT void freeBuffer(uint8_t* address);
uint8_t* resizeBuffer(uint8_t* address, uint32_t size);  // nullptr: no memory, and the old block stays
uint32_t bufferSize(const uint8_t* address);             // 0 when no live block begins there

// Further results of a call, beside its return value.
extern uint32_t results[24];

// A line for the runtime's log.
void report(const char* where, const char* text);

// A block that grows while output is written into it.
struct Output {
  uint8_t* data = nullptr;
  uint32_t size = 0;
  uint32_t room = 0;
  Owner owner;
  explicit Output(Owner owner) : owner(owner) {}
  bool reserve(uint32_t more);
  bool write(const void* bytes, uint32_t length);
  void drop();
  void finish();  // hands the block over through results[0] and results[1]
};

struct Image {
  uint8_t* pixels = nullptr;  // RGBA, not premultiplied
  uint32_t width = 0;
  uint32_t height = 0;
  bool allocate();  // pixels for width × height, false when that is no sensible size or memory is short
  void drop();
};

// With `headOnly` only the size is read.
bool decodePng(const uint8_t* file, uint32_t length, Image& image, bool headOnly);
bool decodeJpeg(const uint8_t* file, uint32_t length, Image& image, bool headOnly);
bool decodeGif(const uint8_t* file, uint32_t length, Image& image, bool headOnly);
bool decodeJpegXr(const uint8_t* file, uint32_t length, Image& image, bool headOnly);

// Divides the colors by alpha: bitmaps store them multiplied, files do not.
void unmultiply(uint8_t* to, const uint8_t* from, uint32_t pixels);

// These take pixels that are not premultiplied.
bool encodePng(const Image& image, Output& out);
bool encodeJpeg(const Image& image, int quality, Output& out);
bool encodeJpegXr(const Image& image, int quantization, Output& out);

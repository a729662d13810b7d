// JPEG XR. Its library trusts the data it reads, so the loader runs it in an instance of the module of its own, whose
// memory is set back before each call. That also frees whatever is left behind here.
#include "codec.h"

#include <string.h>

extern "C" {
#include <JXRGlue.h>
}

// The size stands in the file's directory, which is built like a TIFF file's. So does where the picture's data lies:
// the library would go on with nothing when the file ends early.
static bool readHead(const uint8_t* file, uint32_t length, Image& image) {
  uint32_t at;
  if (length < 10) return false;
  memcpy(&at, file + 4, 4);
  if (at > length - 2) return false;
  const uint32_t entries = file[at] | file[at + 1] << 8;
  if ((length - at - 2) / 12 < entries) return false;
  const uint8_t* entry = file + at + 2;
  uint32_t offset = 0, size = 0;
  for (uint32_t i = 0; i < entries; i++, entry += 12) {
    const uint16_t tag = entry[0] | entry[1] << 8;
    const uint8_t bytes = entry[2] == 1 ? 1 : entry[2] == 3 ? 2 : 4;
    uint32_t value = 0;
    memcpy(&value, entry + 8, bytes);
    if (tag == 0xBC80) image.width = value;
    if (tag == 0xBC81) image.height = value;
    if (tag == 0xBCC0) offset = value;
    if (tag == 0xBCC1) size = value;
    // Alpha's offset and size. Some writers store where it ends in place of the size.
    if ((tag == 0xBCC2 || tag == 0xBCC3) && value > length) return false;
  }
  return image.width && image.height && offset <= length && size <= length - offset;
}

static bool is(const PKPixelFormatGUID& a, const PKPixelFormatGUID& b) { return !memcmp(&a, &b, sizeof a); }

static bool convert(PKImageDecode* decoder, Image& image) {
  // What the library can turn its many formats into, best first.
  static const struct {
    const PKPixelFormatGUID& format;
    uint32_t bytes;
  } targets[] = {{GUID_PKPixelFormat32bppRGBA, 4},
                 {GUID_PKPixelFormat32bppPRGBA, 4},
                 {GUID_PKPixelFormat24bppRGB, 3},
                 {GUID_PKPixelFormat8bppGray, 1}};
  PKPixelFormatGUID source;
  if (decoder->GetPixelFormat(decoder, &source) < 0) return false;
  PKPixelInfo info = {};
  info.pGUIDPixFmt = &source;
  if (PixelFormatLookup(&info, LOOKUP_FORWARD) < 0) return false;
  decoder->WMP.wmiSCP.uAlphaMode = info.grBit & PK_pixfmtHasAlpha ? 2 : 0;
  const PKRect all = {0, 0, (I32)image.width, (I32)image.height};
  for (const auto& target : targets) {
    PKFormatConverter* converter = nullptr;
    if (PKCodecFactory_CreateFormatConverter(&converter) < 0) return false;
    if (converter->Initialize(converter, decoder, nullptr, target.format) < 0) continue;
    const uint32_t stored = (info.cbitUnit + 7) / 8;
    const uint32_t stride = (stored > target.bytes ? stored : target.bytes) * image.width;
    void* rows = nullptr;
    // The library writes whole blocks of 16 rows.
    if ((uint64_t)stride * (image.height + 16) > INT32_MAX) return false;
    if (PKAllocAligned(&rows, stride * (image.height + 16), 128) < 0) return false;
    if (converter->Copy(converter, &all, (U8*)rows, stride) < 0 || !image.allocate()) return false;
    for (uint32_t y = 0; y < image.height; y++) {
      const uint8_t* from = (uint8_t*)rows + y * stride;
      uint8_t* to = image.pixels + y * image.width * 4;
      if (target.bytes == 4) {
        memcpy(to, from, image.width * 4);
        if (is(target.format, GUID_PKPixelFormat32bppPRGBA)) unmultiply(to, to, image.width);
        continue;
      }
      for (uint32_t x = 0; x < image.width; x++, from += target.bytes, to += 4) {
        to[0] = from[0];
        to[1] = from[target.bytes / 2];
        to[2] = from[target.bytes - 1];
        to[3] = 255;
      }
    }
    return true;
  }
  report("JPEG XR", "no way to turn its pixel format into RGBA");
  return false;
}

bool decodeJpegXr(const uint8_t* file, uint32_t length, Image& image, bool headOnly) {
  if (!readHead(file, length, image)) return false;
  if (headOnly) return true;
  WMPStream* stream = nullptr;
  PKImageDecode* decoder = nullptr;
  I32 width, height;
  if (CreateWS_Memory(&stream, (void*)file, length) < 0 || PKImageDecode_Create_WMP(&decoder) < 0) return false;
  if (decoder->Initialize(decoder, stream) < 0 || decoder->GetSize(decoder, &width, &height) < 0) return false;
  image.width = width;
  image.height = height;
  return width > 0 && height > 0 && (uint64_t)width * height <= 1 << 26 && convert(decoder, image);
}

bool encodeJpegXr(const Image& image, int quantization, Output& out) {
  const uint8_t step = quantization < 1 ? 1 : quantization > 100 ? 100 : quantization;
  CWMIStrCodecParam options = {};
  options.cfColorFormat = YUV_444;
  options.bdBitDepth = BD_LONG;
  options.bfBitstreamFormat = FREQUENCY;
  options.bProgressiveMode = TRUE;
  options.olOverlap = step == 1 ? OL_NONE : OL_ONE;
  options.sbSubband = SB_ALL;
  options.uAlphaMode = 2;
  options.uiDefaultQPIndex = options.uiDefaultQPIndexU = options.uiDefaultQPIndexV = step;
  options.uiDefaultQPIndexYHP = options.uiDefaultQPIndexUHP = options.uiDefaultQPIndexVHP = step;
  options.uiDefaultQPIndexAlpha = step;
  // Lossless noise grows a little.
  if (!out.reserve(image.width * image.height * 6 + 65536)) return false;
  WMPStream* stream = nullptr;
  PKImageEncode* encoder = nullptr;
  if (CreateWS_Memory(&stream, out.data, out.room) < 0 || PKImageEncode_Create_WMP(&encoder) < 0) return false;
  if (encoder->Initialize(encoder, stream, &options, sizeof options) < 0 ||
      encoder->SetPixelFormat(encoder, GUID_PKPixelFormat32bppRGBA) < 0 ||
      encoder->SetSize(encoder, image.width, image.height) < 0 || encoder->SetResolution(encoder, 96, 96) < 0 ||
      encoder->WritePixels(encoder, image.height, image.pixels, image.width * 4) < 0)
    return false;
  // The directory at the start is written last, so the stream's position is not the end.
  out.size = encoder->WMP.nOffAlpha + encoder->WMP.nCbAlpha;
  return true;
}

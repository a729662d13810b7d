// VP6 video, frame by frame or out of an FLV file.
#include "codec.h"

#include <string.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/log.h>
}

enum Status {
  OK = 0,
  UNKNOWN_ERROR = -1,
  PARSE_FILE_ERROR = -2,
  PUSH_FRAME_ERROR = -3,
  DECODE_FRAME_ERROR = -4,
  GET_FRAME_ERROR = -5
};

struct Video {
  // What the runtime reads; the order is that of its fields.
  int32_t codec, width, height, keyFrame;
  double fps;

  AVCodecContext* context;
  AVFrame* frame;
  const uint8_t* pushed;
  uint32_t pushedSize;
  const uint8_t* file;
  uint32_t fileSize;
  uint32_t next;  // where the file's next tag begins
};

EXPORT Video* videoNew() { return (Video*)av_mallocz(sizeof(Video)); }

EXPORT void videoDelete(Video* video) {
  if (!video) return;
  avcodec_free_context(&video->context);
  av_frame_free(&video->frame);
  av_free(video);
}

EXPORT int videoInit(Video* video, int codec) {
  av_log_set_level(AV_LOG_QUIET);
  if (!video || video->context || (codec != 4 && codec != 5)) return UNKNOWN_ERROR;
  const AVCodec* decoder = avcodec_find_decoder(codec == 4 ? AV_CODEC_ID_VP6F : AV_CODEC_ID_VP6A);
  video->context = avcodec_alloc_context3(decoder);
  video->frame = av_frame_alloc();
  if (!video->context || !video->frame || avcodec_open2(video->context, decoder, nullptr) < 0) return UNKNOWN_ERROR;
  video->codec = codec;
  return OK;
}

EXPORT int videoPush(Video* video, const uint8_t* frame, uint32_t length) {
  // Frames with alpha begin with three bytes that tell where the alpha picture starts.
  const uint32_t start = video->codec == 5 ? 3 : 0;
  if (!video->context || length <= start + 2) return PUSH_FRAME_ERROR;
  video->pushed = frame;
  video->pushedSize = length;
  video->keyFrame = !(frame[start] & 0x80);
  return OK;
}

EXPORT void videoPop(Video* video) {
  video->pushed = nullptr;
  video->pushedSize = 0;
}

EXPORT int videoDecode(Video* video) {
  if (!video->pushed) return DECODE_FRAME_ERROR;
  AVPacket* packet = av_packet_alloc();
  // A packet of its own, since the decoder may read a little beyond the end.
  int status = packet ? av_new_packet(packet, video->pushedSize) : -1;
  if (status >= 0) {
    memcpy(packet->data, video->pushed, video->pushedSize);
    status = avcodec_send_packet(video->context, packet);
    if (status >= 0) status = avcodec_receive_frame(video->context, video->frame);
  }
  av_packet_free(&packet);
  if (status < 0) return DECODE_FRAME_ERROR;
  video->width = video->frame->width;
  video->height = video->frame->height;
  video->keyFrame = video->frame->key_frame;
  return OK;
}

// Writes luma, both chromas and alpha of each pixel, which the color filters turn into RGBA.
EXPORT int videoReceive(Video* video, uint8_t* target, uint32_t length, uint32_t stride) {
  const AVFrame* frame = video->frame;
  if (!frame || !frame->data[0] || (uint32_t)frame->width * 4 > stride ||
      (uint64_t)stride * (frame->height - 1) + frame->width * 4 > length)
    return GET_FRAME_ERROR;
  for (int y = 0; y < frame->height; y++) {
    const uint8_t* luma = frame->data[0] + y * frame->linesize[0];
    const uint8_t* cb = frame->data[1] + y / 2 * frame->linesize[1];
    const uint8_t* cr = frame->data[2] + y / 2 * frame->linesize[2];
    const uint8_t* alpha = frame->data[3] ? frame->data[3] + y * frame->linesize[3] : nullptr;
    uint8_t* to = target + y * stride;
    for (int x = 0; x < frame->width; x++, to += 4) {
      to[0] = luma[x];
      to[1] = cb[x / 2];
      to[2] = cr[x / 2];
      to[3] = alpha ? alpha[x] : 255;
    }
  }
  return OK;
}

// --- FLV files: a header, then tags, each followed by its size -------------------------------------------------------

static uint32_t be24(const uint8_t* at) { return at[0] << 16 | at[1] << 8 | at[2]; }

struct Tag {
  const uint8_t* data;
  uint32_t size;
  uint32_t timeMs;
};

static const uint32_t TAG_HEADER = 11;

// The next VP6 tag at or behind an offset, which moves behind it. The data begins with the frame itself.
static bool nextTag(const Video* video, uint32_t& at, Tag& tag, int& codec, uint8_t& crop) {
  while (at <= video->fileSize && video->fileSize - at > TAG_HEADER) {
    const uint8_t* head = video->file + at;
    const uint32_t size = be24(head + 1);
    if (size > video->fileSize - at - TAG_HEADER) return false;
    at += TAG_HEADER + size + 4;
    codec = head[TAG_HEADER] & 15;
    if (head[0] != 9 || size < 6 || (codec != 4 && codec != 5)) continue;
    crop = head[TAG_HEADER + 1];
    tag = {head + TAG_HEADER + 2, size - 2, be24(head + 4) | (uint32_t)head[7] << 24};
    return true;
  }
  return false;
}

EXPORT int videoInitFile(Video* video, const uint8_t* file, uint32_t length) {
  if (!video || length < 13 || memcmp(file, "FLV", 3)) return PARSE_FILE_ERROR;
  video->file = file;
  video->fileSize = length;
  video->next = (be24(file + 5) << 8 | file[8]) + 4;

  uint32_t at = video->next, frames = 0;
  int codec, firstCodec = 0;
  uint8_t crop, firstCrop = 0;
  Tag tag, first = {};
  for (; nextTag(video, at, tag, codec, crop); frames++)
    if (!frames) {
      first = tag;
      firstCodec = codec;
      firstCrop = crop;
    }
  if (!frames || videoInit(video, firstCodec) < 0) return PARSE_FILE_ERROR;
  // The decoder cuts the picture by what it finds here.
  video->context->extradata = (uint8_t*)av_mallocz(1 + AV_INPUT_BUFFER_PADDING_SIZE);
  if (!video->context->extradata) return UNKNOWN_ERROR;
  video->context->extradata[0] = firstCrop;
  video->context->extradata_size = 1;
  if (frames > 1 && tag.timeMs > first.timeMs) video->fps = (frames - 1) * 1000.0 / (tag.timeMs - first.timeMs);
  // The first frame tells the size.
  if (videoPush(video, first.data, first.size) < 0 || videoDecode(video) < 0) return PARSE_FILE_ERROR;
  videoPop(video);
  return OK;
}

EXPORT int videoPushNext(Video* video) {
  Tag tag;
  int codec;
  uint8_t crop;
  if (!video->file || !nextTag(video, video->next, tag, codec, crop)) return PUSH_FRAME_ERROR;
  return videoPush(video, tag.data, tag.size);
}

// Blocks with the header that the runtime's memory report walks, newest first.
#include "codec.h"

#include <initializer_list>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

struct Header {
  uint32_t magic;
  Header* older;
  Header* newer;
  uint32_t size;
  uint32_t owner;
  uint32_t unused[3];  // keeps the block behind it aligned as malloc aligns
};
static_assert(sizeof(Header) == 32, "blocks must stay aligned");

static const uint32_t MAGIC = 0xAB2253AB;
static Header* newest;
static uint32_t used;

uint32_t results[24];
EXPORT uint32_t* resultsAddress() { return results; }

static Header* headerOf(const uint8_t* address) {
  if ((uintptr_t)address < sizeof(Header) || (uintptr_t)address % 8) return nullptr;
  Header* header = (Header*)address - 1;
  return header->magic == MAGIC ? header : nullptr;
}

static void link(Header* header) {
  if (header->older) header->older->newer = header;
  (header->newer ? header->newer->older : newest) = header;
}

uint8_t* getBuffer(uint32_t size, uint32_t owner) {
  if (size > UINT32_MAX - sizeof(Header)) return nullptr;
  Header* header = (Header*)malloc(sizeof(Header) + size);
  if (!header) return nullptr;
  *header = {MAGIC, newest, nullptr, size, owner, {}};
  link(header);
  used += size;
  return (uint8_t*)(header + 1);
}

void freeBuffer(uint8_t* address) {
  Header* header = headerOf(address);
  if (!header) return;
  if (header->older) header->older->newer = header->newer;
  (header->newer ? header->newer->older : newest) = header->older;
  used -= header->size;
  header->magic = 0;  // so that freeing it twice does nothing
  free(header);
}

uint8_t* resizeBuffer(uint8_t* address, uint32_t size) {
  Header* header = headerOf(address);
  if (!header || size > UINT32_MAX - sizeof(Header)) return nullptr;
  uint32_t before = header->size;
  header = (Header*)realloc(header, sizeof(Header) + size);
  if (!header) return nullptr;
  used += size - before;
  header->size = size;
  link(header);
  return (uint8_t*)(header + 1);
}

uint32_t bufferSize(const uint8_t* address) {
  Header* header = headerOf(address);
  return header ? header->size : 0;
}

EXPORT uint32_t heapUsageSize() { return used; }
EXPORT Header* heapLastFragment() { return newest; }
EXPORT uint32_t heapLastSize() { return (uintptr_t)sbrk(0); }

bool Output::reserve(uint32_t more) {
  if (more <= room - size) return true;
  if (more > UINT32_MAX / 2 - size) return false;
  uint32_t wanted = size + more;
  // Doubling keeps copies few; when memory is short, what is needed may still fit.
  for (uint32_t next : {wanted < room * 2 ? room * 2 : wanted, wanted}) {
    uint8_t* grown = data ? resizeBuffer(data, next) : getBuffer(next, owner);
    if (!grown) continue;
    data = grown;
    room = next;
    return true;
  }
  return false;
}

bool Output::write(const void* bytes, uint32_t length) {
  if (!reserve(length)) return false;
  memcpy(data + size, bytes, length);
  size += length;
  return true;
}

void Output::drop() {
  freeBuffer(data);
  data = nullptr;
  size = room = 0;
}

void Output::finish() {
  if (!data) data = getBuffer(0, owner);
  if (uint8_t* fitting = resizeBuffer(data, size)) data = fitting;
  results[0] = (uintptr_t)data;
  results[1] = size;
}

extern "C" void hostLog(const char* line);  // the loader's

void report(const char* where, const char* text) {
  char line[200];
  snprintf(line, sizeof line, "%s: %s", where, text);
  hostLog(line);
}

#include "engine/drawing/textures/image_file.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <cstring>
#include <memory>
#include <stdexcept>

namespace vorn {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

[[noreturn]] void FailAsDamaged(std::string_view why) {
  throw std::runtime_error("the image is damaged: " + std::string(why));
}

Surface Owned(SDL_Surface* surface) {
  if (!surface) FailAsDamaged(SDL_GetError());
  return {surface, SDL_FreeSurface};
}

int BigEndianAt(std::string_view bytes, size_t offset, size_t length) {
  if (offset + length > bytes.size()) FailAsDamaged("it is cut short");
  uint32_t number = 0;
  for (const char byte : bytes.substr(offset, length)) {
    number = number << 8 | static_cast<uint8_t>(byte);
  }
  return static_cast<int>(number);
}

ImageHeader HeaderOfPng(std::string_view bytes) {
  return {BigEndianAt(bytes, 16, 4), BigEndianAt(bytes, 20, 4), PixelFormat::kRgba};
}

ImageHeader HeaderOfJpeg(std::string_view bytes) {
  for (size_t segment = 2;; segment += 2 + BigEndianAt(bytes, segment + 2, 2)) {
    while (BigEndianAt(bytes, segment, 2) == 0xffff) ++segment;  // padding
    const int marker = BigEndianAt(bytes, segment, 2);
    if (marker < 0xffc0 || marker > 0xffc2) continue;  // not the start of the frame
    // The decoder would also fill up a file without an end in grey, and call that a success.
    if (bytes.find("\xff\xd9", segment) == bytes.npos) FailAsDamaged("it is cut short");
    return {BigEndianAt(bytes, segment + 7, 2), BigEndianAt(bytes, segment + 5, 2),
            PixelFormat::kRgb};
  }
}

uint8_t* RowFromBottom(const SDL_Surface& surface, int y) {
  return static_cast<uint8_t*>(surface.pixels) + (surface.h - 1 - y) * surface.pitch;
}

SDL_PixelFormatEnum SurfaceFormatOf(const Image& image) {
  return image.format == PixelFormat::kRgb ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32;
}

// Right into the image: a second copy of an atlas would be the most memory that the game needs.
void DecodePng(std::string_view bytes, Image& image) {
  png_image reader{.version = PNG_IMAGE_VERSION};
  const int fromRowToRow = -image.width * image.BytesPerPixel();  // from the bottom up
  if (!png_image_begin_read_from_memory(&reader, bytes.data(), bytes.size())) {
    FailAsDamaged(reader.message);
  }
  reader.format = PNG_FORMAT_RGBA;
  if (!png_image_finish_read(&reader, nullptr, image.bytes.data(), fromRowToRow, nullptr)) {
    FailAsDamaged(reader.message);
  }
}

void DecodeJpeg(std::string_view bytes, Image& image) {
  // Left to the first load, two threads might both do it.
  [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_JPG);
  SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  SDL_Surface* decoded = IMG_LoadJPG_RW(file);
  SDL_RWclose(file);
  Surface surface = Owned(decoded);
  if (surface->format->format != SurfaceFormatOf(image)) {
    surface = Owned(SDL_ConvertSurfaceFormat(surface.get(), SurfaceFormatOf(image), 0));
  }
  if (surface->w != image.width || surface->h != image.height) FailAsDamaged("it has two sizes");
  for (int y = 0; y < image.height; ++y) {
    std::memcpy(image.PixelBytes(0, y), RowFromBottom(*surface, y),
                static_cast<size_t>(image.width) * image.BytesPerPixel());
  }
}

}  // namespace

ImageHeader ReadImageHeader(std::string_view bytes) {
  const bool isPng = bytes.starts_with("\x89PNG");
  if (!isPng && !bytes.starts_with("\xff\xd8")) FailAsDamaged("it is no PNG and no JPEG");
  const ImageHeader header = isPng ? HeaderOfPng(bytes) : HeaderOfJpeg(bytes);
  Image::CheckSize(header.width, header.height);
  return header;
}

Image DecodeImage(std::string_view bytes) {
  // The decoder would take whatever memory a header asks for, so we read the size first.
  const ImageHeader header = ReadImageHeader(bytes);
  Image image(header.width, header.height, header.format);
  image.format == PixelFormat::kRgba ? DecodePng(bytes, image) : DecodeJpeg(bytes, image);
  return image;
}

std::string EncodePng(const Image& image) {
  if (image.format == PixelFormat::kAlpha) return EncodePng(image.As(PixelFormat::kRgba));
  const Surface surface = Owned(
      SDL_CreateRGBSurfaceWithFormat(0, image.width, image.height, 0, SurfaceFormatOf(image)));
  for (int y = 0; y < image.height; ++y) {
    std::memcpy(RowFromBottom(*surface, y), image.PixelBytes(0, y),
                image.width * image.BytesPerPixel());
  }

  std::string bytes;
  SDL_RWops file{};
  file.hidden.unknown.data1 = &bytes;
  file.write = [](SDL_RWops* self, const void* data, size_t size, size_t count) {
    static_cast<std::string*>(self->hidden.unknown.data1)
        ->append(static_cast<const char*>(data), size * count);
    return count;
  };
  if (IMG_SavePNG_RW(surface.get(), &file, 0) != 0) throw std::runtime_error(SDL_GetError());
  return bytes;
}

}  // namespace vorn

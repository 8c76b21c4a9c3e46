/*
 * Draws SVG files with librsvg and cairo, places them on one sheet and gives it as a PNG with an
 * XML description. PackAtlas leads through the steps: Draw for each file, sorting by height,
 * SmallestSheet, Paste, and at last Describe and EncodePng. The sprites carry the state between
 * them: Shelve writes their x and y, which Paste and Describe read. A failure at any step is
 * thrown as a runtime_error, and PackAtlas adds the file's name to those of Draw.
 */
#include "asset_packer/make_assets/atlas_packer.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <memory>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

namespace vorn {
namespace {

constexpr int kLargestSide = 4096;  // [texels]
// Round each sprite, in units, so that the sheet's smaller copies don't mix neighbours.
constexpr int kMarginUnits = 2;

using Texel = std::array<uint8_t, 4>;  // red, green, blue, alpha

// Texels lie row by row from the top and start out clear, so whatever no sprite covers on a sheet
// stays transparent. At expects a position inside the picture.
struct Picture {
  Picture(int columns, int rows) : width(columns), height(rows), texels(columns * rows) {}
  Texel& At(int x, int y) { return texels[y * width + x]; }

  int width, height;
  std::vector<Texel> texels;
};

struct DrawnSprite {
  std::string name;
  Picture picture;
  std::vector<float> border;  // [texels]
  // Where the picture itself begins on the sheet, inside its margin. Each call of Shelve
  // overwrites it.
  int x = 0, y = 0;
};

Picture Render(const std::string& svg, int width, int height) {
  // Loading and drawing share this error. If loading fails there is no handle, drawing is skipped,
  // and the check further down throws the reason.
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, void (*)(void*)> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error),
      g_object_unref);
  std::vector<uint32_t> drawn(width * height);
  if (handle) {
    // The surface has no memory of its own: cairo draws straight into `drawn`, which must outlive
    // it.
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(drawn.data()),
                                            CAIRO_FORMAT_ARGB32, width, height, width * 4);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle all{0, 0, static_cast<double>(width), static_cast<double>(height)};
    rsvg_handle_render_document(handle.get(), cairo, &all, &error);
    // Both are released before `drawn` is read, so that the drawing is complete by then.
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
  }
  if (error) {
    const std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error(message);
  }
  Picture picture(width, height);
  std::ranges::transform(drawn, picture.texels.begin(), [](uint32_t premultiplied) {
    const uint32_t alpha = premultiplied >> 24;
    const auto part = [&](int shift) -> uint8_t {
      // Cairo stores colours multiplied by alpha, while a PNG wants them plain. With alpha 128 a
      // part of 64 becomes (64 * 255 + 64) / 128 = 128; half of alpha is added to round. A clear
      // texel has no colour to win back and would divide by zero.
      return alpha == 0 ? 0 : ((premultiplied >> shift & 0xff) * 255 + alpha / 2) / alpha;
    };
    return Texel{part(16), part(8), part(0), static_cast<uint8_t>(alpha)};
  });
  return picture;
}

// Gives each clear texel the colour of the nearest other, or filtering would darken the edges.
void SpreadColours(Picture& picture) {
  // A search in breadth: it starts from all texels that aren't clear and moves outwards one step
  // at a time, so the first to reach a clear texel is a nearest one. A picture that is wholly
  // clear stays as it is.
  std::vector<bool> coloured(picture.texels.size());
  std::vector<int> reached;
  for (size_t i = 0; i < coloured.size(); ++i) {
    if (picture.texels[i][3] > 0) coloured[i] = true, reached.push_back(i);
  }
  // The list grows during the loop, which is why it is walked by index; adding may move its
  // elements.
  for (size_t next = 0; next < reached.size(); ++next) {
    const int from = reached[next], x = from % picture.width, y = from / picture.width;
    for (const auto& [toX, toY] : {std::pair{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}}) {
      const int to = toY * picture.width + toX;
      // The bounds are tested first, because `to` may lie outside the list or in a neighbouring
      // row.
      if (toX < 0 || toY < 0 || toX >= picture.width || toY >= picture.height || coloured[to])
        continue;
      // Three parts only: alpha stays 0, so the texel remains invisible.
      std::copy_n(picture.texels[from].begin(), 3, picture.texels[to].begin());
      coloured[to] = true;
      reached.push_back(to);
    }
  }
}

DrawnSprite Draw(const SvgFile& file, int texelsPerUnit) {
  pugi::xml_document document;
  if (const auto result = document.load_string(file.text.c_str()); !result) {
    throw std::runtime_error(result.description());
  }
  const pugi::xml_node svg = document.child("svg");
  const float width = svg.attribute("width").as_float() * texelsPerUnit;
  const float height = svg.attribute("height").as_float() * texelsPerUnit;
  // A missing size reads as 0 and is refused here. Written as a negation, the test also refuses a
  // value that is not a number.
  if (!(width >= 1 && height >= 1 && width <= kLargestSide && height <= kLargestSide)) {
    throw std::runtime_error("its <svg> needs a width and a height that fit on a sheet");
  }
  // Without a view box it wouldn't be scaled.
  if (!svg.attribute("viewBox")) {
    // The view box is in units: a width of 24 with 4 texels for a unit is drawn 96 wide from a box
    // of 24.
    document.child("svg").append_attribute("viewBox") =
        fmt::format("0 0 {} {}", width / texelsPerUnit, height / texelsPerUnit).c_str();
  }
  // Saved again from the document, since the original text may lack the view box.
  std::ostringstream text;
  document.save(text);
  DrawnSprite sprite{file.name, Render(text.str(), std::lround(width), std::lround(height))};
  SpreadColours(sprite.picture);
  std::istringstream border(svg.attribute("data-border").value());
  // A border of 12 becomes 48 texels at 4 for a unit. Without the attribute the list stays empty.
  for (float units; border >> units;) sprite.border.push_back(units * texelsPerUnit);
  // Reading stops early at anything that is no number, and then the end isn't reached.
  if (!border.eof()) throw std::runtime_error("its data-border is no list of numbers");
  return sprite;
}

// On shelves, in the given order, each at a whole unit. Gives the height that they take.
int Shelve(std::vector<DrawnSprite>& sprites, int sheetWidth, int texelsPerUnit) {
  const int margin = kMarginUnits * texelsPerUnit;
  // Rounded up to a whole unit, with a margin on both sides: at 4 texels for a unit, 41 texels
  // take 44 + 16 = 60. Whole units keep each sprite on a whole texel when such a sheet is halved
  // twice.
  const auto room = [&](int texels) {
    return (texels + texelsPerUnit - 1) / texelsPerUnit * texelsPerUnit + 2 * margin;
  };
  int x = 0, top = 0, bottom = 0;
  for (DrawnSprite& sprite : sprites) {
    const int width = room(sprite.picture.width);
    // Higher than any sheet may be, so SmallestSheet passes over this width.
    if (width > sheetWidth) return kLargestSide + 1;
    // A new shelf begins below the lowest edge so far. Sorted by height, the first sprite of a
    // shelf is its tallest.
    if (x + width > sheetWidth) x = 0, top = bottom;
    sprite.x = x + margin;
    sprite.y = top + margin;
    x += width;
    bottom = std::max(bottom, top + room(sprite.picture.height));
  }
  return bottom;
}

// As small as the shelves allow, for the game holds all of it while it shows one of its sprites.
Picture SmallestSheet(std::vector<DrawnSprite>& sprites, int texelsPerUnit) {
  // Sides that are multiples of 32 can be halved five times without a remainder.
  constexpr int kEvenlyHalved = 32;
  int bestWidth = 0, bestHeight = 0;
  for (int width = kEvenlyHalved; width <= kLargestSide; width += kEvenlyHalved) {
    const int shelves = Shelve(sprites, width, texelsPerUnit);
    // Rounded up: shelves of 300 texels need a sheet 320 high.
    const int height = (shelves + kEvenlyHalved - 1) / kEvenlyHalved * kEvenlyHalved;
    if (height > kLargestSide) continue;
    // Of two sheets with the same area the narrower one stays, since it was tried first.
    if (bestWidth == 0 || width * height < bestWidth * bestHeight) {
      bestWidth = width, bestHeight = height;
    }
  }
  if (bestWidth == 0) throw std::runtime_error("the sprites don't fit on one sheet");
  // The sprites still have their positions from the last width tried, so they are placed once more
  // for the chosen one.
  Shelve(sprites, bestWidth, texelsPerUnit);
  return {bestWidth, bestHeight};
}

// Its outermost texels fill the margin, so that a plate is crisp up to its edge.
void Paste(DrawnSprite& sprite, int margin, Picture& sheet) {
  Picture& picture = sprite.picture;
  for (int y = -margin; y < picture.height + margin; ++y) {
    for (int x = -margin; x < picture.width + margin; ++x) {
      // Shelve has reserved the margin on each side, so this reaches neither a neighbour's room
      // nor the outside of the sheet.
      sheet.At(sprite.x + x, sprite.y + y) =
          picture.At(std::clamp(x, 0, picture.width - 1), std::clamp(y, 0, picture.height - 1));
    }
  }
}

std::string EncodePng(const Picture& picture) {
  png_image image{.version = PNG_IMAGE_VERSION,
                  .width = static_cast<png_uint_32>(picture.width),
                  .height = static_cast<png_uint_32>(picture.height),
                  .format = PNG_FORMAT_RGBA};
  // An upper bound, so one call is enough. The call puts the real length into `size`, and the
  // string is then cut to it.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.texels.data(), 0,
                                 nullptr)) {
    throw std::runtime_error(image.message);
  }
  bytes.resize(size);
  return bytes;
}

std::string Describe(const std::vector<DrawnSprite>& sprites, const std::string& textureName,
                     int texelsPerUnit) {
  pugi::xml_document document;
  pugi::xml_node atlas = document.append_child("atlas");
  atlas.append_attribute("texture") = textureName.c_str();
  // Lets variants of different sharpness appear equally large: 96 texels * 0.25 and 48 * 0.5 are
  // both 24 units.
  atlas.append_attribute("unitsPerTexel") = 1.0f / texelsPerUnit;
  for (const auto& [name, picture, border, x, y] : sprites) {
    pugi::xml_node entry = atlas.append_child("sprite");
    entry.append_attribute("name") = name.c_str();
    // The rectangle leaves out the margin.
    entry.append_attribute("rect") =
        fmt::format("{} {} {} {}", x, y, picture.width, picture.height).c_str();
    if (border.empty()) continue;
    entry.append_attribute("border") = fmt::format("{}", fmt::join(border, " ")).c_str();
  }
  std::ostringstream text;
  document.save(text, "  ");
  return text.str();
}

}  // namespace

PackedAtlas PackAtlas(const std::vector<SvgFile>& files, const std::string& textureName,
                      int texelsPerUnit) {
  // With no sprites the search would settle on a sheet of height 0.
  if (files.empty()) throw std::runtime_error("there is nothing to pack");
  std::vector<DrawnSprite> sprites;
  for (const SvgFile& file : files) {
    try {
      sprites.push_back(Draw(file, texelsPerUnit));
    } catch (const std::runtime_error& error) {
      throw std::runtime_error(fmt::format("{}.svg: {}", file.name, error.what()));
    }
  }
  // Tallest first wastes little room on the shelves. Being stable, the sort keeps sprites of one
  // height in the given order, so the same input gives the same sheet.
  std::ranges::stable_sort(sprites, std::greater(),
                           [](const DrawnSprite& sprite) { return sprite.picture.height; });
  Picture sheet = SmallestSheet(sprites, texelsPerUnit);
  for (DrawnSprite& sprite : sprites) Paste(sprite, kMarginUnits * texelsPerUnit, sheet);
  return {Describe(sprites, textureName, texelsPerUnit), EncodePng(sheet)};
}

}  // namespace vorn

/*
 * Measures and crops player names in UTF-16 units, so that a name cropped here also passes the
 * upper limit of the length check.
 */
#include "model/profile/player_name.h"

#include "foundation/text/split.h"
#include "foundation/text/utf8.h"
#include "records/config/game.h"

namespace vorn {
namespace {

// Like the servers, in UTF-16 units.
uint32_t Length(std::string_view text) {
  uint32_t units = 0;
  ForEachUtf16Unit(text, [&units](char16_t) {
    ++units;
    return true;
  });
  return units;
}

}  // namespace

bool HasValidNameLength(const config::Globals& globals, std::string_view name) {
  return Length(Trim(name)) >= globals.minPlayerName && Length(name) <= globals.maxPlayerName;
}

std::string_view CropName(const config::Globals& globals, std::string_view name) {
  name = Trim(name);
  size_t end = 0;
  for (uint32_t units = 0; end < name.size();) {
    size_t next = end;
    units += NextCodePoint(name, next) < 0x10000 ? 1 : 2;
    // Stops before the code point that would pass the limit, so no surrogate pair is split: with
    // one unit left, an emoji is dropped whole.
    if (units > globals.maxPlayerName) break;
    end = next;
  }
  return name.substr(0, end);
}

}  // namespace vorn

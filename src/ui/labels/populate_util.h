// Fills a label or a sprite in one line. One that the template has left out is passed over.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class Label;
class Sprite;

namespace PopulateUtil {

void Populate(Label* label, std::string text);
void Populate(Label* label, const langconfig::Translation* translation);
void Populate(Label* label, int64_t number);  // "1,234,567"
void Populate(Label* label, TimeSpan span);   // "1h 5m"; nothing for a negative one
void Tran(Label* label, std::string_view key, std::optional<std::string_view> fallback = {});
void PopulateAlliance(Label* label, std::string_view roleId, int32_t castleLevel);

// These also hide it when there is nothing to show.
void Activate(Label* label, std::string text);
void Activate(Sprite* sprite, std::string assetId);

// For what is dear to make, or can be made only where the template shows it.
void Populate(Label* label, std::invocable auto makeText) {
  if (label) Populate(label, makeText());
}
void Activate(Sprite* sprite, std::invocable auto makeAssetId) {
  if (sprite) Activate(sprite, makeAssetId());
}

}  // namespace PopulateUtil
}  // namespace vorn

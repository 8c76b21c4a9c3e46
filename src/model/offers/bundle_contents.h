// What an in-app purchase bundle holds, as the player is told it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class PlayerProfile;

struct ItemCounts {
  const config::InAppPurchaseBundleItem* item;
  int32_t quantity;  // of chests, boosters and cores each counts; else the times it is listed
};

// Equal items that follow one another become one entry.
std::vector<ItemCounts> MakeDistinctItems(const config::InAppPurchaseBundle& bundle);

// One line for each entry that can be shown. The text `lineFormatId` places "[prefix]", "[item]"
// and "[postfix]".
std::string AutoGenerateBundleDescription(const PlayerProfile& player,
                                          const config::InAppPurchaseBundle& bundle,
                                          std::string_view lineFormatId);

// What a field for its description says: such a text, or the translation of the key.
std::string DescribeBundle(const PlayerProfile& player, const config::InAppPurchaseBundle& bundle,
                           const std::string& key);

}  // namespace vorn

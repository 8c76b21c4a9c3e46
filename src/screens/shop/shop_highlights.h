// The offers that the shop's front page features, each as what there is to show of it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "foundation/time/date_time.h"
#include "screens/shared/portraits/portrait.h"
#include "screens/shop/offers/offer.h"

namespace vorn {

struct ShopHighlightObject {
  bool IsCrystal() const {
    return std::holds_alternative<const config::ShopHighlightedItem*>(source);
  }

  std::variant<Offer, const config::ShopHighlightedItem*> source;

  // In the player's language; each may be empty.
  std::string name = {}, description = {}, purchasesRemaining = {};
  Portrait picture = {};
  const config::FactionConfig* faction = nullptr;  // of its look; null: the user's
  int32_t stars = 0;
  std::optional<DateTime> endTime = {};
  int32_t secondsInterval = 0;  // for which it is shown; 0 leaves that to the carousel
};

// What is offered for money, and the crystals that are featured for the user's faction.
std::vector<ShopHighlightObject> CollectShopHighlights();

}  // namespace vorn

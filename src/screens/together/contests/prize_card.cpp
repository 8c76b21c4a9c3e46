/*
 * Fills one card with a group of places that earn the same, written as a range, and a grid of
 * their rewards.
 */
#include "screens/together/contests/prize_card.h"

#include <string>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "screens/shop/rewards/reward_info.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void PrizeCard::Show(const RewardBucket<int32_t>& bucket) {
  // The group must hold at least one place, in rising order. Places 4, 5 and 6 become the ordinals
  // of 4 and 6 with a dash between, and a single place stands alone.
  std::string places = AddOrdinalLoc(bucket.items.front());
  if (bucket.items.size() > 1) places += " – " + AddOrdinalLoc(bucket.items.back());
  places_->SetText(Lang::Tran("pt-places", {{"places", places}}, "[places]"));
  prizes_->Populate(bucket.rewards, [](RewardInfo& cell, const config::BaseReward* reward) {
    cell.Setup(reward, 1);
  });
}

void PrizeCard::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("places", places_);
  settings.Require("prizes", prizes_);
}

REGISTER_COMPONENT(PrizeCard);

}  // namespace vorn

/*
 * Decides which ranks a leaderboard tier covers and shows the tier's heading. The test for a rank
 * is a free function, so panels can use it without a header at hand. The header itself doesn't
 * compare ranks: its caller tells it whether the tier is the user's own, and it switches between
 * two optional looks accordingly.
 */
#include "screens/together/events/points_event_tier_header.h"

#include "config/operations/live_records.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"

namespace vorn {
namespace {

// Without ranks it is for all others.
std::string TitleOf(const liveconfig::PointsEventLeaderboardTier& tier) {
  // This has to come first, since the lines below read the ranks.
  if (!tier.ranks) return Lang::Tran("points-event-leaderboard-no-tier", "No Rank");
  // A tier of a single rank gets the singular title. One from 2 to 10 reads "Ranks 2 - 10" in the
  // fallback text.
  if (tier.ranks->min == tier.ranks->max) {
    return Lang::Tran("leaderboard-rank-title", {{"num", GetTranslation(*tier.ranks)}},
                      "Rank [num]");
  }
  return Lang::Tran(
      "leaderboard-ranks-title",
      {{"min", AddCommasToNumber(tier.ranks->min)}, {"max", AddCommasToNumber(tier.ranks->max)}},
      "Ranks [min] - [max]");
}

}  // namespace

// Both ends belong to the tier: 2 to 10 holds 2 and 10, but not 11. A tier without ranks matches
// no rank at all, so callers have to handle it themselves.
bool IsInTier(const liveconfig::PointsEventLeaderboardTier& tier, int32_t rank) {
  return tier.ranks && tier.ranks->min <= rank && rank <= tier.ranks->max;
}

void PointsEventTierLeaderboardHeader::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("titleLabel", titleLabel_);
  settings.Add("myTier", myTier_);
  settings.Add("otherTier", otherTier_);
}

void PointsEventTierLeaderboardHeader::Populate(const liveconfig::PointsEventLeaderboardTier& tier,
                                                bool isMyTier) {
  titleLabel_->SetText(TitleOf(tier));
  SceneObjectUtils::SetActiveIfExists(myTier_, isMyTier);
  SceneObjectUtils::SetActiveIfExists(otherTier_, !isMyTier);
}

REGISTER_COMPONENT(PointsEventTierLeaderboardHeader);

}  // namespace vorn

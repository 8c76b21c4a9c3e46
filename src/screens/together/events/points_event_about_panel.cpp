// What there is to win in an event, for whoever hasn't taken part yet: ui/together/events/upcoming.

#include "config/entities/factions.h"
#include "config/entities/levels.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_faction.h"
#include "records/config/reward.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/together/events/points_event_panel.h"
#include "session/session.h"

namespace vorn {
namespace {

// Takes the first reward of the first milestone. Null comes back when there is no milestone, when
// the milestone lists no reward, when the id is unknown or when its record holds no reward. Both
// lists are checked before they are indexed.
const config::BaseReward* GetTopReward(const liveconfig::PointsEvent& event) {
  if (event.totaliserRewards.empty() || event.totaliserRewards[0].eventRewardIds.empty()) {
    return nullptr;
  }
  const auto* reward = Data().GetEventRewardById(event.totaliserRewards[0].eventRewardIds[0]);
  return reward ? reward->reward.get() : nullptr;
}

// Whether it is over, and the user never came that far.
bool IsMissed(const liveconfig::PointsEvent& event) {
  // For as long as the event isn't finished for the user nothing is missed, however few points he
  // has.
  if (!Online().Context().PointsEvents().IsEventFinishedForUser(&event)) return false;
  // An event without milestones counts as missed as soon as it is over. Otherwise the first
  // milestone decides: if it needs 500 points, 499 are a miss and 500 are not.
  return event.totaliserRewards.empty() ||
         User().EventPoints().PointsIn(event.id) < event.totaliserRewards[0].eventPointsRequired;
}

class PointsEventAboutPanel : public PointsEventPanel {
 public:
  void SetEvent(const liveconfig::PointsEvent& event) override {
    PointsEventPanel::SetEvent(event);
    // The container is hidden and the portrait inside it is left untouched, so nothing is looked
    // up for a missed event.
    if (IsMissed(event)) return topPrizeContainer_->SetActive(false);
    // A troop named by the event goes before the milestone's reward. Each of the two calls fills
    // the portrait and tells whether it had something to show, which decides whether the container
    // is seen. If the named troop can't be found, the container is hidden; the milestone's reward
    // doesn't step in.
    topPrizeContainer_->SetActive(event.displayRewardTroopOverride.empty()
                                      ? ShowReward(GetTopReward(event))
                                      : ShowTroop(event.displayRewardTroopOverride));
  }

  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Require("topPrizeContainer", topPrizeContainer_);
    settings.Require("topPrize", topPrize_);
  }

 private:
  bool ShowReward(const config::BaseReward* reward) {
    if (reward) topPrize_->SetTemplate(*reward);
    return reward;
  }

  // As the user's faction has it.
  bool ShowTroop(const std::string& upgradePathId) {
    // The event names one upgrade path for everybody. It is first exchanged for the equivalent in
    // the user's faction, and the troop shown is level 1 of that path.
    const auto* line = GetEquivalentUpgradePathForFaction(
        Data().GetTroopUpgradePathById(upgradePathId), User().Faction().Faction());
    const config::TroopTemplate* troop = GetTroopLevel(Data(), line, 1);
    if (troop) topPrize_->SetTemplate(*troop);
    return troop;
  }

  Handle<SceneObject> topPrizeContainer_;
  Handle<PortraitPanelSymbol> topPrize_;
};

REGISTER_COMPONENT(PointsEventAboutPanel);

}  // namespace
}  // namespace vorn

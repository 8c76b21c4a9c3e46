// How an event has ended for the player: ui/together/events/finished.

#include <string>
#include <vector>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "records/config/reward.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_event_tier_header.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// Gathers what the tier holding this rank earns. With tiers for ranks 1 to 1 and 2 to 10, rank 7
// gives the rewards of the second. The list is empty without a leaderboard or a matching tier, and
// ids that lead to no reward are passed over. The pointers refer to the config's own records, not
// to copies.
std::vector<const config::BaseReward*> ListPrizes(const liveconfig::PointsEvent& event,
                                                  int32_t rank) {
  std::vector<const config::BaseReward*> prizes;
  if (!event.leaderboard) return prizes;
  const auto* tier =
      Find(event.leaderboard->tiers, [rank](const auto& each) { return IsInTier(each, rank); });
  if (!tier) return prizes;
  for (const std::string& id : tier->rewards) {
    const config::EventReward* prize = Data().GetEventRewardById(id);
    if (prize && prize->reward) prizes.push_back(prize->reward.get());
  }
  return prizes;
}

// Shows the result in two steps: at once without a rank, then again when the rank is told. A
// change of the user's points starts both steps anew, while enabling the panel only asks for the
// rank again.
class PointsEventFinishedPanel : public PointsEventPanel {
 public:
  void SetEvent(const liveconfig::PointsEvent& event) override {
    PointsEventPanel::SetEvent(event);
    SceneObjectUtils::SetActiveIfExists(processingIndicator_,
                                        Online().Context().PointsEvents().HasLeaderboard(&event));
    // This has to come before the request. An answer that came at once would otherwise be
    // overwritten by the text without a rank.
    ShowResult(0);
    AskForResult();
  }

  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Add("processingIndicator", processingIndicator_);
    settings.Require("result", result_);
    settings.Require("prizes", prizes_);
  }

 private:
  // The last points are told after the end.
  void OnCreated() override {
    Listen(User().EventPoints().changed, [this](int32_t) {
      ShowResult(0);
      AskForResult();
    });
  }
  void OnEnabled() override { AskForResult(); }

  void AskForResult() {
    // The subscription is kept in a member because the answer is told only while it lasts. Asking
    // again puts a new one in its place. For an event without a leaderboard it is empty and no
    // rank follows.
    onRank_ = AskForRank(GetEvent(), [this](int32_t rank) { ShowResult(rank); });
  }

  void ShowResult(int32_t rank) {
    // An empty text means that the player has no points to show, or that the event has no visual
    // for them. Then no prizes are listed either, even if the alliance has a rank.
    const std::string result = DescribeResult(GetEvent(), rank);
    PopulateUtil::Activate(result_, result);
    const auto prizes = result.empty() ? std::vector<const config::BaseReward*>()
                                       : ListPrizes(GetEvent(), rank);
    prizes_->Object().SetActive(!prizes.empty());
    // Populated with an empty list too, so that rows of an earlier result don't stay in the table.
    prizes_->Populate(prizes, [](CellSlot& slot, const config::BaseReward* prize) {
      slot.Take<RewardPanelSymbol>().Setup(prize, 1);
    });
  }

  Handle<SceneObject> processingIndicator_;  // the prizes by rank are yet to come
  Handle<Label> result_;
  Handle<QVPooledUITable> prizes_;
  Subscription onRank_;
};

REGISTER_COMPONENT(PointsEventFinishedPanel);

}  // namespace
}  // namespace vorn

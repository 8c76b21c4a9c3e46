// What the ranks of an event earn for the members of an alliance: ui/together/events/rank_rewards.

#include <utility>
#include <vector>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "model/events/user_event_points.h"
#include "records/config/reward.h"
#include "records/net/contest.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_event_tier_header.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// One line of the table. Headers and rewards share a flat list, in which a header stands before
// the rewards of its tier.
struct RankRow {
  // An index into the tiers of the event's leaderboard, so the rows are valid only together with
  // the event that they were listed from.
  size_t tier;
  const config::BaseReward* reward = nullptr;  // null: the tier's header
};

// Two tiers with two rewards and one make five rows: header, reward, reward, header, reward. A
// reward that can't be found is logged and left out, but its tier keeps the header even if no
// reward remains.
std::vector<RankRow> ListRankRewards(const liveconfig::PointsEventLeaderboard& board) {
  std::vector<RankRow> rows;
  for (size_t tier = 0; tier < board.tiers.size(); ++tier) {
    rows.push_back({.tier = tier});
    for (const std::string& id : board.tiers[tier].rewards) {
      const config::EventReward* prize = Data().GetEventRewardById(id);
      if (prize && prize->reward) {
        rows.push_back({.tier = tier, .reward = prize->reward.get()});
      } else {
        Logger::WarnCh(LogChannels::LiveEvents, "Skip missing reward", id, "for tier", tier);
      }
    }
  }
  return rows;
}

// Setting an event lists the rows, shows the top reward and draws the table without a rank.
// Enabling the panel asks for the alliance's entry, and the answer draws the same rows again with
// its tier marked.
class PointsEventRankRewardsPanel : public PointsEventPanel {
 public:
  void SetEvent(const liveconfig::PointsEvent& event) override {
    PointsEventPanel::SetEvent(event);
    if (!event.leaderboard) return;
    // The rows have to be listed first, as both calls below read them.
    rows_ = ListRankRewards(*event.leaderboard);
    ShowTopReward();
    Populate(nullptr);
  }

  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Require("table", table_);
    settings.Require("tierHeaderPrefab", tierHeaderPrefab_);
    settings.Require("topReward", topReward_);
    settings.Require("topRewardName", topRewardName_);
    settings.Require("topRewardImage", topRewardImage_);
  }

 private:
  void OnEnabled() override {
    if (!GetEvent().leaderboard) return;
    // Kept in a member that is replaced at each enabling, so the panel holds one request at a
    // time.
    onEntry_ = User().EventPoints().EnsureMyAllianceLeaderboardEntry(
        [this](const model::MyAllianceLeaderboardEntryTO* entry) { Populate(entry); });
  }

  // An event may have a picture of its own for it.
  void ShowTopReward() {
    // Relies on the event having a leaderboard, which SetEvent has checked before it calls this.
    const Portrait image = PortraitOf(GetEvent().leaderboard->topPrizeImage.get());
    LoadPortraitInto(topRewardImage_, image);
    // The reward's own panel is seen only when the event brings no picture for the top prize.
    topReward_->Object().SetActive(!image);
    for (const RankRow& row : rows_) {
      // The first row with a reward stands for the top prize, so the order of the tiers and of
      // their rewards matters. The panel is set up even while hidden, because the name comes from
      // what Setup returns. If no row has a reward, the label keeps its text.
      if (row.reward) return topRewardName_->SetText(topReward_->Setup(row.reward, 1).name);
    }
  }

  // Without an entry the alliance is in the tier of those that have no rank.
  void Populate(const model::MyAllianceLeaderboardEntryTO* entry) {
    // A null entry and an entry with rank 0 are treated alike.
    const int32_t rank = entry ? entry->rank : 0;
    table_->Populate(rows_, [this, rank](CellSlot& slot, const RankRow& row) {
      if (row.reward) {
        slot.Take<RewardPanelSymbol>().Setup(row.reward, 1);
        return;
      }
      const auto& tier = GetEvent().leaderboard->tiers[row.tier];
      // With rank 5 the tier for ranks 4 to 10 is marked as the user's. With rank 0 it is the tier
      // that has no ranks, which IsInTier would never match.
      slot.Take<PointsEventTierLeaderboardHeader>(*tierHeaderPrefab_)
          .Populate(tier, rank > 0 ? IsInTier(tier, rank) : !tier.ranks);
    });
  }

  Handle<QVPooledUITable> table_;
  Handle<ObjectTemplate> tierHeaderPrefab_;
  Handle<RewardPanelSymbol> topReward_;
  Handle<Label> topRewardName_;
  Handle<UIScalingSprite> topRewardImage_;

  std::vector<RankRow> rows_;
  Subscription onEntry_;
};

REGISTER_COMPONENT(PointsEventRankRewardsPanel);

}  // namespace
}  // namespace vorn

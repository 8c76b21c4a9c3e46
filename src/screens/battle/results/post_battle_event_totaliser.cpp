/*
 * Shows the user's event points climbing from their count before the battle towards the next
 * milestone. SetUpWon must come first: it finds the two milestones around the old count, fixes the
 * start, end and target, and fills the labels. CountUp then moves the number and the bar together,
 * with a counting sound, and Reach marks the milestone if the end lies on it. Points are kept as
 * totals over all rounds, while the event's milestones count within one round, so an offset
 * converts between them.
 */
#include "screens/battle/results/post_battle_event_totaliser.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "model/events/user_event_points_rewards.h"
#include "records/config/reward.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

constexpr float kBarSeconds = 0.25f;

// Gives 0.25 for 50 of 200. Points at or above the target return early, which also keeps 0 of 0
// from being divided; negative points give 0.
float ShareOf(int32_t points, int32_t target) {
  if (points >= target) return 1;
  return std::max(static_cast<float>(points) / static_cast<float>(target), 0.0f);
}

// Only the first reward of a milestone is looked at. Null if the milestone has none or the game
// data doesn't know it. The result still belongs to the game data.
const config::BaseReward* FindPrize(const liveconfig::TotaliserReward& milestone) {
  if (milestone.eventRewardIds.empty()) return nullptr;
  const auto* prize = Data().GetEventRewardById(milestone.eventRewardIds.front());
  return prize ? prize->reward.get() : nullptr;
}

}  // namespace

void PostBattleEventTotaliser::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("previous", previous_);
  settings.Require("previousReward", previousReward_);
  settings.Require("previousValueLabel", previousValueLabel_);
  settings.Require("nextReward", nextReward_);
  settings.Require("nextValueLabel", nextValueLabel_);
  settings.Require("nextTick", nextTick_);
  settings.Require("totalEventPointsLabel", totalEventPointsLabel_);
  settings.Require("prizeTitleLabel", prizeTitleLabel_);
  settings.Require("prizeName", prizeName_);
  settings.Require("progressBar", progressBar_);
  settings.Require("onRewardVfx", onRewardVfx_);
  settings.Require("claimedVeil", claimedVeil_);
  settings.Add("progressBarDelay", progressBarDelay_);
}

// The battle may have brought him to the top, from where the next round begins: he still sees the
// milestones among which he was.
bool PostBattleEventTotaliser::SetUpWon(int32_t pointsWon) {
  const PointsEventConfig& events = Online().Context().PointsEvents();
  const UserEventPoints& points = User().EventPoints();
  // After a prestige the count starts from the round before the current level: at level 2 it takes
  // the points before round 1.
  const int32_t offset =
      points.PointsBeforeRound(points.PrestigeLevel() - (points.HasPrestiged() ? 1 : 0));
  const int32_t total = points.EventPointsRaidDisplay();
  const int32_t start = std::max(total - pointsWon, 0);
  // With an offset of 1000, a total of 1250 and 100 points won, the start is 1150 and the lookup
  // uses 150. If the next milestone is at 200, the target becomes 1200 and the end is held at
  // 1200, not 1250.
  const auto [previous, next] = events.FindPreviousAndCurrentRewards(start - offset);
  // Returns before target, end and counter are touched. A totaliser that was never set up has no
  // counter, so CountUp does nothing on it.
  if (!previous || !next) return false;
  target_ = next->eventPointsRequired + offset;
  end_ = std::min(total, target_);
  counter_.emplace(totalEventPointsLabel_, start, target_);
  progressBar_->SetValue(ShareOf(start, target_));
  ShowPrevious(*previous, offset);
  // Reads target_ and end_, so both must be set by now.
  ShowNext(*next);
  return true;
}

// Below the first milestone there is none.
void PostBattleEventTotaliser::ShowPrevious(const liveconfig::TotaliserReward& milestone,
                                            int32_t offset) {
  const config::BaseReward* reward = FindPrize(milestone);
  previous_->SetActive(reward);
  if (reward) previousReward_->Setup(reward, 1);
  PopulateUtil::Populate(previousValueLabel_, milestone.eventPointsRequired + offset);
}

void PostBattleEventTotaliser::ShowNext(const liveconfig::TotaliserReward& milestone) {
  onRewardVfx_->SetActive(false);
  nextTick_->SetActive(false);
  PopulateUtil::Populate(nextValueLabel_, target_);
  prizeTitleLabel_->SetText(end_ >= target_
                                ? Lang::Tran("post-battle-event-title-prize-won", "Prize Won")
                                : Lang::Tran("post-battle-event-title-next-prize", "Next Prize"));
  const config::BaseReward* reward = FindPrize(milestone);
  if (!reward) return;
  prizeName_->SetText(nextReward_->Setup(reward, 1).name);
  // FindPrize has returned a prize, so the list of ids has a first element. This call comes last
  // because it may replace the title chosen above.
  ShowClaimed(milestone.eventRewardIds.front());
}

// Veils a prize that the user can't earn again, and keeps the answer in canBeEarned_ for Reach.
void PostBattleEventTotaliser::ShowClaimed(const std::string& rewardId) {
  const UserEventPointsRewards& rewards = User().EventPointsRewards();
  canBeEarned_ = rewards.CanEarnMoreTotalizerRewards(rewardId);
  claimedVeil_->SetActive(!canBeEarned_);
  if (canBeEarned_) return;
  prizeTitleLabel_->SetText(
      Lang::Tran("post-battle-event-max-rewards",
                 {{"max", AddCommasToNumber(rewards.AmountOfReward(rewardId))}},
                 "Prize already claimed [max]/[max]"));
}

void PostBattleEventTotaliser::CountUp() {
  if (!counter_) return;
  // Number and bar share the same delay and duration, so they arrive together.
  counter_->CountTo(end_, kBarSeconds).Delayed(progressBarDelay_);
  TweenTo(*progressBar_, &ProgressBar::Value, &ProgressBar::SetValue, ShareOf(end_, target_),
          kBarSeconds)
      .Delayed(progressBarDelay_)
      .With(Ease::kInCirc)
      .OnUpdate([this] { SetSounding(Object().IsActiveInHierarchy()); })
      .OnComplete([this] {
        SetSounding(false);
        Reach();
      });
}

void PostBattleEventTotaliser::SetSounding(bool sounding) {
  constexpr std::string_view kCounter = "counter";
  // Acts on a change alone: repeated calls with true from the tween post the sound once, and a
  // stop without a start posts nothing.
  if (std::exchange(isSounding_, sounding) == sounding) return;
  if (sounding) {
    Service<Sound>().PostEvent(kCounter);
  } else {
    Service<Sound>().PostStopEvent(kCounter);
  }
}

void PostBattleEventTotaliser::Reach() {
  // At 1180 of 1200 nothing more happens; at 1200 the tick and the sound follow. The effect is
  // kept for a prize that can still be earned.
  if (end_ < target_) return;
  onRewardVfx_->SetActive(canBeEarned_);
  nextTick_->SetActive(true);
  Service<Sound>().PostEvent("upgrade_ability");
}

REGISTER_COMPONENT(PostBattleEventTotaliser);

}  // namespace vorn

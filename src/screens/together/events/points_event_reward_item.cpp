/*
 * Shows one milestone: its reward, the points it takes and whether it can still be earned.
 * SetupReward looks up the reward, fills the reward panel and keeps the chest, if it is one, for
 * the action that opens its contents. Whether the milestone can be earned again comes from the
 * user's stored rewards and switches between the points and the claimed look. Whether it has been
 * obtained is told from outside through SetObtained, and the two states don't influence each
 * other.
 */
#include "screens/together/events/points_event_reward_item.h"

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points_rewards.h"
#include "records/config/reward.h"
#include "screens/army/crystals/crystal_contents_dialog.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/symbols/event_points_symbols.h"

namespace vorn {

void PointsEventRewardItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("reward", reward_);
  settings.Require("points", points_);
  settings.Require("prizeObtained", prizeObtained_);
  settings.Require("claimedLabel", claimedLabel_);
  settings.Add("contentsButton", contentsButton_);
  settings.Add("glow", glow_);
  settings.Add("claimedVeil", claimedVeil_);
  settings.Action("ShowCrystalContents", this, &PointsEventRewardItem::ShowCrystalContents);
}

void PointsEventRewardItem::SetupReward(const liveconfig::TotaliserReward& milestone,
                                        int32_t offset) {
  // The requirement counts within one round, so the points of earlier rounds are added before the
  // conversion for display. With an offset of 2000, a milestone at 500 is converted from 2500.
  points_->SetAmount(Online().Context().PointsEvents().GetEventPointsDisplay(
      offset + milestone.eventPointsRequired));
  // Only the first reward of a milestone is shown, and the same id decides below whether it counts
  // as claimed.
  const std::string rewardId =
      milestone.eventRewardIds.empty() ? std::string() : milestone.eventRewardIds.front();
  const config::EventReward* prize = Data().GetEventRewardById(rewardId);
  const config::BaseReward* reward = prize ? prize->reward.get() : nullptr;
  // Without a reward the panel isn't set up again and keeps what it had.
  if (reward) reward_->Setup(reward, 1);
  const auto* chest = veskel::As<config::ChestReward>(reward);
  // Set anew for every milestone, to null where the reward is no chest, so that an item used again
  // doesn't keep the crystal of the one before.
  crystal_ = chest ? chest->chestId() : nullptr;
  SceneObjectUtils::SetActiveIfExists(contentsButton_, crystal_ != nullptr);
  ShowWhetherClaimed(rewardId);
}

void PointsEventRewardItem::SetObtained(bool obtained) {
  prizeObtained_->SetActive(obtained);
}

void PointsEventRewardItem::ShowWhetherClaimed(const std::string& rewardId) {
  const UserEventPointsRewards& rewards = User().EventPointsRewards();
  // One answer drives all four parts: points and glow while the reward can be earned, veil and
  // claimed label once it can't. They have to change together, or an item would show both states.
  const bool canBeEarned = rewards.CanEarnMoreTotalizerRewards(rewardId);
  points_->Object().SetActive(canBeEarned);
  SceneObjectUtils::SetActiveIfExists(glow_, canBeEarned);
  SceneObjectUtils::SetActiveIfExists(claimedVeil_, !canBeEarned);
  claimedLabel_->Object().SetActive(!canBeEarned);
  // The same number stands on both sides: an amount of 3 reads "3/3 claimed" in the fallback text.
  // It is set even while the label is hidden.
  claimedLabel_->SetText(Lang::Tran("points-event-totaliser-max-rewards",
                                    {{"max", AddCommasToNumber(rewards.AmountOfReward(rewardId))}},
                                    "[max]/[max] claimed"));
}

void PointsEventRewardItem::ShowCrystalContents() {
  // The namespace is needed: inside the class the bare name finds this method, which takes no
  // argument, and not the function that opens the dialog.
  vorn::ShowCrystalContents(crystal_);
}

REGISTER_COMPONENT(PointsEventRewardItem);

}  // namespace vorn

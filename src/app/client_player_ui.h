// The last of the player's interfaces: it forwards to the screens what the rules ask of them.
#pragma once

#include "view/highlights/world_player_ui.h"

namespace vorn {

// Holds no state of its own, so each answer comes from the screens and the data at the time of the
// call.
class ClientPlayerUi : public WorldPlayerUi {
 public:
  using WorldPlayerUi::WorldPlayerUi;

  bool MustConfirmSpending(int32_t amount) override;
  // The answer arrives through the callback, possibly long after the call.
  void ConfirmSpending(int32_t amount, const std::string& purpose,
                       std::function<void(bool)> answer) override;
  void OpenPremiumShop() override;
  // Closes an open dialog first, unless it is a shop.
  void DirectToShop(const config::BuildingTemplate& building) override;
  // The quest has to outlive the call, as the toast is queued with a reference to it.
  void ShowQuestProgress(const config::QuestTemplate& quest) override;
  bool IsShowingEliteMode() override;
  void OfferToSkipReturn(const config::TroopTemplate& troop) override;
  void ShowLevelUp(const config::PlayerLevel& from, const config::PlayerLevel& to) override;
  // The same holds for this template.
  void ShowTroopUpgrade(const config::TroopTemplate& reached) override;
  // Here a copy is queued, so a temporary will do.
  void ShowKeptSurplus(const config::Resource& kept) override;
  void ShowExpiredCore(std::shared_ptr<PowerCore> core,
                       const config::TroopTemplate* troop) override;
  void ShowCombinerStep(Combiner& combiner, CombinerStep step) override;
  void PreloadRewards(const RewardDialogCollection& rewards) override;
  void ShowOffer(const UserTimeline& timeline, std::string_view trafficSource) override;
  void ShowRewards(std::shared_ptr<RewardDialogCollection> rewards,
                   std::function<void()> closed) override;
};

}  // namespace vorn

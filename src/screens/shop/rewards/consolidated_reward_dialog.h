// What the player has gained, one thing after the other: ui/shop/rewards/gains. It goes on by
// itself to the last, unless he takes it in hand.
#pragma once

#include <cstdint>
#include <vector>

#include "records/net/model.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVPooledUITable;
class QVUIGrid;
class RewardPanelSymbol;
class TroopDetailComponent;

struct RewardData {
  const config::BaseReward* baseReward = nullptr;  // so many of it
  int32_t count = 1;
  model::TroopExperienceEarnedTO troopXp = {};  // without a reward
};

class RewardItem : public Component {
 public:
  void Setup(const RewardData& gain);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> titleLabel_, amountLabel_;
  Handle<RewardPanelSymbol> portrait_;
};

class TroopXPRewardItem : public Component {
 public:
  void Setup(const RewardData& gain);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> amountLabel_;
  Handle<TroopDetailComponent> troopDetail_;
};

class ConsolidatedRewardDialog : public BaseDialog {
 public:
  // The rewards have to last as long as the dialog.
  static ConsolidatedRewardDialog* Show(std::vector<RewardData> gains);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void MoveToIndex(int32_t index);

  Handle<QVPooledUITable> itemGrid_;
  Handle<QVUIGrid> dotGrid_;
  Handle<const ObjectTemplate> rewardPrefab_, troopXpPrefab_;
  float switchTimeInSeconds_ = 2;

  int32_t currentIndex_ = 0;
  float secondsLeft_ = 0;  // until the next comes by itself
  bool playerIntervened_ = false;
};

}  // namespace vorn

// Shows one by one what the player gets for a troop that he had already. Holding the pointer down
// hurries it.
#pragma once

#include <functional>
#include <vector>

#include "records/box.h"
#include "records/config/reward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BundleItem;
class Label;
class PortraitPanelSymbol;
class QVUIGrid;
class TroopStarComponent;

class SpaceBridgeDuplicateRewardsOverlay : public BaseDialog {
 public:
  using Rewards = std::vector<veskel::Box<config::BaseReward>>;

  // `onClosed` is called once, however it closes. Null, and no call, if there is no such dialog.
  static SpaceBridgeDuplicateRewardsOverlay* Show(const config::TroopUnlockReward& duplicate,
                                                  Rewards rewards, std::function<void()> onClosed);

  void CloseFromEscKey() override;  // first it shows what is left, all at once

  void Declare(Settings& settings) override;

 private:
  void SetUp(const config::TroopUnlockReward& duplicate);
  void OnFrame() override;
  void ShowNext();

  Handle<Label> nameLabel_;
  Handle<TroopStarComponent> stars_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<QVUIGrid> items_;
  Handle<SceneObject> continueButton_;
  float secondsBetweenRewards_ = 1;

  Rewards rewards_;
  size_t shown_ = 0;
  float secondsLeft_ = 0;  // until the next one
};

}  // namespace vorn

// Where the player chooses what to fight, ui/battle/selection/select: another player, a campaign,
// or what his alliance does.
#pragma once

#include <string>

#include "engine/templates/object_template.h"
#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class UIScalingSprite;

class BattleSelectDialog : public BaseDialog {
 public:
  // After a battle it goes on to where the player came from, and its end takes him home. Null
  // without a template.
  static BattleSelectDialog* Show(bool fromPostBattle = false, bool fromPostCampaign = false);
  static void ShowAfterDelay(float seconds);
  // From the end of a battle, instead of travelling home.
  static void ShowFromBattle(bool ofCampaign);

  void Close() override;
  bool IsBlocking() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnLateFrame() override;

  void Setup(bool fromPostBattle, bool fromPostCampaign);
  void ShowFeaturedCampaign();
  void ProcessPvpRequirements();
  void LockPvp(std::string reason);

  void PvpClicked();
  void BattlezoneClicked();
  void CampaignClicked();
  void AllianceWarClicked();

  Handle<const ObjectTemplate> campaignsPrefab_, battleZonesPrefab_;
  Handle<Label> featuredCampaign_;
  Handle<UIScalingSprite> featuredPicture_;
  Handle<SceneObject> noCampaign_;
  Handle<SceneObject> maxPowerLabel_;  // where the squad is chosen last; holds the next
  Handle<Label> maxPower_;
  Handle<SceneObject> pvpAvailable_, pvpLocked_;
  Handle<Label> lockedDesc_;
  Handle<ButtonSymbol> pvpButton_;

  bool cameFromPostBattle_ = false, cameFromPostCampaign_ = false;
};

}  // namespace vorn

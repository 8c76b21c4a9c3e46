// The player's strip of the home HUD: his name, level and purses, and the stack of toasts. It also
// decides when a new level is celebrated: once all experience has arrived in its bar.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/config/enums.h"

namespace vorn {

class BarSymbol;
class CustomTextTooltipAnchor;
class Label;
class ObjectTemplate;
class ResourceAmountSymbol;
class Toast;
class ToastStacker;

class PlayerHud : public Component {
 public:
  static PlayerHud* Find();  // of the home HUD, shown or hidden; null without that

  // Null for a resource that it doesn't show.
  ResourceAmountSymbol* Purse(config::ResourceType type) const;

  ToastStacker& NotificationsToaster() const { return *notificationsToaster_; }
  Toast& SpawnNotification();  // of the usual look, for the caller to fill

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

  void FollowUser();
  void AddDefaultToasts();
  void ShowNames();
  void PlayerIconClicked();
  void PlayerNameClicked();
  void ShowContests();
  void HandleResourceChanged(config::ResourceType type, int32_t amount, int32_t change);

  void HandleLevelUpdate();
  FrameRoutine ShowLevelUpObjects();
  void XpEarned(int32_t amount, int32_t buildingId);
  void LaunchXp(int32_t amount, int32_t buildingId);
  void ShowXp();
  void UpdateTooltip();

  Handle<Label> villageName_, allianceName_, level_;
  Handle<BarSymbol> xpBar_;
  Handle<CustomTextTooltipAnchor> xpTooltip_;
  std::vector<Handle<SceneObject>> levelUpObjects_;
  Handle<SceneObject> whenUnnamed_;
  Handle<SceneObject> contestDisplayArea_;  // holds the panels that the running contests bring
  Handle<ToastStacker> notificationsToaster_;
  Handle<const ObjectTemplate> notificationPrefab_, xpEarnedPrefab_;

  int32_t lastLevel_ = 0;
  int32_t xpFlights_ = 0;    // under way, or waiting to start
  bool xpOutOfDate_ = true;  // the bar and the level
};

}  // namespace vorn

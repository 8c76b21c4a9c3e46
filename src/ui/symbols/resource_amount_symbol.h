// A resource's icon and an amount of it: a price or a reward that a screen sets (ui/parts/price),
// or with `auto` what the user has, against what he can store (ui/parts/purse). Until there is a
// session it keeps the icon and the colour that its template gave it.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/widgets/touch/touch_listener.h"
#include "records/config/enums.h"
#include "records/forward.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class BarSymbol;
class CounterPips;
class Label;
class Sprite;
class TooltipAnchor;

class ResourceAmountSymbol : public Component, public TouchListener {
 public:
  // ---- Each of these replaces all that it has shown. A shard reads "3 / 10", with those owned
  // ----
  void Set(config::ResourceType type, int32_t amount, Animated animated = Animated::kNo);
  void SetCost(const config::Resource& cost, Animated animated = Animated::kNo);
  void SetChest(const config::ChestReward* reward);  // "Crystal x 3"; nothing for null
  void SetChest(const config::ClientChestTemplate* chest);
  void SetTroop(const config::TroopUnlockReward& reward);     // its class and its name
  void SetBoosts(const config::BattleBoosterReward& reward);  // "Sunfall x 2"
  void SetCores(const config::PowerCoreReward& reward);       // "Whetstone x 2"

  // ---- These change one thing ----
  void SetType(config::ResourceType type);
  // Counting stops at the cap; an amount that is shown at once may exceed it.
  void SetAmount(int32_t amount, Animated animated = Animated::kNo);
  void SetCap(int32_t cap);         // 0 or less for none
  void SetLabel(std::string text);  // in place of the amount
  void SetPostfix(std::string text);
  void Hide();  // the icon and the amount
  void Show();
  void ShowFull(bool isFull);  // until the next amount; with `auto` it does so by itself

  config::ResourceType Type() const { return type_; }
  int32_t Amount() const { return amount_; }  // where the count ends
  bool IsCapReached() const { return cap_ > 0 && amount_ >= cap_; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { ShowType(); }
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPress(bool down) override;  // shows the cap for a while

  void FollowUser();
  void ShowUsersAmount(Animated animated);

  void ShowNamed(const config::MavelAsset* icon, std::string name);
  void ShowType();
  void FlashBarDuring(const Tween& count);
  void Draw();
  void DrawLabel();
  void DrawFull();
  void UpdateTooltip();
  std::string AmountText() const;
  bool IsFull() const { return auto_ && IsCapReached(); }
  bool IsBlank() const;

  Handle<Sprite> icon_;
  Handle<Label> amountLabel_;
  Handle<BarSymbol> bar_;
  Handle<CounterPips> pips_;
  Handle<SceneObject> visibleWhenFull_, visibleWhenNotFull_;
  Handle<Label> fullLabel_;              // by turns the amount, and that the stores are full
  Handle<TooltipAnchor> tooltipAnchor_;  // for the config's "resource-gold" or "resource-gold-full"
  config::ResourceType type_{};
  int32_t amount_ = 0, cap_ = 0;
  bool auto_ = false;
  bool deactivateIfZero_ = false;
  bool showCapInValueLabel_ = false;
  bool tooltipCTAEnabled_ = false;
  std::string prefix_, postfix_;

  AnimatedNumber number_{*this, [this] { Draw(); }};
  Tween barFlash_;
  std::optional<std::string> fixedText_;
  bool hidden_ = false;
  float fullSeconds_ = 0;
  float capSecondsLeft_ = 0;
  std::vector<Subscription> onUser_;
};

// One in each symbol, as far as they go. The others hide.
void ShowCosts(std::span<const Handle<ResourceAmountSymbol>> symbols,
               std::span<const config::Resource> costs);

}  // namespace vorn

// Tells the player at home that a troop can get a new weapon, and points to the workshop:
// ui/army/workshop/prompt. A tap anywhere ends it, and one on the workshop leads in.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ActionHighlightOverlay;
class Label;
class PortraitPanelSymbol;
class QVUICameraWidget;

class WorkshopPrompt : public BaseDialog {
 public:
  // Whether it will be shown: once for each level of a troop, as long as the program runs.
  static bool ConsiderShowing(const config::TroopTemplate& troop);

  bool HasBlurredBackground() const override { return false; }
  void CloseFromEscKey() override;

  void Declare(Settings& settings) override;

 private:
  static void Create(const config::TroopTemplate& troop);
  void Set(const config::TroopTemplate& troop);
  void Tapped();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnTransitionedIn() override { hasArrived_ = true; }

  Handle<PortraitPanelSymbol> troop_;
  Handle<Label> descText_;
  Handle<QVUICameraWidget> model_;
  Handle<ActionHighlightOverlay> highlight_;
  bool hasArrived_ = false;  // until then a tap was meant for something else
};

}  // namespace vorn

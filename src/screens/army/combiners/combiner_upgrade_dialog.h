// A combiner has come together, or has got better: ui/army/combiners/done, beside it on the lab's
// stage. A tap anywhere goes on.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/context/player_ui.h"
#include "ui/counters/animated_number.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class SimpleStatBarSymbol;
class TechniqueInfo;

class CombinerUpgradeDialog : public BaseDialog {
 public:
  using Mode = PlayerUi::CombinerStep;

  // As soon as the player can see the combiner. Outside the lab, at once.
  static void Show(const Combiner& combiner, Mode mode);

  void Close() override;
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  static FrameRoutine ShowInLab(std::string combinerId, Mode mode);
  void Setup(Combiner& combiner, Mode mode);
  void ShowTechniques(const Combiner& combiner, Mode mode);
  void ShowFigures(const Combiner& combiner);
  void OnTransitionedIn() override;
  void DrawFigures();

  Handle<PortraitPanelSymbol> combinerPortrait_;
  Handle<Label> combinerStateLabel_, powerLabel_, text_;
  std::vector<Handle<TechniqueInfo>> techniqueInfos_;
  Handle<SceneObject> figures_;
  Handle<SimpleStatBarSymbol> health_, damage_;

  // What the figures count up to, the second in hundredths.
  int32_t newHealth_ = 0, newDamage_ = 0;
  AnimatedNumber shownHealth_{*this, [this] { DrawFigures(); }};
  AnimatedNumber shownDamage_{*this, [this] { DrawFigures(); }};
};

}  // namespace vorn

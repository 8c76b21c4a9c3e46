// The combiner lab, ui/army/combiners/lab: one of the player's giants stands on the stage, to be
// put together, raised and looked at.
#pragma once

#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Combiner;
class CombinerLabLevelPanel;
class CombinerLabRankPanel;
class Label;
class ResourceAmountSymbol;
class TroopStarComponent;
class UIScalingSprite;
class ViewRotater;

class CombinerLabDialog : public BaseDialog {
 public:
  static void Show();

  void Close() override;  // behind the curtain
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnStage();
  static FrameRoutine CloseBehindCurtain(Handle<CombinerLabDialog> self);

  Combiner* Current() const;  // null if the player can have none
  void RefreshState();
  void ShowSparks(const Combiner& combiner);
  void FinishDueStep();
  void TurnTo(const Combiner& combiner);
  void SetNewCombiner(bool next);
  void RightArrow() { SetNewCombiner(true); }
  void LeftArrow() { SetNewCombiner(false); }
  void TryShowFull360();
  void GetMoreBots();  // to come back here
  void LeaveForMoreBots();

  Handle<CombinerLabRankPanel> rankPanel_;
  Handle<CombinerLabLevelPanel> levelPanel_;
  Handle<SceneObject> unlockMoreBotsPanel_;  // in the level panel's place while it is locked
  std::vector<Handle<UIScalingSprite>> requiredBotsPictures_;
  Handle<Label> combinerName_;
  Handle<TroopStarComponent> starLevel_;
  Handle<ResourceAmountSymbol> sparkCurrency_;
  Handle<ResourceAmountSymbol> rankCurrency_;  // only where a rank takes other sparks than a level
  Handle<ViewRotater> viewRotater_;
  std::vector<Handle<SceneObject>> arrows_;
  std::vector<Handle<SceneObject>> showOn360Available_;

  const config::CombinerIdentity* identity_ = nullptr;
  bool isStale_ = false;
  RoutineHandle closing_;
};

}  // namespace vorn

// One quest, wherever it is shown: a row of the list, a toast, the face of the HUD's button. It
// fills whichever of its widgets the template has.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class BarSymbol;
class ButtonSymbol;
class Label;
class QuestStatus;
class ResourceAmountSymbol;
class UIScalingSprite;

class QuestItem : public Component {
 public:
  void Setup(const config::QuestTemplate& quest);
  const config::QuestTemplate* Quest() const { return quest_; }

  // The owner's answers to the two buttons.
  std::function<void(const config::QuestTemplate&)> onClaimClicked, onShowMeClicked;

  void Declare(Settings& settings) override;

 private:
  void ShowProgress(const QuestStatus& status);
  void ShowRewards();
  void ClaimClicked();
  void ShowMeClicked();
  void GoToQuestClicked();

  Handle<Label> title_, desc_, progressLabel_;
  Handle<BarSymbol> progressBar_;
  Handle<UIScalingSprite> picture_;
  Handle<SceneObject> defaultPicture_;  // for a quest without one
  Handle<ButtonSymbol> showMeButton_, claimButton_;
  std::vector<Handle<ResourceAmountSymbol>> rewards_;
  std::vector<Handle<SceneObject>> visibleWhenInProgress_;
  std::vector<Handle<SceneObject>> visibleWhenCompletable_;  // and once it is completed
  Handle<SceneObject> activeView_, completeView_;
  int32_t showProgressIfGoalGreaterThan_ = 0;

  const config::QuestTemplate* quest_ = nullptr;
  bool claimed_ = false;  // since the last Setup
};

}  // namespace vorn

// The player's quests, ui/home/quests/dialog: what he may claim, what he should do next and, at the
// end, what he has done.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVPooledUITable;

// Runs the quest's script that points the way, as soon as no dialog is in that way.
void ShowQuest(const config::QuestTemplate& quest);

class DispatchMissionDialog : public BaseDialog {
 public:
  static DispatchMissionDialog* Show();

  bool IsBlocking() const override { return false; }  // the rewards appear over it

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void Refresh();
  void CompleteQuest(const config::QuestTemplate& quest);
  void ShowAchievements();

  Handle<QVPooledUITable> quests_;
  Handle<SceneObject> allDone_, achievementsButton_;
};

}  // namespace vorn

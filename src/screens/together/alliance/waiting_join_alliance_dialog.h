// Alliances are still to answer the player, ui/together/alliance/waiting: one, or several to page
// through. While alliances are locked it says what opens them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PanelSelector;

class WaitingJoinAllianceDialog : public BaseDialog {
 public:
  static WaitingJoinAllianceDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void ShowAlliances();
  void ShowAlliance(int32_t index);
  void CancelWaitingClicked();
  void FindOtherAlliances();

  Handle<Label> headline_, descr_;
  Handle<SceneObject> findOtherAlliance_, notValid_;  // the buttons of the one case and the other
  Handle<PanelSelector> pager_;
  Handle<Label> position_;

  std::vector<std::string> alliances_;  // that are to answer: their ids, the latest first
  std::string shown_;                   // one of them
};

}  // namespace vorn

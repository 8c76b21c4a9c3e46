// The bases that the user's alliance raids in an event, ui/together/raids/bases. What others do to
// them shows while it is open.
#pragma once

#include "records/config/live.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Countdown;
class QVPooledUITable;

class RaidBasesDialog : public BaseDialog {
 public:
  static RaidBasesDialog* Show(const ObjectTemplate* look, const liveconfig::PointsEvent& event);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void Populate();
  void ShowNews();

  Handle<QVPooledUITable> grid_;
  Handle<Countdown> countdown_;             // to the event's end
  Handle<SceneObject> colliderBlockInput_;  // while a base is being locked

  liveconfig::PointsEvent event_;
  bool hasFigures_ = false;  // of how the bases stand
  float secondsUntilRefresh_ = 0;
};

}  // namespace vorn

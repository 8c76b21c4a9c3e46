// The zones in which opponents are looked for, ui/battle/selection/zones: what each costs and pays,
// and how hard it is for the player's squad. A points event has its own.
#pragma once

#include <optional>
#include <vector>

#include "records/config/live.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Combiner;
class Countdown;
class Label;
class QVPooledUITable;

class BattleZonesDialog : public BaseDialog {
 public:
  static BattleZonesDialog* Show(const ObjectTemplate* look,
                                 const liveconfig::PointsEvent* event = nullptr);

  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void FollowEvent(const liveconfig::PointsEvent& event);
  void EndEvent();
  void Populate();
  void TellThatTimeIsOver(const Combiner& giant);

  Handle<QVPooledUITable> grid_;
  Handle<Label> powerLabel_, powerValue_;
  Handle<Countdown> countdown_;  // to the event's end

  std::optional<liveconfig::PointsEvent> event_;
  std::vector<const config::BattleZoneTemplate*> zones_;  // those in the list
  const config::BattleZoneTemplate* suggested_ = nullptr;
  const Combiner* giant_ = nullptr;  // who is active
};

}  // namespace vorn

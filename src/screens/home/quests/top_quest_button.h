// The HUD's button to the quests, which shows the one that the player should do next. It is hidden
// while there is none.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class QuestItem;
class RoosterSymbol;

class TopQuestButton : public Component {
 public:
  void Declare(Settings& settings) override;

  static bool Shows(const config::QuestTemplate& quest);

 private:
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }
  void Refresh();
  void Clicked();

  Handle<QuestItem> questItem_;
  Handle<RoosterSymbol> questRooster_;
};

}  // namespace vorn

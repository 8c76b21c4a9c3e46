/*
 * Steps all troop views in the scene to another animation at once and lists the names they return
 * in one label, with one instance that is reused for as long as it is in the scene.
 */
#include "devtools/tools/troop_battle_animation_tester.h"

#include <set>

#include "devtools/tools_root.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "view/troops/troop_sub_view_component.h"
#include "view/world/world_view.h"

namespace vorn {

TroopBattleAnimationTester& TroopBattleAnimationTester::Create() {
  if (auto* tester = Scene::Current().Find<TroopBattleAnimationTester>()) return *tester;
  return *ToolsRoot::Add("ui/devtools/animation_stepper").Get<TroopBattleAnimationTester>();
}

void TroopBattleAnimationTester::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("names", names_);
  settings.Action("Cycle", this, &TroopBattleAnimationTester::Cycle);
  settings.Action("Close", this, &TroopBattleAnimationTester::Close);
}

void TroopBattleAnimationTester::Cycle(bool forwards) {
  // A set, so a name that many troops return is listed once, and the order is alphabetical
  // whatever order the troops are found in.
  std::set<std::string> names;
  for (auto* troop : Scene::Current().FindAll<TroopSubViewComponent>()) {
    names.insert(troop->DebugCycleAnimationEvents(forwards));
  }
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
  names_->SetText(text);
}

REGISTER_COMPONENT(TroopBattleAnimationTester);

}  // namespace vorn

// The stages behind dialogs with squads of several sizes, in windows of three shapes; and a troop
// that learns something on one of them.
#include <fmt/format.h>

#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/drawing/screen.h"
#include "engine/templates/object_template.h"
#include "gallery/gallery.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/net/model.h"
#include "screens/battle/experience/post_battle_troop_xp_gain.h"
#include "screens/showcase/clamps_controller.h"
#include "screens/showcase/troop_3d_container.h"
#include "screens/showcase/troop_select_view.h"
#include "screens/showcase/troop_selector_vfx_switcher.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

constexpr std::pair<int, int> kShapes[] = {{960, 720}, {1280, 720}, {1600, 720}};

const ObjectTemplate& StageNamed(const std::string& name) {
  return Service<Assets>().Load<ObjectTemplate>("showcase/" + name);
}

void Fill(Troop3DContainer& place, const config::TroopTemplate* troop, bool locked) {
  place.SetupTroop(troop, {.locked = locked, .instant = true});
  auto& lights = *place.Object().Get<TroopSelectorVfxSwitcher>();
  lights.SetFaction(User().Faction().Faction());
  lights.Setup(troop, false);
  place.Object().Get<ClampsController>()->SetClamps(troop, /*animated=*/false);
}

// From the fifth place on, one place is empty and one troop rests.
void ShowSquad(const std::vector<const config::TroopTemplate*>& squad, int32_t count) {
  auto& stage = *BattleSetupTroopSelectView::Instance();
  stage.ClearSelectedCamera();
  stage.SetUp(count);
  size_t index = 0;
  for (Troop3DContainer* place : stage.GetActiveTroopContainers()) {
    const bool isEmpty = count >= 5 && index == 3;
    Fill(*place, isEmpty ? nullptr : squad[index % squad.size()], count >= 5 && index == 1);
    ++index;
  }
}

const Exhibit kStages("stages", [](Gallery& gallery) {
  for (const std::string faction : {"lumarch", "vorthane"}) {
    User().Faction().SetFaction(Data().GetFactionConfigById(faction));
    std::vector<const config::TroopTemplate*> squad;
    for (const config::TroopUpgradePath& line : Data().troopUpgradePaths) {
      const config::TroopTemplate* troop = GetTroopLevel(Data(), &line, 1);
      const config::FactionConfig* own = GetTroopFaction(troop);
      if (own && own->id == faction && troop->returnTimeSeconds > 0) squad.push_back(troop);
    }
    BattleSetupTroopSelectView::Ensure(StageNamed("squad"), /*tied=*/false);
    for (const auto& [width, height] : kShapes) {
      Service<Screen>().Resize(width, height);
      for (const int32_t count : {1, 3, 5, 8}) {
        ShowSquad(squad, count);
        gallery.Shot(fmt::format("{}_{}_{}x{}", faction, count, width, height), 1.2f);
      }
    }
    BasicDialog::Show("A dialog in front of a stage.");
    gallery.Shot(faction + "_behind_a_dialog");
    gallery.Clear();
    BattleSetupTroopSelectView::DestroyInstance();
  }
});

const Exhibit kExperience("experience", [](Gallery& gallery) {
  TroopSelectView::Ensure(StageNamed("results"), /*tied=*/false);
  TroopSelectView::Instance()->SetUp(1);
  Troop3DContainer& place = *TroopSelectView::Instance()->GetActiveTroopContainers().front();
  auto& gain = *gallery.Show("ui/battle/experience/dialog").GetInChildren<PostBattleTroopXPGain>();
  for (const auto& [id, experience] : {std::pair{"lum-vanguard-3", 550}, {"lum-beacon-1", 90}}) {
    Fill(place, Data().GetTroopById(id), false);
    model::TroopLevelTO before;
    before.troopId = id;
    before.xp = experience;
    gain.Setup(&before, 120, &place);
    gain.StartUpdate();
    for (const float seconds : {0.1f, 0.6f, 0.6f, 0.6f}) {
      gallery.Shot(fmt::format("{}_{}", id, Scene::Current().Clock().FrameNumber()), seconds);
    }
  }
});

}  // namespace
}  // namespace vorn

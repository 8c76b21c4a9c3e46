// The stages behind dialogs: squads of several sizes, in windows of three shapes; a troop that
// learns something; and whoever can be looked at from all sides, turned and zoomed by a mouse.
#include <fmt/format.h>

#include "config/entities/combiners.h"
#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/templates/object_template.h"
#include "gallery/gallery.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/net/model.h"
#include "records/record.h"
#include "screens/battle/experience/post_battle_troop_xp_gain.h"
#include "screens/shared/showcase/clamps_controller.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_left_and_central_background_view.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "screens/shared/showcase/view_rotater.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// At one height these are 4:3, 16:9 and 20:9: 960/720 is 1.33, 1280/720 is 1.78 and 1600/720 is
// 2.22.
constexpr std::pair<int, int> kShapes[] = {{960, 720}, {1280, 720}, {1600, 720}};

const ObjectTemplate& StageNamed(const std::string& name) {
  return Service<Assets>().Load<ObjectTemplate>("showcase/" + name);
}

// A null troop stands for an empty place. It goes to the lights and the clamps as well as to the
// place, so that the three agree. The place's object has to carry both components.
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
    // Counted from 0: with 5 or 8 places the fourth is empty and the second is locked, while with
    // 1 or 3 all are filled and none is locked.
    const bool isEmpty = count >= 5 && index == 3;
    // The remainder repeats the squad when there are more places than troops: with three troops
    // the fifth place, index 4, shows squad[1]. The squad must hold at least one troop.
    Fill(*place, isEmpty ? nullptr : squad[index % squad.size()], count >= 5 && index == 1);
    ++index;
  }
}

const Exhibit kStages("stages", [](Gallery& gallery) {
  for (const std::string faction : {"lumarch", "vorthane"}) {
    User().Faction().SetFaction(Data().GetFactionConfigById(faction));
    std::vector<const config::TroopTemplate*> squad;
    for (const config::TroopUpgradePath& line : Data().troopUpgradePaths) {
      // Each upgrade path is judged by its first level. Kept are the troops of this faction that
      // need time to return; one whose faction is null is passed over.
      const config::TroopTemplate* troop = GetTroopLevel(Data(), &line, 1);
      const config::FactionConfig* own = GetTroopFaction(troop);
      if (own && own->id == faction && troop->returnTimeSeconds > 0) squad.push_back(troop);
    }
    // ShowSquad takes the instance for granted, so the stage has to be there first. It then serves
    // all shapes and counts of this faction, twelve shots.
    BattleSetupTroopSelectView::Ensure(StageNamed("squad"));
    for (const auto& [width, height] : kShapes) {
      Service<Screen>().Resize(width, height);
      for (const int32_t count : {1, 3, 5, 8}) {
        ShowSquad(squad, count);
        gallery.Shot(fmt::format("{}_{}_{}x{}", faction, count, width, height), 1.2f);
      }
    }
    // The stage behind it is still as the loops left it, with 8 places at 1600x720.
    BasicDialog::Show("A dialog in front of a stage.");
    gallery.Shot(faction + "_behind_a_dialog");
    gallery.Clear();
    BattleSetupTroopSelectView::DestroyInstance();
  }
});

const Exhibit kExperience("experience", [](Gallery& gallery) {
  TroopSelectView::Ensure(StageNamed("results"));
  TroopSelectView::Instance()->SetUp(1);
  Troop3DContainer& place = *TroopSelectView::Instance()->GetActiveTroopContainers().front();
  auto& gain = *gallery.Show("ui/battle/experience/dialog").GetInChildren<PostBattleTroopXPGain>();
  for (const auto& [id, experience] : {std::pair{"lum-vanguard-3", 550}, {"lum-beacon-1", 90}}) {
    Fill(place, Data().GetTroopById(id), false);
    // Setup gets its address, so it stays in scope until the shots of this troop are taken.
    model::TroopLevelTO before;
    before.troopId = id;
    before.xp = experience;
    gain.Setup(&before, 120, &place);
    gain.StartUpdate();
    for (const float seconds : {0.1f, 0.6f, 0.6f, 0.6f}) {
      // The name is made before Shot is called, so it holds the number of the frame where this
      // wait starts. The frames that pass between the shots keep the names apart.
      gallery.Shot(fmt::format("{}_{}", id, Scene::Current().Clock().FrameNumber()), seconds);
    }
  }
});

// ---- From all sides ----

void Drag(Gallery& gallery, Vector2 by) {
  constexpr int kFrames = 10;
  Input& input = Service<Input>();
  // Starts in the middle and goes on in ten equal steps, with frames run after each, so that the
  // movement arrives as a drag and not as one jump. At 1280x720, {-140, 40} leads from (640, 360)
  // by (-14, 4) a step to (500, 400).
  Vector2 at = Service<Screen>().Size() / 2;
  input.Press(at);
  gallery.RunFrames();
  for (int i = 0; i < kFrames; ++i) {
    at = at + by / kFrames;
    input.Move(at);
    gallery.RunFrames();
  }
  input.Release(at);
}

using Stage = TroopLeftAndCentralBackgroundView;

// For each shape the stage is set up anew and shot four times: with the entity at the left, then
// in the centre after one drag, after a second drag, and zoomed. The steps build on each other, so
// their order matters.
void LookAround(Gallery& gallery, const std::string& name, Stage::AssetOfUIConfig stage,
                std::shared_ptr<const IEntity3DView> entity, const OrbitDistances& distances) {
  for (const auto& [width, height] : kShapes) {
    Service<Screen>().Resize(width, height);
    Stage::Ensure(stage);
    Stage& shown = *Stage::Instance();
    shown.AnimateToTroopLeftPosition();
    shown.SetTroop(entity, /*isStasisLocked=*/false);
    gallery.Shot(fmt::format("{}_{}x{}", name, width, height), 1);
    shown.AnimateToCentralPosition(CameraKeyframe::kTweenSeconds);
    // The rotater below is told to capture the distance, so the camera gets a second to move to
    // the centre first.
    gallery.RunSeconds(1);

    auto& rotater = *gallery.Show("samples/drag_area").Get<ViewRotater>();
    rotater.Setup(shown.MainCamera(), shown.TroopContainer().Object(), distances,
                  /*captureDistance=*/true);
    Drag(gallery, {-140, 40});
    gallery.Shot(fmt::format("{}_{}x{}_turned", name, width, height), 1);
    // Adds to the first drag: together they come to -440 across and 0 up or down.
    Drag(gallery, {-300, -40});
    gallery.Shot(fmt::format("{}_{}x{}_from_behind", name, width, height), 1);
    Service<Input>().TurnWheel(4);
    gallery.Shot(fmt::format("{}_{}x{}_zoomed", name, width, height), 1);
    gallery.Clear();
    Stage::DestroyInstance();
  }
}

// The kind serves both as the id of the core's template and as the id of the core itself, by which
// it is then assigned. Link comes before AddCore, to tie the record's ids to the loaded data. The
// core goes to the troop's upgrade path and not to a single level.
void GiveCore(const config::TroopTemplate& troop, const std::string& kind) {
  config::PowerCoreReward core;
  core.powerCoreTemplate_id = kind;
  core.powerCoreIds = {kind};
  veskel::Link(core, Data().Root());
  User().PowerCores().AddCore(core);
  User().PowerCores().AssignCoreToTroop(kind, troop.troopUpgradePath_id);
}

const Exhibit kAllSides("all_sides", [](Gallery& gallery) {
  const config::TroopTemplate& troop = *Data().GetTroopById("lum-vanguard-2");
  GiveCore(troop, "whetstone");
  LookAround(gallery, "troop", &config::UIConfig::teamScreenBackground,
             std::make_shared<TroopEntity3DView>(troop), OrbitDistances::ForTroops());

  const auto& giant = *Data().GetCombinerIdentityById("lum-zenith");
  LookAround(gallery, "giant", &config::UIConfig::combinerLabBackground,
             std::make_shared<CombinerEntity3DView>(*GetLowestLevelTemplate(Data(), giant)),
             OrbitDistances::ForCombiners());
  LookAround(gallery, "building", &config::UIConfig::combinerLabBackground,
             std::make_shared<BuildingEntity3DView>(*Data().GetBuildingById("mortar-3"),
                                                    User().Faction().Faction()),
             OrbitDistances::ForCombiners());
});

const Exhibit kNewCore("new_core", [](Gallery& gallery) {
  const config::TroopTemplate& troop = *Data().GetTroopById("lum-beacon-2");
  GiveCore(troop, "red-thirst");
  Stage::Ensure(&config::UIConfig::teamScreenBackground);
  Troop3DContainer& place = Stage::Instance()->TroopContainer();
  place.SetupTroop(&troop, {.instant = true, .receivesCore = true});
  gallery.RunFrames(2);
  place.SetPowerCoreAttachments(*Data().GetPowerCoreById("red-thirst"));
  place.PlayPowerCoreEquipped();
  // The waits add up to 3.5 seconds, with shots at about 0.3, 0.9, 1.3, 1.5, 1.7, 2.0, 2.5 and
  // 3.5: closest together in the middle.
  for (const float seconds : {0.3f, 0.6f, 0.4f, 0.2f, 0.2f, 0.3f, 0.5f, 1.0f}) {
    gallery.Shot(fmt::format("{:02}", Scene::Current().Clock().FrameNumber()), seconds);
  }
});

// The result of an upgrade that was paid for from the squad's screen.
const Exhibit kOverTheSquad("over_the_squad", [](Gallery& gallery) {
  Session::Instance().Keep<SceneTransitions>(Session::Instance());
  const config::TroopTemplate* troop = Data().GetTroopById("lum-vanguard-2");
  for (const auto& [width, height] : kShapes) {
    Service<Screen>().Resize(width, height);
    const auto open = [&] {
      return RootUI::AddDialogPrefab<QVBaseDialog>(
          &Service<Assets>().Load<ObjectTemplate>("samples/clear_dialog"));
    };
    // The layers are made from the bottom up: a dialog, the squad's stage, then the result's
    // dialog with its own stage. Only the second dialog is kept in a variable, since it is closed
    // below to bring the squad back.
    open();
    BattleSetupTroopSelectView::Ensure(StageNamed("squad"));
    ShowSquad({troop}, 3);
    QVBaseDialog* result = open();
    TroopSelectView::Ensure(StageNamed("results"), result);
    TroopSelectView::Instance()->ShowTroops({troop});
    gallery.Shot(fmt::format("{}x{}_result", width, height), 1);
    result->Close();
    // A tenth of a second after Close catches the change itself, and the next shot what is left
    // after it.
    gallery.Shot(fmt::format("{}x{}_as_it_closes", width, height), 0.1f);
    gallery.Shot(fmt::format("{}x{}_the_squad_again", width, height), 1);
    gallery.Clear();
    BattleSetupTroopSelectView::DestroyInstance();
  }
});

}  // namespace
}  // namespace vorn

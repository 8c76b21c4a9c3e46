// A client of the small game with a user, which notes all that worlds ask of its screens and
// server.
#pragma once

#include <fmt/format.h>

#include <memory>
#include <string>
#include <vector>

#include "foundation/logging/captured_log.h"
#include "foundation/time/world_time.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/events/user_event_points.h"
#include "records/net/battle_ops.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/world_session.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_presenter.h"
#include "sim/support/small_battle.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {

using Calls = std::vector<std::string>;

// Most requests leave a line in the shared list, so a test can compare the whole sequence. The
// versus screen and the resume dialog are remembered as state too, because the code under test
// asks for them again through the getters.
struct NotingPresenter : WorldPresenter {
  explicit NotingPresenter(Calls& into) : calls(into) {}

  void RemoveChatSideBar() override { calls.push_back("no chat"); }
  void StopMusic() override { calls.push_back("no music"); }
  void ShowVersusScreen(TileWorld&) override {
    calls.push_back("versus");
    // From here on GetVersusScreen answers with this screen and its minimum of 3; before that it
    // gives nullopt. Fading out leaves it set, so a test that wants it gone must reset the field
    // itself.
    versus = VersusScreen{.minimumDisplayTime = 3};
  }
  std::optional<VersusScreen> GetVersusScreen() const override { return versus; }
  void FadeOutVersusScreen() override { calls.push_back("fade"); }
  // Sets the flag without adding to the calls, so a test checks the dialog through the flag.
  // Nothing here closes it again: a test plays the user's answer by setting the field to false.
  void ShowResumeDialog(TileWorld&) override { resumeDialogOpen = true; }
  bool IsResumeDialogOpen() const override { return resumeDialogOpen; }
  void PlayCameraIntro(const CameraIntro& intro) override {
    calls.push_back(fmt::format("camera {},{} {}", intro.target.x, intro.target.y, intro.endZoom));
  }
  void PlayBaseIntro(const TileEntity&, Vector2, float raisedBy) override {
    calls.push_back(fmt::format("base intro {}", raisedBy));
  }
  void PlaceCamera(Vector2 target, float height) override {
    calls.push_back(fmt::format("camera {},{} at {}", target.x, target.y, height));
  }
  void ShowReplayHud(TileWorld&) override { calls.push_back("replay hud"); }
  void ShowVisitHud(TileWorld&) override { calls.push_back("visit hud"); }
  void ShowPostBattleScreen(TileWorld&) override { calls.push_back("result"); }
  void GoToHomeOrLastAttack() override { calls.push_back("home"); }
  void GoToBattleSelectScreen(bool ofCampaign) override {
    calls.push_back(ofCampaign ? "campaign menu" : "battle menu");
  }
  void GoToRaidScreen() override { calls.push_back("raid menu"); }

  // Belongs to the client, which hands the same list to NotingServer. Sharing it keeps the order
  // between what the screens and what the server were asked, for example that a save came before
  // the result screen.
  Calls& calls;
  std::optional<VersusScreen> versus;
  bool resumeDialogOpen = false;
};

struct NotingServer : BattleHost {
  explicit NotingServer(Calls& into) : calls(into) {}

  void RecordOngoingBattleStart(const std::string& id, config::BattleType,
                                const model::BattleReplayTO&) override {
    // The id is all that is noted; the battle's type and its replay are dropped, so a test that
    // cares about them must look elsewhere.
    calls.push_back("start " + id);
  }
  void SaveBattle(TileWorld&, int32_t level) override {
    calls.push_back(fmt::format("save battle {}", level));
  }
  void SaveRaid(TileWorld&, int32_t) override { calls.push_back("save raid"); }
  void SaveCampaign(TileWorld&, PlayerCampaignNode&) override { calls.push_back("save campaign"); }
  void PayForCampaign(PlayerCampaignNode&) override { calls.push_back("pay"); }
  // A fixed name keeps results repeatable. The request is not noted, so it never disturbs a
  // comparison of calls.
  std::string MakePlayerName() override { return "Nameless07"; }

  Calls& calls;
};

struct SmallClient : TestHost {
  // The text of moreConfig follows the pad's block, so it must consist of complete top-level
  // config entries. The globals go to SmallConfig as its separate second argument.
  explicit SmallClient(const std::string& moreConfig = "", const std::string& globals = "")
      : TestHost(std::make_unique<GameData>(SmallConfig(R"(
            buildings { id: "b.pad" providesShuttles_id: "s1" })" +
                                                            moreConfig,
                                                        globals))) {
    host.SetPresenter(std::make_unique<NotingPresenter>(calls));
    host.SetBattle(std::make_unique<NotingServer>(calls));
    context.user = &user;
    auto home = std::make_unique<FakeHomeWorld>();
    // The pad provides shuttle s1, the same one that the troops in Opponent name as theirs.
    home->Build(*data->GetBuildingById("b.pad"));
    user.SetWorld(std::move(home));
    user.PopulateFromTO(FromText<model::PlayerTO>(R"(
        profile { clide: "me" faction: "lum" }
        troopLevels { levels { troopId: "t.mel" } levels { troopId: "t.gun" } })"),
                        false);
    SetLive(context, EndlessRaid());
    // Tests rely on this number: a battle that leaves the points alone reports 100 as the balance
    // both before and after it.
    user.EventPoints().SetPoints(100);
  }

  // The small base of a player of the other faction, to be attacked with both troops.
  static commands::PlayerToAttackTO Opponent(const std::string& more = "",
                                             const std::string& base = kSmallBase) {
    // The two parameters land at different depths. Text in base goes inside villageLayout, so it
    // holds entities; text in more comes after the closed player block, so it holds fields of the
    // whole message, such as battleType.
    return FromText<commands::PlayerToAttackTO>(R"(
        battleId: "b7"
        initialBattleSetup { troops { troopConfigId: "t.mel" shuttleId: "s1" techniqueLevel: 1 }
                             troops { troopConfigId: "t.gun" shuttleId: "s1" techniqueLevel: 1 } }
        player { profile { clide: "you" faction: "vor" } villageLayout {)" +
                                                base + "} }" + more);
  }

  template <class Setup>
  Setup& Build(std::unique_ptr<Setup> setup) {
    // The reference is taken before the pointer is moved away. It stays good as long as the world
    // keeps this setup; a second call to Build replaces the world, after which references from the
    // first must not be used.
    Setup& built = *setup;
    world = std::make_unique<TileWorld>(std::move(setup));
    return built;
  }

  // The cast is unchecked, so it holds only while the presenter set in the constructor is still
  // installed.
  NotingPresenter& Screens() { return static_cast<NotingPresenter&>(host.Presenter()); }
  WorldSession& Session() { return world->WorldSession(); }
  BattleDirector& Director() { return *world->BattleDirector(); }
  // The entity is used without a null check, so the id must be one that is in the world.
  EntityStatus& Building(uint32_t id) { return world->Entities().GetEntityById(id)->Status(); }
  model::BattleResultTO Result() { return world->Setup().PopulateToBattleResult(*world); }
  // Empties the list as it returns it, so the next call gives just what was added since this one.
  Calls TakeCalls() { return std::exchange(calls, {}); }

  void Tick(int ticks = 1) {
    for (int i = 0; i < ticks; ++i) world->Tick(Constants::WORLD_DELTA_TIME);
  }
  void Deploy(std::string_view troop, float y = 6) {
    // The x is fixed at 38 and y defaults to 6. The tick that follows lets the world act on the
    // input before the caller looks at the result.
    world->InputProvider()->AddTroopDeploy(38, y, *data->GetTroopById(troop), 1);
    Tick();
  }
  // False if it still goes on after the battle's time.
  bool Finish() {
    // Runs the full 2000 ticks even when the battle ends early, so whatever is read afterwards is
    // the state well after its end.
    Tick(2000);
    return Director().Stage() == BattleDirectorStage::Finished;
  }
  void Retreat() {
    Director().Retreat();
    Tick();
  }
  // Whether the routine ends within ten seconds of frames.
  static bool Run(TickRoutine& routine) {
    // 600 frames of a sixtieth of a second make the ten seconds. The loop leaves at the first step
    // that reports the end, so a finished routine is not stepped again.
    for (int frame = 0; frame < 600; ++frame) {
      if (routine.Step(1 / 60.0f)) return true;
    }
    return false;
  }
  // Lets a test pass a temporary. Inside, the named parameter is an lvalue, so this calls the
  // overload above and does not recurse.
  static bool Run(TickRoutine&& routine) { return Run(routine); }

  CapturedLog log;
  Calls calls;
  UserProfile user{context};
  // Declared last and therefore destroyed first, while the user, the calls and the captured log
  // are still there.
  std::unique_ptr<TileWorld> world;
};

inline std::vector<int32_t> Experience(const model::BattleResultTO& result) {
  std::vector<int32_t> earned;
  for (const auto& troop : result.troopsExperienceEarned) earned.push_back(troop.xpEarned);
  return earned;
}

// A part of a line is enough for a match, so callers can leave out prefixes that vary. With no
// lines the answer is false, even for an empty part.
inline bool HasLine(const std::vector<std::string>& lines, std::string_view part) {
  return std::any_of(lines.begin(), lines.end(),
                     [&](const std::string& line) { return line.find(part) != line.npos; });
}

}  // namespace vorn

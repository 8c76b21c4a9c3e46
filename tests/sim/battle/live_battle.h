// A battle with its referee, against a base that doesn't shoot back. The attacker's squad is a
// vanguard and a beacon.
#pragma once

#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "foundation/logging/captured_log.h"
#include "foundation/time/world_time.h"
#include "model/context/demo_player.h"
#include "records/support/text_records.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {

// Holds the setup until the first call of World(), which hands it to a new TileWorld. Whatever
// shapes the battle, such as buildings, the signed-in side or a special host, therefore goes in
// first; Tick, Deploy and Building come after, since they go through World() and would build it
// too early.
template <class SetupKind = BattleWorldSetup>
class LiveBattle : public TestHost {
 public:
  static constexpr std::string_view kVanguard = "lum-vanguard-1";
  static constexpr std::string_view kBeacon = "lum-beacon-1";

  explicit LiveBattle(std::string moreConfig = {})
      : TestHost(kBuildings + moreConfig), unbuilt_(std::make_unique<SetupKind>(host)) {
    setup.players[WorldSetup::DEFENDER_IDX].faction = data->GetFactionConfigById("vorthane");
    setup.players[WorldSetup::ATTACKER_IDX].faction = data->GetFactionConfigById("lumarch");
    setup.shuttle.emplace(data->GetShuttleTemplateById("shuttle-1"));
    setup.shuttle->AddTroop(Troop(kVanguard), nullptr);
    setup.shuttle->AddTroop(Troop(kBeacon), nullptr);
  }

  // ---- Until the world is first used ----
  // Buildings are numbered from 1 in the order in which they are placed.
  void Place(std::string building, float x, float y) {
    config::LayoutEntity& entity = setup.layout.entities.emplace_back();
    entity.type = config::LayoutEntityType::Building;
    // Taken after the entry was appended, so the first building gets 1, the number under which
    // Building() finds it.
    entity.id = static_cast<uint32_t>(setup.layout.entities.size());
    entity.entityId = std::move(building);
    entity.x = x;
    entity.y = y;
    entity.building.Ensure();
  }
  // As that side, with a home base that the test fills.
  FakeHomeWorld& SignIn(int32_t side = WorldSetup::ATTACKER_IDX) {
    context.user = &user_.emplace(context);
    user_->clide = "me";
    user_->SetWorld(std::make_unique<FakeHomeWorld>());
    setup.players[static_cast<size_t>(side)].clide = "me";
    setup.players[static_cast<size_t>(side)].profile = context.user;
    return static_cast<FakeHomeWorld&>(*user_->World());
  }
  template <class Host>
  Host& Use() {
    host.SetBattle(std::make_unique<Host>());
    return static_cast<Host&>(host.Battle());
  }
  // A record of a script, in whose text "@kind" stands for the full name of that kind.
  template <class Record>
  Record Script(std::string_view text) const {
    std::string full;
    // Splitting at white space means that "@" counts at the start of a word alone, and that a
    // space must follow the kind: "@Kind {" works, "@Kind{" would pull the brace into the name.
    // Runs of blanks shrink to one, within quotes too.
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word; full += ' ') {
      full += word[0] == '@' ? "[com.tavrin.vorn.config." + word.substr(1) + "]" : word;
    }
    Record record = FromText<Record>(full);
    veskel::Link(record, data->Root());
    return record;
  }

  TileWorld& World() {
    // Moving the pointer leaves the setup object where it is, so the reference `setup` still
    // reaches it while the world lives. unbuilt_ is empty from here on: one LiveBattle makes one
    // world, and after DestroyWorld() nothing that goes through World() may be called.
    if (!world_) world_ = std::make_unique<TileWorld>(std::move(unbuilt_));
    return *world_;
  }
  void DestroyWorld() { world_.reset(); }
  BattleDirector& Director() { return *World().BattleDirector(); }
  WorldAttackerState& Attacker() { return *World().AttackerState(); }
  InputProvider& Player() { return *World().InputProvider(); }
  TileEntity& Building(uint32_t id) { return *World().Entities().GetEntityById(id); }
  const config::TroopTemplate& Troop(std::string_view id) const { return *data->GetTroopById(id); }

  void Tick(int ticks = 1) {
    for (int i = 0; i < ticks; ++i) World().Tick(Constants::WORLD_DELTA_TIME);
  }
  // How many it took; -1 when a thousand seconds were not enough.
  template <class Holds>
  int TicksUntil(Holds holds) {
    // The condition is asked before each tick, so 0 means that it held already. Ten thousand ticks
    // of a tenth of a second make the thousand seconds.
    for (int ticks = 0; ticks < 10'000; ++ticks, Tick()) {
      if (holds()) return ticks;
    }
    return -1;
  }
  bool Finished() { return Director().Stage() == BattleDirectorStage::Finished; }
  int TicksUntilFinished() {
    return TicksUntil([this] { return Finished(); });
  }

  // At the right edge. It takes a tick.
  TileEntity& Deploy(std::string_view troop, float y = 20) {
    // The last argument is the technique level. The unit is dereferenced right after the tick, so
    // the troop must be one that the battle accepts at this y.
    Player().AddTroopDeploy(43, y, Troop(troop), 2);
    Tick();
    return *World().GetOffensiveUnitById(troop);
  }

  // The lines of the determinism log that begin so, without their stamps.
  std::vector<std::string> Records(std::string_view prefix) {
    std::vector<std::string> records;
    std::istringstream lines(World().WorldSession().GetDebugLog());
    for (std::string line; std::getline(lines, line);) {
      // Cuts at the last " @", so an earlier one in the text survives. Without a stamp rfind gives
      // npos, and the line is kept whole.
      if (line.starts_with(prefix)) records.push_back(line.substr(0, line.rfind(" @")));
    }
    return records;
  }

 private:
  // The constructor appends a test's own config to this text, so additions can refer to these ids,
  // as a new building does that uses the upgrade path "shed".
  static inline const std::string kBuildings = R"(
      entityCommonTemplates { id: "keep" tags: "castle" physicalRadius: 0.9 }
      entityCommonTemplates { id: "shed" physicalRadius: 0.9 }
      buildingUpgradePaths { id: "keep" entityCommon_id: "keep" }
      buildingUpgradePaths { id: "shed" entityCommon_id: "shed" }
      buildings { id: "keep" buildingUpgradePath_id: "keep" type: BuildingType_Castle width: 2
                  height: 2 defensiveValue: 1 mana: 2 xpReward: 30 base_entity { hp: 1000000 } }
      buildings { id: "shed" buildingUpgradePath_id: "shed" type: BuildingType_Default width: 2
                  height: 2 defensiveValue: 1 mana: 1 xpReward: 4 base_entity { hp: 1000000 } })";

  // Declared ahead of the setup and the world, and so destroyed after them: the setup is given
  // this profile's address by SignIn().
  std::optional<UserProfile> user_;
  std::unique_ptr<SetupKind> unbuilt_;
  std::unique_ptr<TileWorld> world_;

 public:
  // Has to stand below unbuilt_, because members are initialised in the order of their declaration
  // and this one dereferences it.
  SetupKind& setup = *unbuilt_;
  CapturedLog log;
};

using Lines = std::vector<std::string>;

// A recorded input once more, as the player's tap would.
inline void Play(const model::PlayerInputTO& input, TileWorld& world) {
  // Each kind of order has its own branch. Ids are looked up in this world's data and
  // dereferenced, so the world needs the config with which the input was recorded. The end of a
  // battle has no branch; a caller who wants a retreat repeated must order it himself.
  InputProvider& taps = *world.InputProvider();
  const GameData& data = world.Data();
  if (const auto& tap = input.deployTroop) {
    taps.AddTroopDeploy(tap->x, tap->y, *data.GetTroopById(tap->troopId), tap->techniqueLevel);
  }
  if (const auto& tap = input.deployCombiner) {
    taps.AddCombinerDeploy(tap->x, tap->y, *data.GetCombinerLevelTemplateById(tap->combinerId));
  }
  if (const auto& tap = input.deployBoost) {
    taps.AddBoostDeploy(tap->x, tap->y, *data.GetBoostById(tap->boostId));
  }
  if (const auto& tap = input.unitTechnique) {
    taps.AddTechnique(tap->troopId, tap->x, tap->y, tap->techniqueId);
  }
  if (const auto& tap = input.combinerTechnique) {
    taps.AddCombinerTechnique(tap->combinerLevelTemplateId, tap->x, tap->y, tap->techniqueId);
  }
}

}  // namespace vorn

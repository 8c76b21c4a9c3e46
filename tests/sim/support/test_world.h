// A world to try one rule in: two sides, the entities of a battle, and no referee, so it goes on
// for as long as the test ticks it.
//
//   TestWorld field(R"(troops { id: "dummy" base_entity { hp: 100 } })");
//   TileEntity& troop = field.AddTroop("lum-vanguard-1", {5, 5});
//   TileEntity& tower = field.AddBuilding("mortar-1", {10, 5});
//   ASSERT_TRUE(field.TickUntil([&] { return tower.IsRemoved(); }));
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "config/game_data.h"
#include "foundation/math/vector2.h"
#include "model/context/model_context.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"

namespace vorn {

// The demo game with more records, written as in demo/config.
std::unique_ptr<GameData> DemoGameWith(std::string_view moreConfig);

// What a world stands on. Its clock shows `now`.
struct TestHost {
  explicit TestHost(std::string_view moreConfig = {});
  explicit TestHost(std::unique_ptr<GameData> ofData);

  void SetFeature(ClientFeatureType type, bool enabled) {
    context.clientFeatures.DebugForceFeatureEnabled(type, enabled);
  }

  const std::unique_ptr<GameData> data;
  DateTime now = UnixSecondsToDateTime(1'700'000'000);
  GameFeatures features;
  ModelContext context;
  WorldHost host;
};

enum class Side { Defender, Attacker };

class TestWorld : public TestHost {
 public:
  explicit TestWorld(std::string_view moreConfig = {});

  // It is built when it is first used; until then the setup, the rules, the switches and the
  // tunables may be changed. Its session keeps a determinism log.
  TileWorld& World();
  WorldSetup& Setup() { return world_ ? world_->Setup() : *setup_; }
  BattleRules rules;

  // Each with the next lasting id. They throw for an unknown template.
  TileEntity& AddTroop(std::string_view id, Vector2 center, Side side = Side::Attacker);
  TileEntity& AddBuilding(std::string_view id, Vector2 topLeft, Side side = Side::Defender);
  TileEntity& Add(const config::EntityTemplate* entity, Vector2 position, Side side);

  void Tick(int ticks = 1);
  // False if it still doesn't hold after so many ticks.
  bool TickUntil(const std::function<bool()>& holds, int maxTicks = 2000);

 private:
  std::unique_ptr<WorldSetup> setup_;
  std::unique_ptr<TileWorld> world_;
};

}  // namespace vorn

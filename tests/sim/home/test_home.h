// A user with a real home base, whose clock goes on with its ticks.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "foundation/time/world_time.h"
#include "model/profile/user_profile.h"
#include "records/support/text_records.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"

namespace vorn {

// A troop without a vehicle form, which walks 0.2 tiles in a tick.
inline constexpr char kWalker[] = R"(
  entityCommonTemplates { id: "walker" physicalRadius: 0.4 }
  troopIdentities { id: "walker" entityCommon_id: "walker" }
  troopUpgradePaths { id: "walker" troopIdentity_id: "walker" speed: 2 }
  troops { id: "walker-1" troopUpgradePath_id: "walker" base_entity { level: 1 hp: 10 } })";

// The text of a building in a layout.
inline std::string Standing(int id, const std::string& building, int x, int y,
                            const std::string& state = "") {
  return "entities { type: LayoutEntityType_Building id: " + std::to_string(id) + " entityId: \"" +
         building + "\" x: " + std::to_string(x) + " y: " + std::to_string(y) + " building { " +
         state + " } } ";
}

// Joins a host, its context and a user, and installs home bases so that loading a player builds
// his world. The context holds the address of the user member.
struct TestHome : TestHost {
  explicit TestHome(std::string_view moreConfig = kWalker) : TestHome(DemoGameWith(moreConfig)) {}
  explicit TestHome(std::unique_ptr<GameData> ofData) : TestHost(std::move(ofData)), user(context) {
    context.user = &user;
    InstallHomeBases(host);
  }

  // The layout replaces whatever layout the player record brings. Loading again replaces the
  // world, so references into the old one must not be used afterwards.
  void Load(config::VillageLayout layout, model::PlayerTO player = {}) {
    player.villageLayout = std::move(layout);
    user.PopulateFromTO(player, /*snapshot=*/false);
  }
  void Load(const std::string& layout) { Load(FromText<config::VillageLayout>(layout)); }

  // An empty base, unless one was loaded.
  TileWorld& World() {
    // Because of this a test may use the world without loading first, and every accessor that goes
    // through here gets one.
    if (!user.World()) Load("");
    return *FindHomeTileWorld(user);
  }
  EditMode& Editing() { return *World().FindComponent<EditMode>(); }
  WorldEditor& Editor() { return *World().FindComponent<WorldEditor>(); }
  // Looks the building up anew at each call, which matters after an upgrade has swapped its
  // entity. The id must exist, as nothing is checked; At returns a pointer instead.
  EntityBuilding& Building(uint32_t id) {
    return *World().Entities().GetEntityById(id)->Building();
  }

  TileEntity* At(int32_t id) { return FindHomeBuilding(user, id); }
  const config::BuildingTemplate& Kind(std::string_view id) { return *data->GetBuildingById(id); }

  void Select(const std::vector<int32_t>& ids) {
    // Clearing first makes the selection exactly the ids given, in their order.
    Editor().Selection().ClearSelection();
    for (const int32_t id : ids) Editor().Selection().AddSelection(At(id));
  }
  void Refill() {
    user.resources.Add(config::ResourceType::Gold, 1'000'000);
    user.resources.Add(config::ResourceType::Alloy, 1'000'000);
  }

  TileEntity& AddTroop(std::string_view id, Vector2 center) {
    return World().Factory().Add(*data->GetTroopById(id), *World().DefensiveOwner(), 0,
                                 ToVector3(center));
  }
  ShuttleNavigation& AddShuttle(Vector3 pad) {
    const TileEntity* entity = World().Entities().CreateShuttle(
        data->GetShuttleTemplateById("shuttle-1"), *World().DefensiveOwner());
    ShuttleNavigation& shuttle = *entity->FindComponent<ShuttleNavigation>();
    // The pad is set before the state, so that the shuttle has a place to stand when it is told
    // that it has landed.
    shuttle.SetLandingPosition(pad);
    shuttle.SetState(ShuttleNavigation::State::LandedAtHome);
    return shuttle;
  }

  void Tick(int ticks = 1) {
    for (int i = 0; i < ticks; ++i) {
      // The clock moves before the world does, so whatever reads the time during a tick sees its
      // end. Ten ticks make a second.
      now += std::chrono::milliseconds(100);
      World().Tick(Constants::WORLD_DELTA_TIME);
    }
  }
  bool TickUntil(const std::function<bool()>& holds, int maxTicks = 2000) {
    // The condition is checked before each tick, so one that holds already costs no time. By
    // default it gives up after 2000 ticks, or 200 seconds, and the last check tells which it was.
    for (int i = 0; i < maxTicks && !holds(); ++i) Tick();
    return holds();
  }

  // As a member it is destroyed before the TestHost base, whose context it was built with.
  UserProfile user;
};

// The animation events of an entity so far.
struct Animations {
  explicit Animations(TileEntity& entity)
      : subscription(entity.onAnimationEvent.Subscribe(
            [this](std::string_view name) { names.emplace_back(name); })) {}

  std::vector<std::string> names;
  Subscription subscription;
};

}  // namespace vorn

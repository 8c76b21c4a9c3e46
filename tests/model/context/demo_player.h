// A player of the demo game who has a home base, for tests of the rules. The tests say what stands
// there and what it can store.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "system/files/packaged_resources.h"

namespace vorn {

// Read once and shared by all who ask, so building many players stays cheap. The reference holds
// until the program ends.
inline const GameData& DemoGame() {
  static const auto data = GameData::FromBytes(PackagedResources().Read("gameconfig").value());
  return *data;
}

// A home base in memory. Tests set its public fields directly, and the rules read them back
// through the HomeWorld interface. Nothing is worked out from the buildings except the counts, so
// a test that needs a castle level, for example, sets castleLevel itself.
class FakeHomeWorld : public HomeWorld {
 public:
  std::vector<HomeBuilding> buildings;
  const config::FactionConfig* faction = nullptr;
  int32_t castleLevel = 3;
  int32_t builders = 2;
  int32_t buildersInUse = 0;
  std::map<config::ResourceType, int32_t> caps;  // none for the others
  config::VillageLayout layout;
  std::map<int32_t, const config::TroopTemplate*> assignedTroops;
  std::map<int32_t, std::shared_ptr<PowerCore>> cores;

  // Gives its id.
  int32_t Build(const config::BuildingTemplate& building) {
    // Ids begin at 1 and follow the number of buildings, so they stay unique as long as a test
    // removes none.
    const auto id = static_cast<int32_t>(buildings.size()) + 1;
    // Keeps a pointer to the template, which must outlive this world. Those of DemoGame do.
    buildings.push_back({.id = id, .building = &building});
    return id;
  }

  std::vector<HomeBuilding> Buildings() const override { return buildings; }
  int32_t CountMatching(const config::BuildingSelector& selector) const override {
    return Count([&](const config::BuildingTemplate& building) {
      // A selector without an upgrade path matches each building. Its other conditions, if it has
      // some, are not looked at here.
      return selector.upgradePath_id.empty() ||
             selector.upgradePath_id == building.buildingUpgradePath_id;
    });
  }
  int32_t CountByUpgradePath(const config::BuildingUpgradePath& upgradePath) const override {
    return Count([&](const config::BuildingTemplate& building) {
      return building.buildingUpgradePath_id == upgradePath.id;
    });
  }
  bool HasBuildingOfType(config::BuildingType type) const override {
    return Count([&](const config::BuildingTemplate& building) { return building.type == type; }) >
           0;
  }

  const config::FactionConfig* Faction() const override { return faction; }
  int32_t CastleLevel() const override { return castleLevel; }
  int32_t NumBuilders() const override { return builders; }
  int32_t NumBuildersInUse() const override { return buildersInUse; }

  int32_t GetResourceCap(config::ResourceType type) const override {
    const auto cap = caps.find(type);
    // A type without an entry in caps gives -1 and not 0, which would mean that nothing can be
    // stored.
    return cap == caps.end() ? -1 : cap->second;
  }
  void OnResourceGained(config::ResourceType, int32_t) override {}

  PlacedBuilding PlaceReward(const config::BuildingTemplate& building) override {
    // A reward really stands in the base afterwards and is counted like a building that the test
    // has placed.
    return {.id = Build(building), .position = {}, .workStartTime = {}};
  }
  void SetAssignedTroop(int32_t building, const config::TroopTemplate* troop) override {
    assignedTroops[building] = troop;
  }
  void SetPowerCore(int32_t building, std::shared_ptr<PowerCore> core) override {
    cores[building] = std::move(core);
  }

  config::VillageLayout WriteLayout() const override { return layout; }
  void CancelEditMode() override {}

 private:
  template <class Matches>
  int32_t Count(Matches matches) const {
    return static_cast<int32_t>(
        std::count_if(buildings.begin(), buildings.end(),
                      [&](const HomeBuilding& standing) { return matches(*standing.building); }));
  }
};

// A signed-in player with an empty base and a clock that the test moves by hand. The context's
// callbacks and the profile refer back to this object, so it must stay where it was made.
struct DemoPlayer {
  explicit DemoPlayer(const GameData& data = DemoGame()) : context(data, features), user(context) {
    context.user = &user;
    // Reads the member at each call, so a change to now takes effect at once.
    context.now = [this] { return now; };
    // A world made from a layout keeps it, so WriteLayout gives back what was loaded.
    context.ports.makeHomeWorld = [](const config::VillageLayout& layout, PlayerProfile&) {
      auto world = std::make_unique<FakeHomeWorld>();
      world->layout = layout;
      return world;
    };
    user.SetWorld(std::make_unique<FakeHomeWorld>());
  }

  // The cast holds because both the constructor and makeHomeWorld create a FakeHomeWorld.
  FakeHomeWorld& World() { return static_cast<FakeHomeWorld&>(*user.World()); }

  DateTime now = UnixSecondsToDateTime(1'700'000'000);
  GameFeatures features;
  // Declared after features, which it is built with, and before user, which is built with it.
  // Members are destroyed in reverse, so the profile goes first.
  ModelContext context;
  UserProfile user;
};

}  // namespace vorn

/*
 * Sets up a world on the demo game's config for tests to fill and tick by hand. TestHost holds the
 * data, the clock and the host; TestWorld adds a setup with two factions and turns it into a world
 * at the first call of World(). Adding an entity or ticking makes that call, so rules and switches
 * have to be set before either.
 */
#include "sim/support/test_world.h"

#include <stdexcept>

#include "foundation/time/world_time.h"
#include "records/support/text_records.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/factories/entity_factories.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

class LoggingSession : public WorldSession {
 public:
  bool RecordDeterminismLogs() const override { return true; }
};

class OpenFieldSetup : public WorldSetup {
 public:
  // Holds a reference to the rules, not a copy, so changes that a test makes after the constructor
  // still count when the world asks for them.
  OpenFieldSetup(WorldHost& host, const BattleRules& rules) : WorldSetup(host), rules_(rules) {}

  config::WorldType GetWorldType() const override { return config::WorldType::BattleWorldType; }
  EntityFactory& MakeFactory(TileWorld& world) const override {
    return world.New<BattleEntityFactory>();
  }
  WorldSession& MakeSession(TileWorld& world) const override { return world.New<LoggingSession>(); }
  BattleRules GetRules() const override { return rules_; }

 private:
  const BattleRules& rules_;
};

}  // namespace

std::unique_ptr<GameData> DemoGameWith(std::string_view moreConfig) {
  // The file is read once per process, but each call parses it again, so every test gets game data
  // of its own.
  static const std::string demo = PackagedResources().Read("gameconfig").value();
  return GameData::FromBytes(TextToBytes(config::GameConfig::kType, moreConfig, demo));
}

TestHost::TestHost(std::string_view moreConfig) : TestHost(DemoGameWith(moreConfig)) {}

TestHost::TestHost(std::unique_ptr<GameData> ofData)
    : data(std::move(ofData)), context(*data, features), host(context) {
  // Read at each call, so a test moves time by changing `now`; ticks leave it alone. The lambda
  // keeps `this`, so the host must stay where it was built.
  context.now = [this] { return now; };
}

TestWorld::TestWorld(std::string_view moreConfig)
    : TestHost(moreConfig), setup_(std::make_unique<OpenFieldSetup>(host, rules)) {
  setup_->players[WorldSetup::DEFENDER_IDX].faction = data->GetFactionConfigById("vorthane");
  setup_->players[WorldSetup::ATTACKER_IDX].faction = data->GetFactionConfigById("lumarch");
}

TileWorld& TestWorld::World() {
  // This empties setup_, which is why Setup() asks the world from then on.
  if (!world_) world_ = std::make_unique<TileWorld>(std::move(setup_));
  return *world_;
}

TileEntity& TestWorld::AddTroop(std::string_view id, Vector2 center, Side side) {
  return Add(data->GetTroopById(id), center, side);
}

TileEntity& TestWorld::AddBuilding(std::string_view id, Vector2 topLeft, Side side) {
  TileEntity& entity = Add(data->GetBuildingById(id), topLeft, side);
  // As one of a layout: it stands finished.
  config::LayoutEntity finished;
  finished.id = entity.Uid();
  // An empty building state: present, but with no work or charge in it.
  finished.building.Ensure();
  entity.PopulateFromLayoutTO(finished);
  return entity;
}

TileEntity& TestWorld::Add(const config::EntityTemplate* entity, Vector2 position, Side side) {
  if (!entity) throw std::invalid_argument("The config has no such template.");
  EntityOwner* owner = side == Side::Attacker ? World().OffensiveOwner() : World().DefensiveOwner();
  EntityFactory& factory = World().Factory();
  return factory.Add(*entity, *owner, factory.GenerateId(), ToVector3(position));
}

void TestWorld::Tick(int ticks) {
  for (int i = 0; i < ticks; ++i) World().Tick(Constants::WORLD_DELTA_TIME);
}

bool TestWorld::TickUntil(const std::function<bool()>& holds, int maxTicks) {
  // Asked before each tick, so a condition that holds already costs none. It is asked once more at
  // the end and must bear being repeated.
  for (int i = 0; i < maxTicks && !holds(); ++i) Tick();
  return holds();
}

}  // namespace vorn

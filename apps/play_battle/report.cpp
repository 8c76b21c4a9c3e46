/*
 * Turns a finished battle into a short text: who attacked with what, who won, what fell, what was
 * taken and how long it took. Report reads two sources, the result with its recorded inputs and
 * the world as the battle left it, and the helpers each build one phrase from one of them. Nothing
 * is played here.
 */
#include "report.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "foundation/text/number_text.h"
#include "foundation/time/world_time.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using model::BattleResultTO;
using InputType = model::PlayerInputTO::Type;

auto CountInputs(const BattleResultTO& result, InputType type) {
  return std::ranges::count(result.replay->inputs, type, &model::PlayerInputTO::type);
}

// The plural is made by adding an s, so `thing` must be a word that allows it: 1 gives "1 troop",
// 0 gives "0 troops".
std::string Counted(int64_t count, std::string_view thing) {
  return fmt::format("{} {}{}", count, thing, count == 1 ? "" : "s");
}

// Kinds without an input are left out: 12 troops, no combiner and 1 boost read "12 troops, 1
// boost".
std::string Forces(const BattleResultTO& result) {
  std::vector<std::string> parts;
  const auto add = [&](int64_t count, std::string_view thing) {
    if (count > 0) parts.push_back(Counted(count, thing));
  };
  add(CountInputs(result, InputType::DeployTroop), "troop");
  add(CountInputs(result, InputType::DeployCombiner), "combiner");
  add(CountInputs(result, InputType::UnitTechnique) +
          CountInputs(result, InputType::CombinerTechnique),
      "technique");
  add(CountInputs(result, InputType::DeployBoost), "boost");
  return fmt::format("{}", fmt::join(parts, ", "));
}

// Walks the layout of the setup instead of the world's entities, so that buildings which are gone
// from the world still count in the totals. Entries that are no building are passed over.
std::string Fallen(const TileWorld& world) {
  struct Tally {
    int fallen = 0;
    int all = 0;
  } buildings, walls;
  for (const config::LayoutEntity& placed : world.Setup().layout.entities) {
    const config::BuildingTemplate* building = world.Data().GetBuildingById(placed.entityId);
    if (!building) continue;
    // entityId above names the kind of building, id this one placed piece.
    const TileEntity* entity = world.Entities().GetBuildingEntityById(placed.id);
    Tally& tally = IsWall(building) ? walls : buildings;
    ++tally.all;
    if (!entity || entity->IsRemoved()) ++tally.fallen;
  }
  return fmt::format("{} of {}, {} of {} of wall", buildings.fallen,
                     Counted(buildings.all, "building"), walls.fallen, Counted(walls.all, "piece"));
}

std::string Taken(const BattleResultTO& result) {
  std::vector<std::string> parts;
  for (const config::Resource& loot : GetRaidedResources(result)) {
    parts.push_back(fmt::format("{} {}", AddCommasToNumber(loot.amount), Name(loot.type)));
  }
  // Told even when it is 0, so the phrase isn't empty after a battle without loot.
  int64_t experience = 0;
  for (const auto& earned : result.troopsExperienceEarned) experience += earned.xpEarned;
  parts.push_back(AddCommasToNumber(experience) + " experience");
  return fmt::format("{}", fmt::join(parts, ", "));
}

}  // namespace

std::string Report(const RecordedBattle& finished, std::chrono::duration<double> took) {
  const TileWorld& world = finished.World();
  const BattleResultTO result = finished.Result();
  const std::string& attacker = world.Setup().Attacker()->name;
  const std::string& defender = world.Setup().Defender()->name;
  // The cast drops fractions: 187.9 becomes 187 and is printed as 3:07.
  const auto clock = static_cast<int>(world.BattleDirector()->TimeSinceStart());
  // Ticks have a fixed length, so this doesn't depend on the machine. 180 simulated seconds played
  // in 0.09 s are reported as 90.0 ms and 2000 times as fast.
  const double simulatedSeconds = finished.TicksPlayed() * double{Constants::WORLD_DELTA_TIME};

  std::string text = fmt::format("{} attacks {} with {}.\n", attacker, defender, Forces(result));
  // castleDestruction is a fraction, so 0.25 leaves the castle 75% of its health.
  text += result.attackerWon
              ? fmt::format("  winner  {}: the castle fell\n", attacker)
              : fmt::format("  winner  {}: the castle stands, at {:.0f}% of its health\n", defender,
                            100 * (1 - result.castleDestruction));
  text += fmt::format("  fell    {}% of the base: {}\n", result.destruction, Fallen(world));
  text += fmt::format("  taken   {}\n", Taken(result));
  text +=
      fmt::format("  time    {}:{:02} on the battle's clock, {:.1f} ms here ({} times as fast)\n",
                  clock / 60, clock % 60, took.count() * 1000,
                  AddCommasToNumber(static_cast<int64_t>(simulatedSeconds / took.count())));
  return text;
}

}  // namespace vorn

// How fast paths are found across the demo's bases, from all round the edge to every building, for
// a troop that fights hand to hand and for one that needs a line of sight. Its peer is A* as the
// textbooks have it, on the same maps and with the same costs.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <limits>
#include <memory>
#include <queue>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "foundation/time/world_time.h"
#include "model/context/model_context.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/movement/paths/path_finder.h"
#include "sim/movement/paths/troop_path_finder_controls.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

// A binary heap that takes a node again rather than lowering its key, and fresh arrays each time.
PathPoints TextbookSearch(const TileMap& map, Vector2 from, Vector2 to,
                          TroopPathFinderControls& controls, uint64_t& expanded) {
  const TileArea& grid = map.Grid();
  // The bounds of the area are inclusive, hence the one more here and in the width.
  const int height = grid.maxY - grid.minY + 1;
  const auto count = static_cast<size_t>((grid.maxX - grid.minX + 1) * height);
  // Tiles are numbered column by column: in an area that starts at 0, 0 and is 50 high, tile 2, 3
  // has number 103.
  const auto number = [&](const TileContainer& tile) {
    return (tile.X() - grid.minX) * height + (tile.Y() - grid.minY);
  };
  std::vector<float> costSoFar(count, std::numeric_limits<float>::infinity());
  std::vector<const TileContainer*> cameFrom(count);
  std::vector<char> closed(count);
  using Entry = std::pair<float, const TileContainer*>;
  // A priority queue has its greatest entry on top, so the order is turned round to get the
  // cheapest.
  const auto dearer = [](const Entry& a, const Entry& b) { return a.first > b.first; };
  std::priority_queue<Entry, std::vector<Entry>, decltype(dearer)> open(dearer);

  const TileContainer* start = map.Get(from.x, from.y);
  const TilePosition goal = map.Get(to.x, to.y)->Position();
  costSoFar[number(*start)] = 0;
  open.emplace(0, start);
  while (!open.empty()) {
    const TileContainer& tile = *open.top().second;
    open.pop();
    // A tile is queued again whenever a cheaper way to it turns up. Its cheapest entry comes out
    // first and closes it; the others are dropped here, before they are counted as expanded.
    if (std::exchange(closed[number(tile)], true)) continue;
    // The path may also end short of the goal, on a tile that the controls accept.
    if (tile.Position() == goal || controls.AcceptEnRouteTile(tile, goal)) {
      PathPoints path;
      // The start has no predecessor, which ends the walk. The points are gathered from the end
      // back to the start, so they are reversed afterwards.
      for (const TileContainer* step = &tile; step; step = cameFrom[number(*step)]) {
        path.push_back(step->PathPoint());
      }
      std::reverse(path.begin(), path.end());
      return path;
    }
    ++expanded;
    for (int dx = -1; dx <= 1; ++dx) {
      for (int dy = -1; dy <= 1; ++dy) {
        const TileContainer* next = map.Get(tile.X() + dx, tile.Y() + dy);
        // Skips what lies outside the map, and also the tile itself, at 0, 0, which was closed
        // above.
        if (!next || closed[number(*next)]) continue;
        const bool diagonal = dx != 0 && dy != 0;
        // Besides the next tile, a step gets the two at its corners: from 4, 4 to 5, 5 these are
        // 4, 5 and 5, 4. For a straight step they are the tile itself and the next one.
        const PathStep step{*next, diagonal, *map.Get(tile.X(), next->Y()),
                            *map.Get(next->X(), tile.Y())};
        const float cost = costSoFar[number(tile)] + (diagonal ? 1.4142135f : 1) +
                           controls.GetTileCost(*next) + controls.GetPassingCost(step);
        // As the costs begin at infinity, a step that costs infinity is never taken. An equal cost
        // doesn't queue the tile again either.
        if (cost < costSoFar[number(*next)]) {
          costSoFar[number(*next)] = cost;
          cameFrom[number(*next)] = &tile;
          // Only the queue's key has the estimate of the remaining way in it; costSoFar must stay
          // without, since later steps add to it.
          open.emplace(cost + controls.GetDistToGoal(next->Position(), goal), next);
        }
      }
    }
  }
  return {};
}

// A base that nobody attacks.
class QuietSetup : public WorldSetup {
 public:
  using WorldSetup::WorldSetup;

  config::WorldType GetWorldType() const override { return config::WorldType::BattleWorldType; }
  EntityFactory& MakeFactory(TileWorld& world) const override {
    return world.New<BattleEntityFactory>();
  }
  WorldSession& MakeSession(TileWorld& world) const override { return world.New<WorldSession>(); }
};

// Owns nothing: the map belongs to a world, so main keeps the worlds until all searches are done.
struct Request {
  TileMap* map;
  TroopPathFinderControls* controls;
  Vector2 from;
  Vector2 to;
};

// Three places along each of the four sides make twelve starts, each one tile in from the edge.
// With a side of 50 the first four are 10, 1 and 10, 49 and 1, 10 and 49, 10. Every start is
// paired with every building that isn't a wall.
void AddRequests(TileWorld& world, const char* troopId, std::vector<Request>& requests) {
  const float side = static_cast<float>(world.Tiles().Width());
  for (const float along : {0.2f * side, 0.5f * side, 0.8f * side}) {
    for (const Vector2 from :
         {Vector2{along, 1}, {along, side - 1}, {1, along}, {side - 1, along}}) {
      TileEntity& troop = world.Factory().Add(*world.Data().GetTroopById(troopId),
                                              *world.OffensiveOwner(), 0, ToVector3(from));
      // The controls are made for one troop, so each start has a troop and controls of its own,
      // shared by all requests from there.
      auto& controls = world.New<TroopPathFinderControls>(
          troop, world.UnSyncedRandom().Range(1, 100000), TroopPathParams{});
      for (const TileEntity* entity : world.Entities().All()) {
        if (!entity->Building() || entity->IsWall()) continue;
        requests.push_back({&world.Tiles(), &controls, from, ToVector2(entity->CenterPosition())});
      }
    }
  }
}

// Of the processor, so that other programs count for less.
template <class Search>
double SecondsFor(const std::vector<Request>& requests, Search search) {
  const std::clock_t start = std::clock();
  for (const Request& request : requests) {
    // An empty path ends the whole program, so a search can't seem fast by giving up. This also
    // checks the textbook search on the same requests.
    if (search(request).empty()) {
      std::fprintf(stderr, "a path was not found\n");
      std::exit(1);
    }
  }
  return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

}  // namespace

int main() {
  const auto data = GameData::FromBytes(PackagedResources().Read("gameconfig").value());
  ModelContext context(*data);
  WorldHost host(context);
  std::vector<std::unique_ptr<TileWorld>> worlds;
  std::vector<Request> requests;
  for (const char* level : {"ridge-camp", "long-wall"}) {
    config::VillageLayout layout = *data->GetCampaignLevelById(level)->layout;
    // The layout is a copy, as the game data is const. Its own troops are taken out, and the only
    // ones that AddRequests then adds are those that search.
    std::erase_if(layout.entities, [](const config::LayoutEntity& entity) {
      return entity.type == config::LayoutEntityType::Troop;
    });
    // The worlds are held by pointer so that they stay in place when the list grows; requests of
    // the first one point into it while the second is added.
    TileWorld& world = *worlds.emplace_back(
        std::make_unique<TileWorld>(std::make_unique<QuietSetup>(host, std::move(layout))));
    for (int tick = 0; tick < 10; ++tick)
      world.Tick(Constants::WORLD_DELTA_TIME);  // lines of sight
    for (const char* troop : {"lum-vanguard-1", "lum-beacon-1"})
      AddRequests(world, troop, requests);
  }

  constexpr int kRounds = 15;  // in turns; the best of each counts
  double ours = std::numeric_limits<double>::max();
  double textbook = ours;
  uint64_t textbookNodes = 0;
  for (int round = 0; round < kRounds; ++round) {
    // Both searches run in every round, so a slower spell of the machine is likely to hit both and
    // not just one.
    ours = std::min(ours, SecondsFor(requests, [](const Request& request) {
                      return request.map->FindPath(request.from, request.to, *request.controls);
                    }));
    textbook = std::min(textbook, SecondsFor(requests, [&](const Request& request) {
                          return TextbookSearch(*request.map, request.from, request.to,
                                                *request.controls, textbookNodes);
                        }));
  }
  uint64_t nodes = 0;
  // Read once after all rounds, so it is divided by kRounds below, as textbookNodes is. For
  // example, 3,000,000 nodes in 15 rounds are 200,000 a round, and with a best round of 0.1 s that
  // makes 2,000,000 a second.
  for (const auto& world : worlds) nodes += world->Tiles().Finder().NodesExpanded();

  std::printf("path.searches_per_s %.0f\n", static_cast<double>(requests.size()) / ours);
  std::printf("path.nodes_per_s %.0f\n", static_cast<double>(nodes) / kRounds / ours);
  std::printf("path.textbook_nodes_per_s %.0f\n",
              static_cast<double>(textbookNodes) / kRounds / textbook);
  // Above 1, ours is faster: 0.3 s for the textbook and 0.1 s for ours print 3.00.
  std::printf("path.vs_textbook %.2f\n", textbook / ours);
}

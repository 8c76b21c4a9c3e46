// References and look-ups by id, on a config of a few records.
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "records/config/game.h"
#include "records/config/lang.h"
#include "records/record.h"

namespace veskel {
namespace {

using namespace vorn::config;

// Sets only the ids; the pointers behind links() are for Link to fill.
VillagerPathNode Node(const std::string& id, std::vector<std::string> links) {
  VillagerPathNode node;
  node.id = id;
  node.links_id = std::move(links);
  return node;
}

// Holds a config together with the root that knows it. The root keeps the config's address, so a
// copy of this struct would have a root that points to the other one's config.
struct Linked {
  GameConfig config;
  VeskelRoot root;

  explicit Linked(GameConfig unlinked) : config(std::move(unlinked)) {
    // The config is registered once it lies in its final place, and before Link, which looks up
    // the ids through the root.
    root.Register(config);
    Link(config, root);
  }
};

TEST(Link, FindsRecordsById) {
  GameConfig unlinked;
  unlinked.villagerPaths = {Node("gate", {}), Node("well", {}), Node("gate", {})};
  // Before linking, a look-up throws instead of returning null, so a forgotten Link can't pass for
  // an unknown id.
  EXPECT_THROW(unlinked.GetVillagerPathById("gate"), std::logic_error);

  const Linked game(std::move(unlinked));
  const auto& nodes = game.config.villagerPaths;
  EXPECT_EQ(game.config.GetVillagerPathById("gate"), &nodes[2]) << "the later one counts";
  EXPECT_EQ(game.config.GetVillagerPathById("tower"), nullptr);
  // Ids count per type: "gate" is a node here, but no ability.
  EXPECT_EQ(game.config.GetAbilityById("gate"), nullptr);
  const std::vector<std::string> ids = {"well", "tower", "gate"};
  // The list keeps the length and order of the ids, with null in the place of an unknown one.
  EXPECT_EQ(game.config.GetVillagerPathsList(ids),
            (std::vector<const VillagerPathNode*>{&nodes[1], nullptr, &nodes[2]}));
}

TEST(Link, ResolvesReferencesWhereverTheyStand) {
  GameConfig unlinked;
  // "gate" names a later record, an unknown one and itself, so links can't depend on the order of
  // the records.
  unlinked.villagerPaths = {Node("gate", {"well", "tower", "gate"}), Node("well", {})};
  unlinked.mavelAssets.emplace_back().id = "icon";
  unlinked.factionConfigs.emplace_back().id = "north";

  // In the base of a kind, in the kind itself, and in what it holds.
  PromptAction prompt;
  prompt.prefab_id = "icon";
  RequirementCombinator both;
  both.id = "both";
  // A requirement that names itself must not send Link round in a circle.
  both.requirements_id = {"both"};
  unlinked.requirements = {both};
  prompt.onClosed.emplace_back().requirement_id = "both";
  unlinked.actionGroups.emplace_back().actionItems.emplace_back().actions = {prompt};
  // In the block of a base.
  unlinked.troops.emplace_back().stats.emplace_back().icon_id = "icon";

  const Linked game(std::move(unlinked));
  const GameConfig& config = game.config;
  const auto& nodes = config.villagerPaths;
  EXPECT_EQ(nodes[0].links(),
            (std::vector<const VillagerPathNode*>{&nodes[1], nullptr, &nodes[0]}));
  // The action lies in the list as its base type, so it has to be turned back into its kind before
  // its own fields can be reached.
  const auto* linked = As<PromptAction>(config.actionGroups[0].actionItems[0].actions[0].get());
  ASSERT_TRUE(linked);
  EXPECT_EQ(linked->prefab(), &config.mavelAssets[0]);
  EXPECT_EQ(linked->onClosed[0].requirement(), config.requirements[0].get());
  EXPECT_EQ(config.troops[0].stats[0].icon(), &config.mavelAssets[0]);
}

TEST(Link, CopiesPointWhereTheOriginalDoes) {
  GameConfig unlinked;
  unlinked.villagerPaths = {Node("gate", {"well"}), Node("well", {})};
  Linked game(std::move(unlinked));
  const VillagerPathNode* const well = &game.config.villagerPaths[1];

  const Box<VillagerPathNode> copy = Box<VillagerPathNode>(game.config.villagerPaths[0]);
  // Even a copy of the copy points to the node in the config, not to a node of its own.
  EXPECT_EQ(Box<VillagerPathNode>(copy)->links()[0], well);

  // A database keeps its records where they are when it moves, but a copy has others.
  const GameConfig copied = game.config;
  // Equal goes by content, so being unlinked makes no difference to it.
  EXPECT_TRUE(Equal(copied, game.config));
  EXPECT_THROW(copied.GetVillagerPathById("well"), std::logic_error);
  const GameConfig moved = std::move(game.config);
  // The nodes kept their addresses in the move, so pointers taken before it still hold.
  EXPECT_EQ(moved.GetVillagerPathById("well"), well);
}

TEST(Link, NeedsTheDatabase) {
  FactionConfig faction;
  faction.icon_id = "icon";
  VeskelRoot root;
  // An id is set, but the root has no database to look it up in. Without an id, as below, none is
  // needed.
  EXPECT_THROW(Link(faction, root), NoTableError);
  faction.icon_id.clear();
  EXPECT_NO_THROW(Link(faction, root));

  // The later database of a type takes the place of the earlier one.
  vorn::langconfig::LangConfig first, second;
  root.Register(first);
  root.Register(second);
  EXPECT_EQ(root.GetDb<vorn::langconfig::LangConfig>(), &second);
  EXPECT_EQ(root.GetDb<GameConfig>(), nullptr);
}

TEST(Link, SetsReferences) {
  MavelAsset asset;
  asset.id = "icon";
  FactionConfig faction;
  // Sets the id and the pointer together, so that the two can't disagree; null clears both.
  SetReference(faction.icon_id, faction.icon_, &asset);
  EXPECT_EQ(faction.icon_id, "icon");
  EXPECT_EQ(faction.icon(), &asset);
  // The type is spelled out because it can't be deduced from nullptr.
  SetReference<MavelAsset>(faction.icon_id, faction.icon_, nullptr);
  EXPECT_EQ(faction.icon_id, "");
  EXPECT_EQ(faction.icon(), nullptr);
}

}  // namespace
}  // namespace veskel

/*
 * Carries out the actions by which scripts move the player about. RegisterNavigationActions binds
 * a handler to each action's type in the session's runner. The handlers pass control on to scene
 * transitions, dialogs, the replay or the URL opener; only the building upgrade leaves a routine
 * behind, which the session runs until the work is finished. A handler that lacks what it needs,
 * such as a level or the home world, returns without a word.
 */
#include "screens/scripts/navigation_action_runners.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "foundation/text/url_escape.h"
#include "model/alliance/alliance.h"
#include "model/progress/user_campaign.h"
#include "net/commands/home/building_work_commands.h"
#include "records/config/action.h"
#include "screens/battle/replay/replay_attack.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

void GoHome(const config::GotoHomeworldAction&) {
  if (!Scenes().AtHomeLand()) Scenes().GoToHomeWorld();
}

// ---- Campaign levels ----

const config::CampaignGroup* FindCampaignGroup(const config::CampaignLevel& level) {
  const auto& groups = Data().campaignGroups;
  // If several groups hold the level, the first one counts.
  const auto group = std::ranges::find_if(groups, [&](const config::CampaignGroup& each) {
    return std::ranges::any_of(each.campaignNodes, [&](const auto& node) {
      return SameRecord(node.campaignLevel(), &level);
    });
  });
  return group == groups.end() ? nullptr : &*group;
}

// Goes from the level to its group in the config, and by that group's id to the user's progress.
// Null if no group has the level, or if the user has no such group or node.
PlayerCampaignNode* FindNode(const config::CampaignLevel& level) {
  const config::CampaignGroup* group = FindCampaignGroup(level);
  PlayerCampaignGroup* progress = group ? User().Campaign().FindGroup(group->id) : nullptr;
  if (!progress) return nullptr;
  const auto node = std::ranges::find_if(progress->Nodes(), [&](const PlayerCampaignNode& each) {
    return SameRecord(each.Template().campaignLevel(), &level);
  });
  return node == progress->Nodes().end() ? nullptr : &*node;
}

void GoToCampaign(const config::GotoCampaignAction& action) {
  if (!action.level()) return;
  // A level that is part of the user's campaign is played through its node; one that isn't gets a
  // world setup of its own.
  if (PlayerCampaignNode* node = FindNode(*action.level())) {
    return node->Play(/*onlyIfPlayable=*/false);
  }
  Scenes().GoToWorldSetup(std::make_unique<CampaignWorldSetup>(Online().Host(), *action.level()));
}

// ---- Screens ----

void GoToShop(const config::GotoShopAction& action) {
  if (action.shopCategory()) {
    ShopDialog::ShowCategory(*action.shopCategory());
  } else {
    ShopDialog::Show();
  }
}

void ShowReplay(const config::ShowReplayAction& action) {
  StartReplayAttack({.id = {.attackClide = action.attackerClide,
                            .replayId = action.replayId,
                            .battleType = action.battleType},
                     .recordScreen = action.recordScreen});
}

// ---- The home base ----

// Only that upgrade: the player may have paid to end it at once, and begun the next.
FrameRoutine FinishLevelUp(int32_t buildingId, const config::BuildingTemplate* target) {
  // Looked up by id in each round, since the entity may be gone after a wait. The routine then
  // simply ends.
  while (const TileEntity* entity = FindHomeBuilding(User(), buildingId)) {
    EntityBuilding& building = *entity->Building();
    if (building.UpgradeTarget() != target) break;
    if (building.CanFinishWork()) {
      FinishBuildingWorkCommand::Enqueue(Online(), building);
      break;
    }
    // With 90 s left it wakes after 90 s and checks again; if the work still can't be finished, it
    // waits for the rest.
    co_await Seconds(std::chrono::duration<float>(building.GetTimeRemainingToFinish()).count());
  }
}

void LevelUpBuilding(const config::LevelUpBuildingAction& action) {
  const WorldView* view = WorldView::Current();
  TileWorld* world = view ? view->World() : nullptr;
  // The world in view must be both the primary one and the user's home, so nothing is upgraded
  // while he is elsewhere.
  if (!world || world != PrimaryWorld() || world != FindHomeTileWorld(User())) return;
  for (TileEntity* entity : world->Entities().All()) {
    if (entity->IsRemoved() || !entity->Matches(action.selector.get())) continue;
    EntityBuilding& building = *entity->Building();
    const config::BuildingTemplate* next = building.FindNextLevel();
    // Ends the search instead of trying the next match: if the first of two matching buildings has
    // no further level, the second isn't upgraded either.
    if (!next) return;
    // The routine outlives this call, so it gets the id and not the entity.
    const int32_t id = entity->Id();
    StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), building, next);
    // The session runs it, so it doesn't depend on the view that was current here.
    Session::Instance().Start(FinishLevelUp(id, next));
    return;
  }
}

}  // namespace

std::string GetAddress(const config::GotoURLAction& action) {
  std::string address = Resolve(action.url, "");
  // Without a profile the marks stay in the address as they are.
  if (!Session::HasProfile()) return address;
  const UserProfile& user = User();
  const auto fillIn = [&](std::string_view mark, std::string_view value) {
    // Each call works on the result of the one before. Escaping keeps a value from changing the
    // address's structure: a name like "A&B" goes in as "A%26B".
    address = Lang::ReplaceString(address, {{mark, UrlEscape(value)}});
  };
  fillIn("clide", user.clide);
  fillIn("castle", std::to_string(user.CastleLevel()));
  fillIn("name", user.Name());
  // Without an alliance both kingdom marks are left unfilled.
  if (const Alliance* alliance = user.GetAlliance()) {
    fillIn("kingdom", alliance->Name());
    fillIn("kingdomId", alliance->Id());
  }
  return address;
}

// Has to run before the session is given any of these actions.
void RegisterNavigationActions(Session& session) {
  BaseActionsRunner& actions = session.Actions();
  actions.Register<config::GotoHomeworldAction>(GoHome);
  actions.Register<config::GotoWorldMapAction>([](const auto&) { BattleSelectDialog::Show(); });
  actions.Register<config::GotoCampaignAction>(GoToCampaign);
  actions.Register<config::GotoShopAction>(GoToShop);
  actions.Register<config::GotoURLAction>([](const auto& action) {
    const std::string address = GetAddress(action);
    // An empty address opens nothing.
    if (!address.empty()) Client::Instance().urlOpener.Open(address);
  });
  actions.Register<config::ShowReplayAction>(ShowReplay);
  actions.Register<config::LevelUpBuildingAction>(LevelUpBuilding);
}

}  // namespace vorn

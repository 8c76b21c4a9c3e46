/*
 * Turns the server's record of an interrupted battle into a world that stands just past the last
 * recorded input. RestoreBattle picks a path by battle type; each path builds and fills a setup,
 * then hands it to CreateRestoredWorld, which marks it as restored, rejects an input span that is
 * too long, constructs the world and lets FastForward tick it. The recorded inputs are read from
 * the setup's `previousProgress`, so that field must be filled before the hand-over. A null world
 * means that some step found the battle can't be resumed.
 */
#include "sim/battle/restored_battle.h"

#include <fmt/core.h>

#include <algorithm>
#include <span>
#include <utility>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/time/world_time.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/replays/replay_input_provider.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// The other list may hold what this very battle did before, and its inputs do that once more.
const std::vector<commands::BuildingHealthTO>& BeforeTheBattle(
    const model::AllianceRaidBattleInfoTO& raid) {
  // An empty start list counts as not given. The result refers into `raid`, so it may be used only
  // while that record lives.
  return raid.startBuildingHealthTOs.empty() ? raid.buildingHealthTOs : raid.startBuildingHealthTOs;
}

// The ticks are what a client has said. No battle lasts so long; and one that never begins, for its
// player only looked around, has no end either.
bool TakesTooLong(std::span<const model::PlayerInputTO> inputs) {
  // Without inputs, minmax_element would give the end of the span, which must not be dereferenced.
  if (inputs.empty()) return false;
  const auto [first, last] =
      std::ranges::minmax_element(inputs, {}, &model::PlayerInputTO::tickNumber);
  // The span runs from the earliest to the latest tick, whatever the order of the list: inputs at
  // 2000, 500 and 900 give 1500. A span of exactly maxTicks still passes.
  return last->tickNumber - first->tickNumber > ValidationLimits().maxTicks;
}

// Needs at least one input, because `last` is dereferenced unchecked; CreateRestoredWorld calls it
// only then.
void FastForward(TileWorld& world, std::span<const model::PlayerInputTO> inputs) {
  const auto last = std::ranges::max_element(inputs, {}, &model::PlayerInputTO::tickNumber);
  // With the last input at tick 300 this is 301, so the loop leaves tick 300 behind before it
  // stops.
  const uint32_t end = last->tickNumber + 1;  // 0 after the highest, as in the world
  BattleDirector& director = *world.BattleDirector();
  // Raised before the first replayed tick and lowered after the loop, so whoever asks the director
  // can tell replayed ticks from live ones.
  director.isRestoring = true;
  // The provider joins a world that is already constructed, so its InitialEntitiesPopulated is
  // called by hand.
  world.AddWithoutHelpers<ReplayInputProvider>(inputs).InitialEntitiesPopulated();
  world.WorldSession().RecordInteractionLog(
      fmt::format("RESUMED {}-{}", world.TickNumber(), last->tickNumber));

  // A world that is still paused would end the loop below before its first tick.
  world.SetPaused(false);
  // The end of the battle pauses it. So may a script's dialog, which nobody can close from here.
  while (world.TickNumber() != end && !world.Paused() && !world.PausedForDialog()) {
    // Each pass advances by the fixed step instead of the time that has really gone by, so the
    // replay can run as fast as the machine allows.
    world.Tick(Constants::WORLD_DELTA_TIME);
  }
  director.isRestoring = false;
}

// The cast gives null when the war is in any other stage. That case and a war without a node to
// attack both end in the warning, whose text tells them apart.
std::unique_ptr<TileWorld> RestoreWarBattle(WorldHost& host,
                                            const commands::PlayerToAttackTO& attack) {
  const auto* war = dynamic_cast<const WarStageInProgress*>(&host.Context().user->Contests().War());
  const WarProgress::Node* node =
      war ? war->GetPlayerNodeToAttack(/*checkStrikes=*/false) : nullptr;
  if (node) return RestorePreviousWarNodeAttack(host, attack, node->nodeId);
  Logger::WarnCh(LogChannels::Loading, "Got active war battle to resume, but",
                 war ? "no next node to attack" : "no in progress war");
  return nullptr;
}

}  // namespace

std::unique_ptr<TileWorld> CreateRestoredWorld(std::unique_ptr<BattleWorldSetup> setup) {
  // These flags are set while the setup is still in hand, since the world takes it over below.
  setup->isRestoredBattle = true;
  setup->battleIntro = false;
  std::span<const model::PlayerInputTO> inputs;  // the setup's, so they last as long as the world
  if (setup->previousProgress) inputs = setup->previousProgress->inputs;
  // Checked before the world is built, so a rejected battle costs neither the construction nor the
  // ticks.
  if (TakesTooLong(inputs)) {
    Logger::WarnCh(LogChannels::Loading, "A battle is too long to be restored");
    return nullptr;
  }
  // The constructor of BattleWorldSetup turned this on. It goes off only when there are inputs to
  // replay, and before the world sees the setup.
  if (!inputs.empty()) setup->getTroopsFromUser = false;

  // Only the pointer moves, not the setup it points to, so `inputs` stays valid for FastForward.
  auto world = std::make_unique<TileWorld>(std::move(setup));
  // A battle without inputs has nothing to catch up with: the world is returned as built, without
  // a tick.
  if (inputs.empty()) {
    world->WorldSession().RecordInteractionLog("RESUMED");
  } else {
    FastForward(*world, inputs);
  }
  return world;
}

std::unique_ptr<TileWorld> RestoreBattle(WorldHost& host,
                                         const commands::PlayerToAttackTO& attack) {
  constexpr int32_t kUnknownBattleType = 89;
  if (!CanBePlayed(attack)) return nullptr;
  switch (attack.battleType) {
    case config::BattleType::BTPvP:
    case config::BattleType::BTPointEvent:
      // A points event shares the path of a plain battle; the type goes along to FindBattleZone
      // there, together with the zone's id.
      return RestorePreviousFindPlayerToAttack(host, attack);
    case config::BattleType::BTCampaign:
      return RestoreCampaign(host, attack);
    case config::BattleType::BTWar:
      return RestoreWarBattle(host, attack);
    case config::BattleType::BTAllianceRaid:
      return RestorePreviousRaid(host, attack);
    default:
      Logger::ErrorCh(LogChannels::Loading, kUnknownBattleType, "Don't know battle type",
                      attack.battleType);
      return nullptr;
  }
}

std::unique_ptr<TileWorld> RestorePreviousFindPlayerToAttack(
    WorldHost& host, const commands::PlayerToAttackTO& attack) {
  auto setup = PVPWorldSetup::Create(host, attack);
  setup->PrepRewards(FindBattleZone(setup->Data(), attack.battleZoneId, attack.battleType));
  return CreateRestoredWorld(std::move(setup));
}

std::unique_ptr<TileWorld> RestorePreviousWarNodeAttack(WorldHost& host,
                                                        const commands::PlayerToAttackTO& attack,
                                                        std::string nodeId) {
  // The battle's own data go in first, then the node of the war.
  auto setup = PVPWorldSetup::Create(host, attack);
  setup->SetUpForWar(std::move(nodeId));
  return CreateRestoredWorld(std::move(setup));
}

std::unique_ptr<TileWorld> RestorePreviousRaid(WorldHost& host,
                                               const commands::PlayerToAttackTO& attack) {
  const model::AllianceRaidBattleInfoTO* raid = attack.allianceRaidBattleInfo.get();
  // This is the event visible now, at login. If the raid's base isn't in its list, the battle is
  // given up.
  const liveconfig::PointsEvent* event =
      host.Context().PointsEvents().GetCurrentVisiblePointsEvent();
  if (!raid || !event) return nullptr;
  const auto* base = Find(event->allianceRaidBases,
                          [raid](const auto& each) { return each.id == raid->allianceRaidBaseId; });
  if (!base) return nullptr;
  auto setup = RaidWorldSetup::Create(host, attack,
                                      {.eventId = event->id,
                                       .base = *base,
                                       .buildingHealth = BeforeTheBattle(*raid),
                                       .lockExpiry = UnixMsToDateTime(attack.expiry)});
  // Asked once the setup exists, so that the building health passed in above counts.
  if (IsDestroyed(*setup)) return nullptr;
  return CreateRestoredWorld(std::move(setup));
}

std::unique_ptr<TileWorld> RestoreCampaign(WorldHost& host,
                                           const commands::PlayerToAttackTO& attack) {
  UserProfile* user = host.Context().user;
  // Each step passes a null on, so a missing user, group, node or level all end at the one check
  // of `level`.
  PlayerCampaignGroup* group = user ? user->Campaign().FindGroup(attack.campaignGroupId) : nullptr;
  PlayerCampaignNode* node = group ? group->GetCurrentNode() : nullptr;
  const config::CampaignLevel* level = node ? node->Template().campaignLevel() : nullptr;
  if (!level) return nullptr;
  auto setup = std::make_unique<CampaignWorldSetup>(host, *level, node, attack.paid, &attack);
  // Progress without inputs isn't taken over here. It has to be set before CreateRestoredWorld,
  // which looks for inputs nowhere else.
  if (attack.progress && !attack.progress->inputs.empty())
    setup->previousProgress = attack.progress;
  return CreateRestoredWorld(std::move(setup));
}

}  // namespace vorn

#include "gateway/support/random_player.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/entities/buildings.h"
#include "config/entities/levels.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "config/operations/flags.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "gateway/game/battles/squad_tactics.h"
#include "gateway/support/test_store.h"
#include "model/alliance/alliance_registry.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/chat/chats_manager.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/player_actions.h"
#include "model/events/points_event_config.h"
#include "model/offers/honoured_purchase.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "model/progress/user_campaign.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "model/shop/chest_purchase.h"
#include "net/commands/alliance/founding_commands.h"
#include "net/commands/alliance/joining_commands.h"
#include "net/commands/alliance/membership_commands.h"
#include "net/commands/alliance/project_commands.h"
#include "net/commands/army/combiner_commands.h"
#include "net/commands/army/power_core_commands.h"
#include "net/commands/army/troop_commands.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/battle/campaign_commands.h"
#include "net/commands/battle/payment_commands.h"
#include "net/commands/chat/chat_commands.h"
#include "net/commands/contests/contest_commands.h"
#include "net/commands/contests/war_commands.h"
#include "net/commands/home/building_setting_commands.h"
#include "net/commands/home/building_work_commands.h"
#include "net/commands/home/resource_commands.h"
#include "net/commands/offers/offer_commands.h"
#include "net/commands/offers/purchase_commands.h"
#include "net/commands/profile/faction_commands.h"
#include "net/commands/profile/flag_command.h"
#include "net/commands/profile/player_commands.h"
#include "net/commands/raids/raid_base_commands.h"
#include "net/commands/raids/raid_battle_commands.h"
#include "net/commands/raids/raid_token_commands.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/session/sync_commands.h"
#include "net/commands/shop/chest_commands.h"
#include "net/online_state.h"
#include "records/config/live.h"
#include "records/record.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/space/placement.h"

namespace vorn {
namespace {

using config::Resource;
using config::ResourceType;

// A store that takes every payment. The player himself sees to what the server answers.
class WillingStore : public PurchaseFlow {
  commands::StoreType GetStoreType() const override { return commands::StoreType::GOOGLE_PLAY; }
  std::optional<LocalPrice> FindPrice(const std::string&) const override { return {{"EUR", "1"}}; }
  void OnConsume(const std::string&) override {}
  void FinishAtStore(const StorePurchase&) override {}
  void OnConsumeFinished(const commands::RespConsumePurchase&) override {}
} willingStore;

}  // namespace

RandomPlayer::RandomPlayer(OnlineState& online, uint32_t seed)
    : online_(online), user_(online.User()), data_(online.Data()), random_(seed) {}

RandomPlayer::~RandomPlayer() = default;

void RandomPlayer::Act() {
  if (awaited_) {
    if (awaited_->Finished()) std::exchange(then_, {})(*std::exchange(awaited_, {}));
    return;
  }
  if (battle_) return Fight();

  using Self = RandomPlayer;
  static const std::vector<void (Self::*)()> deeds = {
      &Self::Build,          &Self::WorkOnBuilding, &Self::WorkOnBuilding, &Self::WorkOnBuilding,
      &Self::UseBuilding,    &Self::UseBuilding,    &Self::MoveBuilding,   &Self::ChangeProfile,
      &Self::ChangeSettings, &Self::TrainTroop,     &Self::TrainTroop,     &Self::TendWorkshop,
      &Self::TendCombiner,   &Self::TendCore,       &Self::ChooseSquad,    &Self::Shop,
      &Self::Shop,           &Self::TakeRewards,    &Self::TakeRewards,    &Self::UseInventory,
      &Self::UseInventory,   &Self::Attack,         &Self::PlayCampaign,   &Self::MeetOthers,
      &Self::Compete,        &Self::Compete};
  (this->**Any(deeds))();
}

// ---- At home ----

void RandomPlayer::Build() {
  const config::ShopCategory& category = *Any(data_.shopCategories);
  const config::BuildingTemplate* building = Any(category.items)->building();
  // The one hangar has its fixed place.
  if (!building || ProvidesShuttles(building) || !Afford(building->costs)) return;
  const TilePosition wanted{Below(40), Below(40)};
  const auto place = FindFreeSpaceToFit(*FindHomeTileWorld(user_), wanted, GetSize(*building));
  if (place) StartBuildingCommand::CreateAndEnqueue(online_, *building, *place);
}

void RandomPlayer::WorkOnBuilding() {
  // The castle and the stores open up the rest of the game.
  const bool wantsRoom = OneIn(2);
  EntityBuilding& building = AnyBuilding([&](const EntityBuilding& each) {
    return each.WorkInProgress() || (wantsRoom && each.Template().resourceStorageAmount > 0);
  });
  const config::BuildingTemplate* next = building.FindNextLevel();
  if (building.CanFinishWork()) {
    FinishBuildingWorkCommand::Enqueue(online_, building);
  } else if (building.WorkInProgress()) {
    if (AffordSkipping()) PayToSkipBuildingWorkCommand::Enqueue(online_, building, "");
  } else if (next || building.IsRemovableObstacle()) {
    if (!Afford((next ? *next : building.Template()).costs)) return;
    StartUpgradeBuildingCommand::CreateAndEnqueue(online_, building, next);
  }
}

void RandomPlayer::UseBuilding() {
  const EntityBuilding& building = AnyBuilding([](const EntityBuilding& each) {
    return !each.Template().variants.empty() || !each.Template().charges.empty() ||
           each.Entity().FindComponent<ResourceHarvestEntity>() ||
           each.Entity().FindComponent<TroopAssignableBuilding>();
  });
  const TileEntity& entity = building.Entity();
  if (building.WorkInProgress()) return;
  if (const auto* producer = entity.FindComponent<ResourceHarvestEntity>()) {
    if (producer->CanHarvest()) HarvestResourceCommand::CreateAndEnqueue(online_, *producer);
  } else if (const auto* outpost = entity.FindComponent<TroopAssignableBuilding>()) {
    const TroopList guards = user_.Troops().GetTroopsAvailableForOutpost(entity.Id());
    if (!guards.empty()) AssignTroopToBuildingCommand::Enqueue(online_, *outpost, *Any(guards));
  } else if (const auto* charges = entity.FindComponent<EntityBuildingCharges>()) {
    const config::BuildingCharge* next = charges->GetNextChargable();
    if (next && Afford(next->costs)) ChargeBuildingCommand::TryAndEnqueue(online_, *charges);
  } else if (const auto* variant = Any(building.Template().variants)) {
    SwitchBuildingVariantCommand::Enqueue(online_, building, variant->name);
  }
}

void RandomPlayer::MoveBuilding() {
  WorldEditor& editor = *FindWorldEditor(user_);
  editor.StartEditMode();
  editor.Selection().Select(&AnyBuilding(&EntityBuilding::IsMoveable).Entity());
  editor.Mover().StartMoving({0, 0, 0});
  editor.Mover().UpdateMoving(
      {static_cast<float>(Below(17) - 8), static_cast<float>(Below(17) - 8), 0});
  editor.Mover().StopMoving();
  editor.AutoResolveAndCommit();
}

void RandomPlayer::ChangeProfile() {
  const config::FactionConfig& faction = *user_.Faction().Faction();
  const std::string name = fmt::format("Ada{}", Below(3));
  if (!user_.Info().HasSwitch("faction-confirmed") && user_.Records().recentAttacks.empty()) {
    SelectFactionCommand::CreateAndEnqueue(online_, *faction.rivalFaction());
    ConfirmFactionCommand::CreateAndEnqueue(online_, OneIn(2) ? faction : *faction.rivalFaction());
  } else if (user_.Name().empty() || user_.profileExtra.nameChangesAvailable > 0) {
    NamePlayerCommand::CreateAndEnqueue(online_, name, /*autoGenerated=*/user_.Name().empty());
  } else if (OneIn(2)) {
    SetPersonalFlagCommand::CreateAndEnqueue(online_, RandomPersonalFlag(data_, Below(100)));
  }
  const auto quest = user_.Quests().GetQuestStatus(Any(data_.quests)->get());
  if (quest && quest->CanComplete()) quest->Complete();
  if (const auto* gift = Any(data_.tutorialGifts)) {
    ClaimTutorialGiftCommand::CreateAndEnqueue(online_, *gift);
  }
}

void RandomPlayer::ChangeSettings() {
  switch (Below(6)) {
    case 0:
      user_.Info().SetSwitch("tutorialfinished", !OneIn(4), /*sendToServer=*/true);
      return;
    case 1:
      return user_.RoosterData().SetRoosterToCurrentTime(RoosterType::LogViewTime);
    case 2:
      return OneIn(2) ? user_.ConfirmRateGame() : user_.DismissRateGame();
    case 3:
      return OneIn(2) ? user_.ConfirmPushNotification() : user_.DismissPushNotification();
    case 4:
      user_.snsPreference.disabledNotifications.assign(
          Below(2), config::NotificationPref::StonesNotification);
      return online_.Context().Actions().UpdateDisabledNotifications(user_);
    default:
      PollCommand::Request(online_);
  }
}

// ---- The army ----

void RandomPlayer::TrainTroop() {
  PlayerTroops& troops = user_.Troops();
  const OwnedTroop troop = *Any(troops.GetTroopLevels());
  const config::TroopTemplate& current = *GetTemplate(data_, troop.get());
  const config::TroopTemplate* next = GetNextLevel(data_, &current);
  const int32_t slot = Below(troops.GetUpgradeSlots().size());
  if (!troops.IsAvailableForBattle(&current)) return;

  if (!next || troop->xp < next->xpRequired) {
    const std::vector<Resource> costs = troops.GetCostApplyUpgradeTechnique(*troop);
    if (costs.empty() || !Afford(costs)) return;
    UpgradeTechniqueCommand::CreateAndEnqueue(online_, current.id);
  } else if (Afford(next->costs)) {
    if (!next->troopStage) return UpgradeTroopInstantCommand::CreateAndEnqueue(online_, current.id);
    StartUpgradeTroopStageCommand::CreateAndEnqueue(online_, current, slot);
  }
}

void RandomPlayer::TendWorkshop() {
  PlayerTroops& troops = user_.Troops();
  troops.AutoUnlockSlots();
  if (troops.TryFinishUpgrades() || !AffordSkipping()) return;
  const auto& slots = troops.GetUpgradeSlots();
  const auto locked = std::ranges::find_if(slots, [](const auto& slot) { return !slot; });
  if (!troops.GetUpgradingTroopId().empty()) {
    PayToSkipUpgradeTroopStageCommand::StartSequence(online_,
                                                     std::string(troops.GetUpgradingTroopId()));
  } else if (locked != slots.end()) {
    UnlockWorkshopSlotCommand::CreateAndEnqueue(online_,
                                                static_cast<int32_t>(locked - slots.begin()));
  }
}

void RandomPlayer::TendCombiner() {
  using Unlock = Combiner::UnlockState;
  using LevelUp = Combiner::LevelUpState;
  using RankUp = Combiner::RankUpState;
  Combiner& combiner = **Any(user_.Combiners().Combiners());
  combiner.UpdateState();
  if (combiner.UnlockStatus() == Unlock::Locked || !AffordSkipping()) return;
  const std::vector<HomeBuilding> buildings = user_.World()->Buildings();
  const auto* lab =
      Find(buildings, [](auto& each) { return each.building->combinerActivation.get(); });
  const auto* activation = lab ? lab->building->combinerActivation.get() : nullptr;

  if (combiner.UnlockStatus() == Unlock::CanBeUnlocked) {
    if (!Afford(combiner.IdentityTemplate().unlockCosts)) return;
    StartUnlockCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (!combiner.Unlocked()) {
    PayToSkipUnlockCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (combiner.LevelUpStatus() == LevelUp::LevelingUp ||
             combiner.LevelUpStatus() == LevelUp::ReadyToComplete) {
    FinishLevelUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (!combiner.ReadyToUse()) {
    FinishRankUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (activation && user_.Combiners().CanBeActivated() && OneIn(2)) {
    if (!Afford(activation->costDuringReactivationCooldown.get())) return;
    ActivateCombinerLabCommand::CreateAndEnqueue(online_, *activation, &combiner);
  } else if (combiner.RankUpStatus() != RankUp::MaxRank && OneIn(2)) {
    if (!Afford(combiner.GetNextStarLevelTemplate()->costs)) return;
    RankUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (combiner.GetNextLevelTemplate() && Afford(combiner.GetNextLevelTemplate()->costs)) {
    LevelUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  }
}

void RandomPlayer::TendCore() {
  PlayerPowerCores& cores = user_.PowerCores();
  cores.RefreshPowerCoresTimeLimited();
  if (cores.Cores().empty()) return;
  const std::shared_ptr<PowerCore> core = *Any(cores.Cores());
  const std::shared_ptr<PowerCore> other = *Any(cores.Cores());

  if (other != core && !other->IsEquipped() && !core->IsMaxed() && OneIn(2)) {
    const int32_t xp = other->CurrentLevel()->xpReleasedForFusion;
    const PowerCore::XPGain gain = core->GetCostsToAddXP(xp);
    if (!Afford(gain.costs)) return;
    return FusePowerCoresCommand::Enqueue(online_, *core,
                                          {{other->Id()}, gain.costs, xp, gain.newLevel});
  }
  const bool equips = !core->IsEquipped();
  if (!Afford(equips ? core->Template()->equipCosts : core->Template()->unequipCosts)) return;
  if (core->IsTroopRequirement()) {
    const auto* troop = GetTemplate(data_, Any(user_.Troops().GetTroopLevels())->get());
    AssignPowerCoreToTroopCommand::Enqueue(online_, *core,
                                           equips ? troop->troopUpgradePath_id : "");
  } else {
    const auto& tower = AnyBuilding([](auto& each) { return each.Template().combatAbilities(); });
    AssignPowerCoreToBuildingCommand::Enqueue(online_, *core, equips ? tower.Entity().Id() : 0);
  }
}

void RandomPlayer::ChooseSquad() {
  PlayerSquads& squads = user_.Squads();
  squads.UpdateSquadCount();
  const int32_t index = Below(squads.GetSquadCount());
  squads.GetSquadForIndex(index);
  TroopList troops = user_.Troops().GetStrongestSquad(user_.Faction().Faction()->id).troops;
  std::ranges::shuffle(troops, random_);
  squads.SaveSquadToIndex(index, troops);
  squads.UpdateBattleSetups();
}

// ---- Rewards ----

void RandomPlayer::Shop() {
  const auto* sale = Any(online_.Context().Live().timeLimitedChests);
  if (OneIn(5)) return BuyWithMoney();
  if (OneIn(8)) {
    RedeemPromoCode::Send(online_, "ostvale");
  } else if (user_.profileExtra.freeBattleStoneTopups > 0 && OneIn(4)) {
    FreeTopupCommand::CreateAndEnqueue(online_);
  } else if (sale && OneIn(3)) {
    const ChestPurchase purchase{.chest = *sale->shopChest, .timeLimitedChestId = sale->id};
    if (Afford(&purchase.cost)) BuyChestCommand::Request(online_, purchase);
  } else {
    const config::ShopChestItem& chest = *Any(data_.shopChests);
    const ChestPurchase purchase{.chest = chest,
                                 .itemId = HasCost(chest.cost.get()) ? "" : chest.id};
    if (Afford(&purchase.cost)) BuyChestCommand::Request(online_, purchase);
  }
}

void RandomPlayer::BuyWithMoney() {
  const auto& bundle = *Any(data_.inAppPurchaseBundles);
  const auto* offer = Any(online_.Context().Live().timeLimitedBundles);
  const std::string receipt =
      SignedReceipt(fmt::format("{}.{}", online_.NowMs(), random_()), bundle.sku_id, user_.clide);
  StartPurchaseCommand::Request(online_, willingStore, bundle, OneIn(2) ? offer : nullptr);
  Await(ConsumePurchaseCommand::CreateAndExecute(online_, willingStore, {bundle.sku_id, receipt}),
        [this](const VornServiceResult& result) {
          if (!result.Response()) return;
          for (const auto& purchase : result.Response()->consumePurchase->consumedPurchases) {
            CountHonouredPurchase(user_, purchase);
          }
        });
}

// Not all: some are to wait for the next login.
void RandomPlayer::TakeRewards() {
  for (const GrantedReward& reward : std::vector(user_.Records().recentRewards)) {
    if (reward->claimed || OneIn(4)) continue;
    if (GetRewardClaimMode(online_.Context(), reward->rewardTemplate.get()) ==
        RewardClaimMode::Stash) {
      StashRewardCommand::CreateAndEnqueue(online_, *reward);
    } else {
      ClaimRewardCommand::CreateAndEnqueue(online_, *reward);
    }
  }
}

void RandomPlayer::UseInventory() {
  const model::InventoryItemTO* item = Any(user_.Inventory().Items());
  if (!item) return;
  const veskel::Box<config::BaseReward> reward = item->reward;
  if (veskel::As<config::ChestReward>(reward.get())) {
    ConsumeChestCommand::CreateAndExecute(online_, reward, /*withTransition=*/false);
  } else {
    ConsumeInventoryCommand::CreateAndEnqueue(online_, reward);
  }
}

// ---- Others ----

void RandomPlayer::MeetOthers() {
  const auto* request = user_.membershipRequest.get();
  const bool applies = request && (request->status == MembershipStatus::Requested ||
                                   request->status == MembershipStatus::Approved);
  if (user_.InAlliance()) {
    RunAlliance();
  } else if (!applies) {
    LookForAlliance();
  } else if (OneIn(3) && request->status == MembershipStatus::Requested) {
    CancelAllianceJoinCommand::Enqueue(online_, request->allianceId);
    user_.membershipRequest = nullptr;
  }
}

void RandomPlayer::LookForAlliance() {
  const auto done = [](const VornServiceResult&) {};
  if (OneIn(3)) {
    if (!Afford(data_.Globals().allianceCreateCost.get())) return;
    const AllianceCharter charter{.name = fmt::format("Dawn{}", Below(3)),
                                  .motto = "Early",
                                  .type = static_cast<AllianceType>(Below(3)),
                                  .flag = RandomAllianceFlag(data_, Below(100))};
    return Await(CreateAllianceCommand::Request(online_, charter), done);
  }
  Await(GetAllianceRecommendationsCommand::Request(online_), [=, this](const auto& result) {
    if (!result.Response()) return;
    const auto* to = Any(result.Response()->getAllianceRecommendations->alliances);
    if (!to) return;
    Alliance& alliance = online_.Context().Alliances().PopulateFromTO(*to);
    Await(RequestJoinAllianceCommand::Request(online_, alliance, "Any room?"), done);
  });
}

void RandomPlayer::RunAlliance() {
  Alliance& alliance = *user_.GetAlliance();
  AllianceMember& self = *user_.AllianceMembership();
  ChatsManager& chat = online_.Context().Chat();
  for (const auto& item : chat.GetScopeChannel(ChatScope::AllianceNotification).Chats()) {
    const auto* request = item->Membership();
    if (!request || request->status != MembershipStatus::Requested) continue;
    ApproveMembershipCommand::Approve(online_, request->clide);
  }
  AllianceMember* other = *Any(alliance.Members().All());
  switch (Below(9)) {
    case 0:
      LeaveAllianceCommand::Enqueue(online_, other == &self ? "" : other->clide);
      return;
    case 1:
      if (self.CanKickOrChangeRole(*other)) {
        KickAllianceMemberCommand::CreateAndEnqueue(online_, *other, "Nothing personal");
      }
      return;
    case 2:
      if (const auto roles = self.GetChangableRolesToMember(*other); !roles.empty()) {
        ChangeAllianceRoleCommand::CreateAndEnqueue(online_, *other, *Any(roles));
      }
      return;
    case 3:
      alliance.info.motd = fmt::format("Day {}", Below(100));
      return UpdateAllianceSettingsCommand::CreateAndEnqueue(online_);
    case 4:
      return Await(GetAllianceMembersCommand::Request(online_, alliance), [](const auto&) {});
    case 5:
      return SendChatCommand::CreateAndEnqueue(online_, "Hello",
                                               chat.GetWhisperChannel(other->clide, other->name));
    case 6: {
      const ChestPurchase gift{.chest = *Any(data_.shopChests)};
      if (!HasCost(gift.chest.cost.get()) || !Afford(&gift.cost)) return;
      GiftChestCommand::Request(online_, gift, other->clide, "For you");
      return;
    }
    case 7: {
      const config::AllianceProjectTemplate& project = *Any(data_.allianceProjects);
      const Resource gift{project.resourceRequired->type, DonationChunkAmount(&project)};
      if (!Afford(&gift)) return;
      return Await(ContributeToAllianceProjectCommand::Request(online_, project, gift.amount,
                                                               online_.NowMs()),
                   [](const auto&) {});
    }
    default:
      return SendChatCommand::CreateAndEnqueue(online_, "Hello all",
                                               chat.GetScopeChannel(ChatScope::Alliance));
  }
}

void RandomPlayer::Compete() {
  switch (Below(5)) {
    case 0:
      return EnterContest(config::ContestType::PersonalTournament);
    case 1:
      return EnterContest(config::ContestType::EliteMode);
    case 2:
      return EnterContest(config::ContestType::KingdomLeague);
    case 3:
      return GoToWar();
    default:
      HarvestRaidTokensCommand::TryCreateAndEnqueue(online_);
      return GoOnRaid();
  }
}

void RandomPlayer::EnterContest(config::ContestType type) {
  ContestStageBase& stage = user_.Contests().Get(type);
  if (stage.StageTemplate().type == config::ContestStageType::ContestStagePost &&
      type != config::ContestType::KingdomLeague) {
    if (AffordSkipping()) PayToSkipContestCommand::TryAndEnqueue(online_, type);
  } else {
    stage.StartContest([this](const config::ContestTemplate& contest, std::function<void()>) {
      Await(StartContestCommand::Request(online_, contest), [](const auto&) {});
    });
  }
}

void RandomPlayer::GoToWar() {
  if (user_.GetAlliance() && user_.GetAlliance()->info.leaguePromotionEarned) {
    return ClaimAlliancePromotionCommand::Enqueue(online_);
  }
  const WarProgress::Node* node =
      user_.Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
  if (!node) return;
  const auto command = std::make_shared<AttackWarNodeCommand>(online_, node->nodeId);
  if (!Afford(command->BattleStoneCost())) return;
  Await(command->Execute(), [this, command](const VornServiceResult& result) {
    auto setup = command->MakeWorldSetup(result);
    if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
  });
}

void RandomPlayer::GoOnRaid() {
  const auto* event = online_.Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!event || event->allianceRaidBases.empty()) return;
  const liveconfig::AllianceRaidBase base = *Any(event->allianceRaidBases);
  if (!user_.resources.CanAfford({base.cost.get(), 1})) return;
  auto lock = AllianceRaidBaseLockCommand::Enqueue(online_, event->id, base.id);
  if (!lock) return;
  Await(*lock, [this, base, eventId = event->id](const VornServiceResult&) {
    if (OneIn(4)) return AllianceRaidBaseUnlockCommand::Enqueue(online_, eventId, base.id);
    const auto command = std::make_shared<AttackRaidBaseCommand>(online_, eventId, base);
    Await(command->Execute(), [this, command](const VornServiceResult& result) {
      auto setup = command->MakeWorldSetup(result);
      if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
    });
  });
}

// ---- Battles ----

void RandomPlayer::Attack() {
  const TroopShuttle* squad = user_.Squads().GetActiveShuttle();
  if (!squad || squad->Troops().empty() || !AffordSkipping()) return;
  for (const config::TroopTemplate* troop : squad->TroopTemplates()) {
    if (CanTroopBeUsed(user_.Troops(), troop->troopUpgradePath())) continue;
    const Resource price{ResourceType::Premium, 1};
    PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(online_, troop->id, &price, 0);
  }
  const bool forPoints =
      online_.Context().PointsEvents().GetCurrentRunningPointsEvent() && OneIn(3);
  auto search = forPoints
                    ? FindPlayerToAttackPvPCommand(online_, data_.eventBattleZoneConfig.front())
                    : FindPlayerToAttackPvPCommand(online_, &data_.battleZoneConfig[OneIn(5)]);
  if (!Afford(search.BattleStoneCost())) return;
  Await(search.Execute(), [this, search](const VornServiceResult& result) mutable {
    if (OneIn(8)) return;  // he thinks better of it
    auto setup = search.MakeWorldSetup(result);
    if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
  });
}

void RandomPlayer::PlayCampaign() {
  if (!OneIn(3)) return;
  PlayerCampaignNode* node =
      user_.Campaign().FindOrAddGroup(data_.campaignGroups.front()).GetCurrentNode();
  if (!node || !Afford(node->GetCostToPlay())) return;
  battle_ = std::make_unique<TileWorld>(StartCampaignCommand::LoadCampaign(
      online_, *node, StartCampaignCommand::CreateInitialBattleSetup(*node)));
}

void RandomPlayer::Fight() {
  BattleDirector& director = *battle_->BattleDirector();
  const WorldAttackerState& attacker = *battle_->AttackerState();
  const std::span<const OwnedBoost> boosts = attacker.GetAvailableBoosts();
  if (director.Stage() == BattleDirectorStage::NotStarted && attacker.Shuttle() &&
      !attacker.Shuttle()->Troops().empty()) {
    TickBattle(*battle_, Below(100));  // he looks round first, which a replay leaves out
    DeploySquad(*battle_, static_cast<float>(Below(101)) / 100);
  } else if (!director.HasDeployedTroops() || OneIn(12)) {
    director.Retreat();
  } else if (attacker.CanSpendBoost() && !boosts.empty() && OneIn(3)) {
    battle_->InputProvider()->AddBoostDeploy(21, 21, *Any(boosts)->boost);
  } else {
    const config::TroopTemplate* troop = Any(attacker.Shuttle()->Troops())->troop;
    const config::TechniqueTemplate* technique = GetTechnique(troop, 0);
    const TileEntity* entity = director.GetDeployedTroop(troop);
    if (entity && technique && attacker.HasEnoughManaForTechnique(entity, technique->id)) {
      battle_->InputProvider()->AddTechnique(troop->id, 21, 21, technique->id);
    }
  }
  if (TickBattle(*battle_, 200)) battle_.reset();
}

// ---- For all of them ----

bool RandomPlayer::Afford(std::span<const Resource> costs) {
  for (const Resource& cost : costs) {
    const int32_t missing = cost.amount - user_.resources.Get(cost.type);
    if (missing <= 0) continue;
    // The gateway trusts him with the price.
    const Resource price{ResourceType::Premium,
                         std::min(user_.resources.Get(ResourceType::Premium), 1)};
    BuyResourceCommand::CreateAndEnqueue(online_, {cost.type, missing + 10}, price, "", "");
  }
  return user_.resources.CanAfford(costs);
}

bool RandomPlayer::AffordSkipping() {
  const Resource plenty{ResourceType::Premium, 2000};
  return Afford(&plenty);
}

// Any other one when none is preferred.
EntityBuilding& RandomPlayer::AnyBuilding(
    const std::function<bool(const EntityBuilding&)>& preferred) {
  std::vector<EntityBuilding*> all;
  for (const HomeBuilding& each : user_.World()->Buildings()) {
    all.push_back(FindHomeBuilding(user_, each.id)->Building());
  }
  std::ranges::shuffle(all, random_);
  const auto found = std::ranges::find_if(all, [&](auto* each) { return preferred(*each); });
  return *(found == all.end() ? all.front() : *found);
}

void RandomPlayer::Await(VornServiceResult result,
                         std::function<void(const VornServiceResult&)> then) {
  awaited_ = std::move(result);
  then_ = std::move(then);
}

}  // namespace vorn

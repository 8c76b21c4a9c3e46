/*
 * Keeps what the attacker can spend in a battle: mana, troops, a boost and a combiner. Mana from a
 * giver passes through GiveOffMana to the registered takers, of which this state is one, and
 * reaches its store through AddMana. A combiner lands in steps: QueueCombinerTroop blocks further
 * troops, DeployCombiner stores and removes those on the field and adds the combiner after a
 * delay, and its death starts ReturnTroops, which puts them back. SetWorld has to come before all
 * this.
 */
#include "sim/battle/world_attacker_state.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/home_world.h"
#include "model/profile/player_profile.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/engine_version.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/tile_task.h"
#include "sim/world/world_entities.h"

namespace vorn {

// The base class must have the world before CalcStartingMana reads it. Registering itself makes
// this state a taker in GiveOffMana.
void WorldAttackerState::SetWorld(TileWorld& world) {
  TileWorldComponent::SetWorld(world);
  CalcStartingMana();
  RegisterManaAware(*this);
}

// ---- In a recording ----

void WorldAttackerState::PopulateFromSetupTo(const model::BattleReplayTO& replay) {
  shuttle_ = RecreateShuttleForReplay(World().Data(), replay, false);
}

void WorldAttackerState::PopulateToSetupTo(model::BattleReplayTO& replay) const {
  replay.configVersion = World().Data().WorldConfig().battleConfigVersion;
  replay.engineVersion = Constants::BATTLE_ENGINE_VERSION;
  if (const TroopShuttle* shuttle = Shuttle()) replay.troops = shuttle->BattleTroopTOs();
  if (boostUsed_) replay.boostsUsed.push_back(boostUsed_->id);
  replay.combinerUsed = Combiner() ? Combiner()->id : "";
}

// ---- Mana ----

void WorldAttackerState::CalcStartingMana() {
  const config::BattleConfig& rules = World().Data().WorldConfig();
  const WorldSetup& setup = World().Setup();
  double start = rules.startingMana;  // sums of any 32-bit numbers are exact
  double cap = 0;
  const PlayerProfile* attacker = setup.Attacker() ? setup.Attacker()->profile : nullptr;
  if (attacker && attacker->World()) {
    for (const HomeBuilding& home : attacker->World()->Buildings()) {
      start += home.building->bonusStartMana;
      cap += home.building->maxMana;
    }
    // A raid replaces the whole sum, building bonuses included, but only for an attacker with a
    // home world. The cap from the buildings still holds.
    if (setup.IsRaid()) start = rules.raidMana;
  }
  // Has to be set before AddMana, which clamps to it: from an empty store, a start of 10 with a
  // cap of 8 gives 8.
  maxMana_ = cap < 1 ? World().Tunables().Building_HQDefaultMaxMana : TruncateToInt(cap);
  manaGivenChanged.Raise();
  AddMana(TruncateToInt(start), nullptr);
}

// Mana above the cap is lost but still counts as earned: at 9 of 10, adding 3 leaves mana_ at 10,
// while manaEarned_ grows by 3 and listeners hear 3. The sum is made in 64 bits so that it can't
// overflow.
void WorldAttackerState::AddMana(int32_t manaEarned, TileEntity* giver) {
  if (giver && giver->Status().blockMana) return;
  manaEarned_ += manaEarned;
  const int64_t uncapped = int64_t{mana_} + manaEarned;
  // std::clamp needs an upper bound that isn't below the lower one, hence the 0 in place of a
  // negative maxMana_.
  mana_ = static_cast<int32_t>(std::clamp<int64_t>(uncapped, 0, std::max(maxMana_, 0)));
  manaAdded.Raise(manaEarned, giver);
}

void WorldAttackerState::SpendMana(int32_t mana) {
  // A cost beyond the store takes nothing: 4 out of 3 leaves 3, and manaRemoved is raised with 0.
  const int32_t taken = mana <= mana_ ? mana : 0;
  mana_ = TruncateToInt(static_cast<double>(mana_) - taken);
  manaRemoved.Raise(taken);
}

bool WorldAttackerState::HasEnoughManaForTechnique(const TileEntity* troop,
                                                   std::string_view techniqueId) const {
  return troop && troop->Technique() && troop->Technique()->CanDoTechnique(mana_, techniqueId);
}

// The takers are gathered before the first one absorbs, so that each is handed the same full list
// of those who share.
void WorldAttackerState::GiveOffMana(TileEntity& giver, int32_t mana) {
  if (World().OffensiveOwner()->IsFriendly(giver)) return;
  SmallVector<ManaAwareEntity*, 8> shares;
  for (ManaAwareEntity* taker : manaAwareEntities_) {
    if (taker->CanAbsorbMana(giver, mana)) shares.push_back(taker);
  }
  for (ManaAwareEntity* taker : shares) taker->AbsorbMana(giver, mana, shares);
}

void WorldAttackerState::RegisterManaAware(ManaAwareEntity& component) {
  if (!Contains(manaAwareEntities_, &component)) manaAwareEntities_.push_back(&component);
}

void WorldAttackerState::UnregisterManaAware(ManaAwareEntity& component) {
  RemoveFirst(manaAwareEntities_, &component);
}

// Takes the whole amount, however many share it. Zero is dropped, so manaAdded isn't raised for
// it.
void WorldAttackerState::AbsorbMana(TileEntity& giver, int32_t totalManaAmount,
                                    std::span<ManaAwareEntity* const>) {
  if (totalManaAmount != 0) AddMana(totalManaAmount, &giver);
}

// ---- The squad ----

const TroopShuttle* WorldAttackerState::Shuttle() const {
  if (!shuttle_) {
    if (World().Setup().getTroopsFromUser) {
      shuttle_ = World().Setup().shuttle;
    } else {
      Logger::Error(20,
                    "Squad given is blank because GetSquadsFromUser is not set. Are you not "
                    "populating the BattleReplayTO ?");
    }
  }
  return shuttle_ ? &*shuttle_ : nullptr;
}

const config::TroopTemplate* WorldAttackerState::GetDeployableTroop(
    std::string_view troopId) const {
  if (!Shuttle()) return nullptr;
  for (const ShuttleTroop& seat : shuttle_->Troops()) {
    if (seat.troop->id == troopId) return seat.troop;
  }
  return nullptr;
}

const config::ShuttleTemplate* WorldAttackerState::GetShuttleTemplateForTroop(
    std::string_view troopId) const {
  // A troop was found, so Shuttle() has filled shuttle_ and it can be dereferenced.
  return GetDeployableTroop(troopId) ? shuttle_->ShuttleTemplate() : nullptr;
}

// Goes by the template's address, so a template can be spent once, however many seats hold it.
bool WorldAttackerState::HasSpentTroop(const config::TroopTemplate* troop) const {
  return Contains(troopsSpent_, troop);
}

bool WorldAttackerState::CanSpendTroop(const config::TroopTemplate* troop) const {
  return !HasSpentTroop(troop) && !combinerActive_;
}

bool WorldAttackerState::SpendTroop(const config::TroopTemplate& troop) {
  if (!CanSpendTroop(&troop)) return false;
  troopsSpent_.push_back(&troop);
  return true;
}

// ---- The boost ----

std::span<const OwnedBoost> WorldAttackerState::GetAvailableBoosts() const {
  return World().Setup().boostsAvailable;
}

bool WorldAttackerState::SpendBoost(const config::BattleBoost& boost) {
  if (!CanSpendBoost()) {
    World().WorldSession().RecordLog("FAILED boost: {}", boost.id);
    return false;
  }
  boostUsed_ = &boost;
  boostCasted.Raise(boost);
  return true;
}

// ---- The combiner ----

const config::CombinerLevelTemplate* WorldAttackerState::Combiner() const {
  return World().Setup().combiner;
}

bool WorldAttackerState::SpendCombiner() {
  return !std::exchange(combinerSpent_, true);
}

// The flag goes up before the task starts and stays up until ReturnTroops ends, so CanSpendTroop
// refuses throughout.
void WorldAttackerState::QueueCombinerTroop(TileEntity& combiner) {
  combinerActive_ = true;
  World().OffensiveOwner()->StartTask(DeployCombiner(&combiner));
}

// `combiner` must outlive the whole sequence: the pointer is used after the delay, and again when
// ReturnTroops raises combinerTroopKilled.
TickRoutine WorldAttackerState::DeployCombiner(TileEntity* combiner) {
  combinerSpawning_ = true;
  combinerTroop_ = combiner;
  // The combiner joins the world only after the delay, so it isn't withdrawn with the others.
  WithdrawTroops();
  combinerTroopPreDeployed.Raise(*combiner);

  co_yield World().Tunables().Battle_CombinerSpawnDelay;

  World().Entities().Add(*combiner);
  if (auto* entrance = combiner->FindComponent<EntityEntranceCombiner>()) entrance->StartEntrance();
  combinerSpawning_ = false;
  onCombinerKilled_ = combiner->Status().killed.Subscribe(
      [this](EntityStatus&) { World().OffensiveOwner()->StartTask(ReturnTroops()); });
}

void WorldAttackerState::WithdrawTroops() {
  World().Entities().ForEachEntity(
      [this](TileEntity& entity) {
        if (entity.TemplateAsTroop() && &entity.Owner() == World().OffensiveOwner()) {
          WithdrawTroop(entity);
        }
        return true;
      },
      true);
}

void WorldAttackerState::WithdrawTroop(TileEntity& troop) {
  TroopStateStore stored{.troop = troop.TemplateAsTroop(),
                         .position = ToVector2(troop.CenterPosition()),
                         .facing = ToVector2(troop.Position().LastFacing()),
                         .health = troop.Status().Health()};
  if (EntityTechnique* technique = troop.Technique()) {
    // Part way through its move it may be over a building.
    if (technique->TechniqueIsInProgress()) {
      stored.position = ToVector2(technique->StartingPosition());
    }
    stored.techniqueLevel = technique->TechniqueLevel();
    stored.timesTechniqueDone = technique->NumTimesTechniqueDone();
    technique->ChangeForm(false);
  }
  // Stored before the event, so IsReturningToBattle already holds for this troop when listeners
  // ask.
  troopsRemoved_.push_back(stored);
  troopRemovedForCombiner.Raise(troop);
  troop.Remove();
}

TickRoutine WorldAttackerState::ReturnTroops() {
  co_yield World().Tunables().Battle_CombinerReturnTroopDelay;
  for (const TroopStateStore& stored : troopsRemoved_) ReturnTroop(stored);
  troopsRemoved_.clear();
  combinerTroopKilled.Raise(*combinerTroop_);
  // Dropped last, so that HasAnybodyOnField stays true through the wait and the returns, even with
  // no troop on the field.
  combinerActive_ = false;
}

// Builds a new entity with a new id, since the old one was removed. It goes past SpendTroop, so
// troopsSpent_ is unchanged and the template stays spent.
void WorldAttackerState::ReturnTroop(const TroopStateStore& stored) {
  EntityFactory& factory = World().Factory();
  TileEntity& troop =
      factory.Create(*stored.troop, *World().OffensiveOwner(), factory.GenerateId());
  troop.Position().SetCenterPosition(ToVector3(stored.position));
  troop.Position().FaceVector(ToVector3(stored.facing));
  if (EntityTechnique* technique = troop.Technique()) {
    technique->SetTechniqueLevel(stored.techniqueLevel);
    technique->SetNumTimesTechniqueDone(stored.timesTechniqueDone);
  }
  World().Entities().Add(troop);
  troop.Status().SetHealth(stored.health);
  troopReturnedAfterCombiner.Raise(troop);
}

// combinerTroop_ stays set after the combiner's death, so the pointer alone doesn't tell.
TileEntity* WorldAttackerState::ActiveCombinerTroop() const {
  return combinerTroop_ && combinerTroop_->Status().Alive() ? combinerTroop_ : nullptr;
}

bool WorldAttackerState::HasAnybodyOnField() const {
  return combinerActive_ || World().OffensiveOwner()->TroopCount() > 0;
}

bool WorldAttackerState::IsReturningToBattle(const config::TroopTemplate& troop) const {
  return Find(troopsRemoved_,
              [&](const TroopStateStore& stored) { return stored.troop->id == troop.id; });
}

float WorldAttackerState::GetBattleTimeModifier() const {
  if (!World().IsFeatureEnabled(ClientFeatureType::CombinerDeploySlowsBattleClock)) return 1;
  const EntityFormChange* form =
      combinerActive_ && combinerTroop_ ? combinerTroop_->FormChange() : nullptr;
  // Two spans count: the wait in DeployCombiner, and a form change of the combiner while
  // combinerActive_ is set. With a configured modifier of 0.5, the result is 0.5 in both and 1
  // otherwise.
  const bool isForming = combinerSpawning_ || (form && form->ChangingForm());
  return isForming ? World().Data().Globals().combinerDeployBattleTimeModifier : 1;
}

}  // namespace vorn

/*
 * Holds the player's power cores as shared objects and files each one in several places: the list
 * of all, those for troops or buildings, its category, and a map by the carrier it is equipped to.
 * Loading empties these and files the records again; a record whose template is unknown is left
 * with kept_, and saving writes it back. Equipping and removing must change the core, the map and
 * the world or the squads together, so both go through TakeOutOfBuilding() and TakeOffTroop().
 * Methods that add or delete cores raise coresChanged once, after the whole batch.
 */
#include "model/army/power_cores/player_power_cores.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/squads/player_squads.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirement_context.h"
#include "model/requirements/requirements.h"
#include "records/config/entity.h"
#include "records/config/requirement.h"
#include "records/config/reward.h"

namespace vorn {
namespace {

constexpr int32_t kErrorCode = 96;

template <class Match>
PowerCoreList Filter(const PowerCoreList& cores, Match match) {
  PowerCoreList matching;
  std::ranges::copy_if(cores, std::back_inserter(matching), match);
  return matching;
}

template <class Key, class Cores>
std::shared_ptr<PowerCore> FindIn(const Cores& cores, const Key& key) {
  // Looks up without operator[], which would leave an empty entry behind for each carrier that has
  // no core.
  const auto found = cores.find(key);
  return found == cores.end() ? nullptr : found->second;
}

// Records may name a carrier twice, so the place can be another core's.
template <class Cores, class Key>
void EraseFrom(Cores& cores, const Key& key, const PowerCore& core) {
  // If the records put cores A and B into building 7, the map holds the later one, B. Taking A out
  // must then leave B's entry in place.
  const auto found = cores.find(key);
  if (found != cores.end() && found->second.get() == &core) cores.erase(found);
}

bool IsForBuilding(const PowerCore& core) {
  // A core with no requirement at all also passes, which is why File() asks for the building
  // requirement as well.
  return !core.PowerCoreCategoryType() && !core.IsTroopRequirement();
}

// Null for none.
template <class Categories>
auto FindCategoryOf(const PowerCore& core, Categories& forBuildings, Categories& forTroops) {
  const bool isForBuilding = IsForBuilding(core);
  const config::RequirementTemplate* requirement = core.IsTroopRequirement();
  if (isForBuilding) requirement = core.IsBuildingRequirement();
  // The first match wins, in the order in which SetupCores() added the categories, so the special
  // one is tried last. The result points into the list that was passed.
  return Find(isForBuilding ? forBuildings : forTroops, [&](const PowerCoreCategory& category) {
    // For buildings the requirement alone decides. A troop category must also have the core's
    // type.
    return AcceptsRequirement(category.record, requirement) &&
           (isForBuilding || SameRecord(category.Type(), core.PowerCoreCategoryType()));
  });
}

}  // namespace

const config::PowerCoreCategoryTypesTemplate* PowerCoreCategory::Type() const {
  return record.powerCoreCategoryType();
}

std::string PowerCoreCategory::TranslatedName() const {
  return Lang::Tran(record.name);
}

PlayerPowerCores::~PlayerPowerCores() = default;

// ---- To and from records ----

void PlayerPowerCores::PopulateFromTO(const model::PlayerTO& to) {
  PopulateFromPowerCoresTO(to.powerCores ? *to.powerCores : model::PowerCoreLevelsTO());
}

void PlayerPowerCores::FinishedPopulatingFromTO() {
  // Not earlier: the feature may ask for something in the home base, which is made with the cores,
  // and taking a core away changes the squads.
  if (!Context().IsFeatureEnabled(ClientFeatureType::PowerCores)) {
    // This is done for any profile, while expired cores are taken away only from the session
    // user's own.
    PutAllAside();
  } else if (Profile().IsSessionUser()) {
    RefreshPowerCoresTimeLimited();
  }
}

void PlayerPowerCores::PutAllAside() {
  model::PlayerTO owned;
  // Gathered before Clear() empties cores_. What kept_ already holds is included, so it goes
  // through the same Read below.
  PopulateToTO(owned);
  for (const auto& [buildingId, core] : coresByBuildingId_) {
    // The world has to be told while coresByBuildingId_ is still filled, since Clear() drops the
    // ids of the buildings.
    if (HomeWorld* world = Profile().World()) world->SetPowerCore(buildingId, nullptr);
  }
  Clear();
  // Accepting none of the records leaves them all with kept_, so saving while the feature is off
  // loses no core.
  kept_.Read(owned.powerCores->levels, [](const auto&) { return false; });
}

void PlayerPowerCores::PopulateToTO(model::PlayerTO& to) const {
  std::vector<model::PowerCoreLevelTO>& levels = to.powerCores.Ensure().levels;
  // This assignment replaces whatever the list held, so the kept records can be added only after
  // it.
  levels = PopulateToPowerCoresTO().levels;
  kept_.AddTo(levels);
}

void PlayerPowerCores::PopulateFromPowerCoresTO(const model::PowerCoreLevelsTO& to) {
  SetupCores();
  const GameData& data = Context().Data();
  // True means that the record has become a core, which PopulateToPowerCoresTO() will write. False
  // leaves it to kept_, so each record is saved by one of the two.
  kept_.Read(to.levels, [&](const model::PowerCoreLevelTO& record) {
    auto core = std::make_shared<PowerCore>(data, record);
    if (!core->Template()) {
      Logger::ErrorCh(LogChannels::PowerCores, kErrorCode,
                      "Populating Power Cores -  Unable to find PowerCoreTemplate " +
                          record.powerCoreTemplateId + ".");
      return false;
    }
    // The record already names the carrier, so only the maps are filled, and neither the world nor
    // the squads are told. When two records name the same carrier, the later one takes the entry.
    if (core->IsEquippedToBuilding()) {
      coresByBuildingId_[core->AssignedBuildingId()] = core;
    } else if (core->IsEquippedToTroop()) {
      coresByTroopUpgradePath_[core->AssignedTroopUpgradePathId()] = core;
    }
    File(std::move(core));
    return true;
  });
}

model::PowerCoreLevelsTO PlayerPowerCores::PopulateToPowerCoresTO() const {
  model::PowerCoreLevelsTO to;
  for (const auto& core : cores_) to.levels.push_back(core->LevelTO());
  return to;
}

// Pointers to categories that were given out point into these lists, and become invalid here.
// kept_ isn't touched.
void PlayerPowerCores::Clear() {
  cores_.clear();
  troopCores_.clear();
  buildingCores_.clear();
  coresByTroopUpgradePath_.clear();
  coresByBuildingId_.clear();
  troopCategories_.clear();
  buildingCategories_.clear();
}

void PlayerPowerCores::SetupCores() {
  Clear();
  const auto& categories = Context().Data().powerCoreCategoryConfig;
  // Without this config there are no categories, but the cores are still filed in the other lists.
  if (!categories) return;
  for (const auto& category : categories->buildingCategories) {
    buildingCategories_.push_back({category, false, {}});
  }
  for (const auto& category : categories->troopCategories) {
    troopCategories_.push_back({category, true, {}});
  }
  // The special category is kept among those for troops, at the end.
  // GetNonSpecialPowerCoreCategoryKeys() has to leave it out again.
  if (categories->specialCategory) {
    troopCategories_.push_back({*categories->specialCategory, true, {}});
  }
}

void PlayerPowerCores::File(std::shared_ptr<PowerCore> core) {
  cores_.push_back(core);
  if (core->HasVisualChanges()) Context().events.bundleWanted.Raise("powercores.assetbundle");

  const bool isForBuilding = IsForBuilding(*core);
  // A core with neither a category type nor any requirement stays in cores_ alone, and no warning
  // is logged for it.
  if (isForBuilding && !core->IsBuildingRequirement()) return;
  (isForBuilding ? buildingCores_ : troopCores_).push_back(core);

  if (PowerCoreCategory* category = FindCategoryOf(*core, buildingCategories_, troopCategories_)) {
    // Moved only in this branch, because the warning in the other one still reads the core.
    category->cores.push_back(std::move(core));
  } else if (Context().Data().powerCoreCategoryConfig) {
    // Without the config no core could match, so a warning for each of them would tell nothing.
    Logger::WarnCh(LogChannels::PowerCores, "Unable to sort:", core->Id(),
                   "(" + core->LevelTO().powerCoreTemplateId + ")", "no matching category found");
  }
}

// ---- The cores ----

PowerCoreList PlayerPowerCores::GetOwnedCores(
    std::span<const config::PowerCoreTemplate* const> templates) const {
  // No templates means no restriction, not an empty result.
  if (templates.empty()) return cores_;
  return Filter(cores_, [&](const auto& core) {
    return Find(templates, [&](const auto* kind) { return SameRecord(kind, core->Template()); });
  });
}

PowerCoreList PlayerPowerCores::GetPowerCoresOfType(
    const config::PowerCoreCategoryTypesTemplate& type) const {
  return Filter(cores_, [&](const auto& core) {
    // Cores for buildings have no category type and so never match.
    return core->PowerCoreCategoryType() && core->PowerCoreCategoryType()->id == type.id;
  });
}

PowerCoreList PlayerPowerCores::GetCoresThatMatch(const config::EntityTemplate* carrier) const {
  // Without a carrier there is nothing to check against, and all cores are given.
  if (!carrier) return cores_;
  const RequirementContext context{Profile(), carrier};
  return Filter(cores_, [&](const auto& core) { return core->IsEligible(context); });
}

std::shared_ptr<PowerCore> PlayerPowerCores::FindPowerCoreFromId(std::string_view coreId) const {
  const auto* core = Find(cores_, [&](const auto& candidate) { return candidate->Id() == coreId; });
  return core ? *core : nullptr;
}

std::shared_ptr<PowerCore> PlayerPowerCores::FindPowerCoreAssignedBuilding(
    int32_t buildingId) const {
  return FindIn(coresByBuildingId_, buildingId);
}

std::shared_ptr<PowerCore> PlayerPowerCores::FindPowerCoreAssignedTroop(
    const config::TroopTemplate* troop) const {
  return troop ? FindPowerCoreAssignedTroop(troop->troopUpgradePath_id) : nullptr;
}

std::shared_ptr<PowerCore> PlayerPowerCores::FindPowerCoreAssignedTroop(
    std::string_view troopUpgradePathId) const {
  return FindIn(coresByTroopUpgradePath_, troopUpgradePathId);
}

// ---- Changes ----

bool PlayerPowerCores::AddCore(const config::PowerCoreReward& reward) {
  const auto fail = [](std::string_view message) {
    Logger::ErrorCh(LogChannels::Reward, kErrorCode, message);
    return false;
  };
  if (!reward.powerCoreTemplate()) {
    return fail("Trying to add a PowerCoreReward but are unable to find the PowerCoreTemplate.");
  }
  if (reward.powerCoreIds.empty()) {
    return fail(
        "Trying to add a PowerCoreReward but there is nothing in powerCoreIds Its probably an old "
        "server.");
  }
  // One bad id doesn't stop the others. If the reward names a and b and the player already has a,
  // then b is added and the result is false.
  bool addedAll = true;
  for (const std::string& id : reward.powerCoreIds) {
    if (FindPowerCoreFromId(id)) {
      addedAll = fail("Power Core with that id already exists.");
      continue;
    }
    // Only the two ids are filled in; everything else starts from the record's defaults.
    model::PowerCoreLevelTO record;
    record.powerCoreId = id;
    record.powerCoreTemplateId = reward.powerCoreTemplate_id;
    File(std::make_shared<PowerCore>(Context().Data(), std::move(record)));
  }
  // Raised even when each id was already present.
  coresChanged.Raise();
  return addedAll;
}

void PlayerPowerCores::AssignCoreToBuilding(std::string_view coreId, int32_t buildingId) {
  // The place is emptied before the new core is looked up, so an unknown id simply empties the
  // building.
  if (const auto present = FindPowerCoreAssignedBuilding(buildingId)) TakeOutOfBuilding(*present);
  const auto core = FindPowerCoreFromId(coreId);
  if (!core) return;
  // A core sits in one building at a time. With A in 7 and B in 9, assigning A to 9 takes B out,
  // then takes A out of 7, and only then puts A into 9.
  TakeOutOfBuilding(*core);
  // An id of zero or less means that the core should only be taken out.
  if (buildingId <= 0) return;
  coresByBuildingId_[buildingId] = core;
  core->AssignBuilding(buildingId);
  if (HomeWorld* world = Profile().World()) world->SetPowerCore(buildingId, core);
}

void PlayerPowerCores::TakeOutOfBuilding(PowerCore& core) {
  if (!core.IsEquippedToBuilding()) return;
  // Read before AssignBuilding(0) clears it, as the world must be told which building lost its
  // core.
  const int32_t buildingId = core.AssignedBuildingId();
  EraseFrom(coresByBuildingId_, buildingId, core);
  core.AssignBuilding(0);
  if (HomeWorld* world = Profile().World()) world->SetPowerCore(buildingId, nullptr);
}

void PlayerPowerCores::AssignCoreToTroop(std::string_view coreId, std::string troopUpgradePathId) {
  // As with buildings, the troop loses its present core even if the new id is unknown.
  if (const auto present = FindPowerCoreAssignedTroop(troopUpgradePathId)) TakeOffTroop(*present);
  const config::TroopUpgradePath* path = nullptr;
  if (const auto core = FindPowerCoreFromId(coreId)) {
    // The result can be ignored, since assignedToTroop is raised at the end in any case.
    TakeOffTroop(*core);
    // An empty path means that the core should only be taken off its troop.
    if (!troopUpgradePathId.empty()) {
      coresByTroopUpgradePath_[troopUpgradePathId] = core;
      // Equipping to a troop is what starts the expiry time; AssignCoreToBuilding() has no such
      // call.
      core->StartExpiryTime(Context());
      core->AssignTroop(troopUpgradePathId);
      Profile().Squads().UpdatePowerCore(troopUpgradePathId, core.get());
      path = core->AssignedTroopUpgradePath();
    }
  }
  // Raised on every path through the method, with null when no core was put on a troop.
  assignedToTroop.Raise(path);
}

// Tells whether the core was on a troop and leaves raising assignedToTroop to the caller. That way
// AssignCoreToTroop(), which may call this twice, raises it once.
bool PlayerPowerCores::TakeOffTroop(PowerCore& core) {
  if (!core.IsEquippedToTroop()) return false;
  // A copy from before AssignTroop("") clears the core's own, because the squads are told
  // afterwards.
  const std::string path = core.AssignedTroopUpgradePathId();
  EraseFrom(coresByTroopUpgradePath_, path, core);
  core.AssignTroop("");
  Profile().Squads().UpdatePowerCore(path, nullptr);
  return true;
}

// The core is passed by value so that it outlives its removal from the lists, as its carriers are
// dealt with after that. Raising coresChanged is left to the callers, so that deleting many cores
// raises it once.
void PlayerPowerCores::Remove(std::shared_ptr<PowerCore> core) {
  const auto removeFrom = [&](PowerCoreList& cores) { RemoveFirst(cores, core); };
  for (PowerCoreCategory& category : troopCategories_) removeFrom(category.cores);
  for (PowerCoreCategory& category : buildingCategories_) removeFrom(category.cores);
  removeFrom(troopCores_);
  removeFrom(buildingCores_);
  removeFrom(cores_);
  TakeOutOfBuilding(*core);
  // The player's army is weaker now.
  if (TakeOffTroop(*core)) assignedToTroop.Raise(nullptr);
}

bool PlayerPowerCores::DeleteCores(std::span<const std::string> coreIds) {
  bool foundAll = true;
  // Unknown ids are logged and passed over. Of a, x and b, where x is unknown, a and b are removed
  // and the result is false.
  for (const std::string& id : coreIds) {
    if (const auto core = FindPowerCoreFromId(id)) {
      Remove(core);
    } else {
      Logger::ErrorCh(LogChannels::PowerCores, kErrorCode, "Unable to find core", id,
                      "for deletion");
      foundAll = false;
    }
  }
  coresChanged.Raise();
  return foundAll;
}

bool PlayerPowerCores::ChangeCoreLevel(std::string_view coreId, int32_t newLevel, int32_t xpToAdd) {
  const auto core = FindPowerCoreFromId(coreId);
  if (!core) {
    Logger::ErrorCh(LogChannels::PowerCores, kErrorCode, "Unable to find core", coreId, "to fuse");
    return false;
  }
  // The experience alone decides the level. newLevel is only compared with the outcome: if 4 is
  // expected and the core reaches 3, it stays at 3, the difference is logged, and the call still
  // succeeds.
  core->AddXP(xpToAdd);
  const int32_t level = core->LevelTO().powerCoreLevel;
  if (level != newLevel) {
    Logger::ErrorCh(LogChannels::PowerCores, kErrorCode, "Was expecting", coreId,
                    "to fuse to level", newLevel, "but is actually", level, "(", xpToAdd, "xp)");
  }
  coreLevelChanged.Raise(core->Id());
  return true;
}

void PlayerPowerCores::RemoveLimitedTimePowerCore(std::shared_ptr<PowerCore> core) {
  if (!core) return;
  Remove(std::move(core));
  coresChanged.Raise();
}

void PlayerPowerCores::RefreshPowerCoresTimeLimited() {
  if (!User()) return;
  ModelContext& context = Context();
  // Collected into a list of its own, so that removing cores during the loop can't disturb it, and
  // each stays alive meanwhile.
  const PowerCoreList expired =
      Filter(cores_, [&](const auto& core) { return core->HasLimitedTimeExpired(context); });
  for (const std::shared_ptr<PowerCore>& core : expired) {
    // Looked up now, while the core still knows its troop; by the time the message is shown it may
    // have been taken off. The first level of the line stands for the troop, and null means there
    // is none to show.
    const config::TroopTemplate* carrier = nullptr;
    if (core->IsEquippedToTroop()) {
      const auto& levels = context.Data().TroopLevels(core->AssignedTroopUpgradePathId());
      if (!levels.empty()) carrier = levels.front();
    }
    // The message waits in a queue, so it holds its own share of the core, which keeps it alive
    // after its removal.
    User()->QueueNonBattle(
        [&context, core, carrier] { context.Ui().ShowExpiredCore(core, carrier); });
    ActionsFor(Profile()).RemoveExpiredPowerCore(*User(), core);
  }
}

// ---- Categories ----

std::vector<const PowerCoreCategory*> PlayerPowerCores::GetNonSpecialPowerCoreCategoryKeys(
    bool isTroop) const {
  const auto& config = Context().Data().powerCoreCategoryConfig;
  const bool hasSpecial = isTroop && config && config->specialCategory;
  std::vector<const PowerCoreCategory*> categories;
  for (const PowerCoreCategory& category : isTroop ? troopCategories_ : buildingCategories_) {
    // Compares types rather than places, so every troop category with the special one's type is
    // left out.
    if (hasSpecial &&
        SameRecord(category.Type(), config->specialCategory->powerCoreCategoryType())) {
      continue;
    }
    // These point into the lists here and are valid only until the cores are next loaded or
    // cleared.
    categories.push_back(&category);
  }
  return categories;
}

const PowerCoreCategory* PlayerPowerCores::GetSpecialPowerCoreCategory() const {
  const auto& config = Context().Data().powerCoreCategoryConfig;
  if (!config || !config->specialCategory) return nullptr;
  const auto* type = config->specialCategory->powerCoreCategoryType();
  if (!type) return nullptr;
  // Gives the entry in troopCategories_ and not the one in the config, since only the former lists
  // the player's cores.
  return Find(troopCategories_,
              [&](const PowerCoreCategory& category) { return SameRecord(category.Type(), type); });
}

const PowerCoreCategory* PlayerPowerCores::GetCategoryFromPowerCore(const PowerCore& core) const {
  return FindCategoryOf(core, buildingCategories_, troopCategories_);
}

PowerCoreList PlayerPowerCores::GetAllSortedCoresForCategory(
    const PowerCoreCategory& category) const {
  // Sorting a copy leaves the category's own order alone.
  PowerCoreList cores = category.cores;
  SortCoresByLevel(Context(), cores);

  std::vector<const config::PowerCoreTemplate*> missing;
  for (const config::PowerCoreTemplate& kind : Context().Data().powerCores) {
    // Looks for templates of this type of which the player has no core, so a kind that is owned
    // several times adds nothing here.
    if (SameRecord(kind.powerCoreCategoryType(), category.Type()) &&
        !Find(category.cores, [&](const auto& core) { return core->Template()->id == kind.id; })) {
      missing.push_back(&kind);
    }
  }
  std::ranges::stable_sort(missing, {}, [](const config::PowerCoreTemplate* kind) {
    // False sorts before true, so kinds that aren't locked come first, whatever their number: an
    // open one with orderNum 9 precedes a locked one with 1.
    return std::pair(kind->locked, kind->orderNum);
  });
  for (const config::PowerCoreTemplate* kind : missing) {
    model::PowerCoreLevelTO record;
    // These cores only stand for kinds that the player lacks, and so borrow the template's id as
    // their own. They aren't filed, so changes by id don't reach them.
    record.powerCoreId = kind->id;
    record.powerCoreTemplateId = kind->id;
    cores.push_back(std::make_shared<PowerCore>(Context().Data(), std::move(record)));
  }
  return cores;
}

int32_t PlayerPowerCores::GetTotalPowerCores(const PowerCoreCategory& category) const {
  // Counts the kinds in the config and not the player's cores, so it stays the same however many
  // are owned.
  return static_cast<int32_t>(std::ranges::count_if(
      Context().Data().powerCores, [&](const config::PowerCoreTemplate& kind) {
        return SameRecord(kind.powerCoreCategoryType(), category.Type());
      }));
}

}  // namespace vorn

// A player's power cores: who carries which, and how the screens sort them.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/kept_records.h"
#include "model/profile/player_component.h"
#include "records/forward.h"
#include "records/net/model.h"

namespace vorn {

// Besides the player, entities of a world, dialogs and commands hold on to a core.
using PowerCoreList = std::vector<std::shared_ptr<PowerCore>>;

// One heading under which the screens show cores. It belongs to its PlayerPowerCores.
struct PowerCoreCategory {
  const config::PowerCoreCategoryTemplate& record;
  bool isTroop;  // for cores that troops carry
  PowerCoreList cores;

  const config::PowerCoreCategoryTypesTemplate* Type() const;  // may be null
  std::string TranslatedName() const;
};

class PlayerPowerCores : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;
  ~PlayerPowerCores() override;

  // A troop line got a core, or lost one: then the argument is null.
  Event<const config::TroopUpgradePath*> assignedToTroop;
  Event<> coresChanged;                        // there are more, or fewer
  Event<const std::string&> coreLevelChanged;  // with the core's id

  // ---- To and from records. A profile is filled once. ----
  void PopulateFromTO(const model::PlayerTO& to) override;
  void FinishedPopulatingFromTO() override;
  void PopulateToTO(model::PlayerTO& to) const override;
  // Those that can be used, as a battle's record has them.
  void PopulateFromPowerCoresTO(const model::PowerCoreLevelsTO& to);
  model::PowerCoreLevelsTO PopulateToPowerCoresTO() const;

  // ---- The cores, in the order in which the player got them ----
  const PowerCoreList& Cores() const { return cores_; }
  const PowerCoreList& TroopCores() const { return troopCores_; }
  const PowerCoreList& BuildingCores() const { return buildingCores_; }
  // Of these kinds; without any given, all.
  PowerCoreList GetOwnedCores(std::span<const config::PowerCoreTemplate* const> templates) const;
  PowerCoreList GetPowerCoresOfType(const config::PowerCoreCategoryTypesTemplate& type) const;
  // That the building or troop may carry; without one, all.
  PowerCoreList GetCoresThatMatch(const config::EntityTemplate* carrier) const;

  // Null when there is none.
  std::shared_ptr<PowerCore> FindPowerCoreFromId(std::string_view coreId) const;
  std::shared_ptr<PowerCore> FindPowerCoreAssignedBuilding(int32_t buildingId) const;
  std::shared_ptr<PowerCore> FindPowerCoreAssignedTroop(const config::TroopTemplate* troop) const;
  std::shared_ptr<PowerCore> FindPowerCoreAssignedTroop(std::string_view troopUpgradePathId) const;

  // ---- Changes ----
  // False when the reward gave less than it should; that is logged.
  bool AddCore(const config::PowerCoreReward& reward);
  // 0 takes the core out of its building.
  void AssignCoreToBuilding(std::string_view coreId, int32_t buildingId);
  // An empty id takes the core off its troop.
  void AssignCoreToTroop(std::string_view coreId, std::string troopUpgradePathId);
  // False when the player doesn't have all of them.
  bool DeleteCores(std::span<const std::string> coreIds);
  // `newLevel` is what the server expects to come of it. False for an unknown core.
  bool ChangeCoreLevel(std::string_view coreId, int32_t newLevel, int32_t xpToAdd);
  void RemoveLimitedTimePowerCore(std::shared_ptr<PowerCore> core);
  // Takes expired cores away and tells the player.
  void RefreshPowerCoresTimeLimited();

  // ---- Categories, in the order of the config ----
  // Without the special one, which is for troops.
  std::vector<const PowerCoreCategory*> GetNonSpecialPowerCoreCategoryKeys(bool isTroop) const;
  const PowerCoreCategory* GetSpecialPowerCoreCategory() const;
  // Where the core belongs, also if it is no longer his.
  const PowerCoreCategory* GetCategoryFromPowerCore(const PowerCore& core) const;
  // The player's own, best first, and then one for each kind that the player lacks.
  PowerCoreList GetAllSortedCoresForCategory(const PowerCoreCategory& category) const;
  // How many kinds of the category's type there are.
  int32_t GetTotalPowerCores(const PowerCoreCategory& category) const;

 private:
  void Clear();
  void SetupCores();
  void PutAllAside();
  void File(std::shared_ptr<PowerCore> core);
  void Remove(std::shared_ptr<PowerCore> core);
  void TakeOutOfBuilding(PowerCore& core);
  bool TakeOffTroop(PowerCore& core);

  // Of kinds that the config lacks, or all while the feature is off. They stay the player's.
  KeptRecords<model::PowerCoreLevelTO> kept_;
  PowerCoreList cores_;
  PowerCoreList troopCores_;
  PowerCoreList buildingCores_;
  std::map<std::string, std::shared_ptr<PowerCore>, std::less<>> coresByTroopUpgradePath_;
  std::map<int32_t, std::shared_ptr<PowerCore>> coresByBuildingId_;
  std::vector<PowerCoreCategory> troopCategories_;
  std::vector<PowerCoreCategory> buildingCategories_;
};

}  // namespace vorn

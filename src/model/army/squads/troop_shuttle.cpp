#include "model/army/squads/troop_shuttle.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_profile.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

auto Holds(const config::TroopTemplate* troop) {
  return [troop](const ShuttleTroop& each) { return SameRecord(each.troop, troop); };
}

// Whether the squad has got on without him: a squad is of one faction, and has each identity once.
bool IsPlaceTaken(const std::vector<const config::TroopTemplate*>& present,
                  const config::TroopTemplate& back) {
  const auto isHe = [&](const config::TroopTemplate* other) {
    return other->troopUpgradePath_id == back.troopUpgradePath_id;
  };
  return std::ranges::none_of(present, isHe) &&
         std::ranges::any_of(present, [&](const config::TroopTemplate* other) {
           return !SameRecord(GetTroopFaction(other), GetTroopFaction(&back)) ||
                  SameRecord(GetTroopIdentity(other), GetTroopIdentity(&back));
         });
}

void SetPowerCore(model::BattleTroopTO& to, const PowerCore* core) {
  to.powerCoreTemplateId = core ? core->LevelTO().powerCoreTemplateId : std::string();
  to.powerCoreLevel = core ? core->LevelTO().powerCoreLevel : 0;
}

}  // namespace

int32_t TroopShuttle::GetNumberSlots() const {
  return template_ ? template_->numSlots : 0;
}

const model::BattleTroopTO* TroopShuttle::Find(const config::TroopTemplate* troop) const {
  const auto* found = vorn::Find(troops_, Holds(troop));
  return found ? &found->to : nullptr;
}

std::vector<const config::TroopTemplate*> TroopShuttle::TroopTemplates() const {
  std::vector<const config::TroopTemplate*> troops;
  for (const ShuttleTroop& each : troops_) troops.push_back(each.troop);
  return troops;
}

std::vector<model::BattleTroopTO> TroopShuttle::BattleTroopTOs() const {
  std::vector<model::BattleTroopTO> troops;
  for (const ShuttleTroop& each : troops_) troops.push_back(each.to);
  return troops;
}

std::vector<model::BattleTroopTO> TroopShuttle::StoredTroopTOs() const {
  std::vector<model::BattleTroopTO> troops = BattleTroopTOs();
  kept_.AddTo(troops, static_cast<size_t>(GetNumberSlots()));
  return troops;
}

std::vector<const config::PowerCoreTemplate*> TroopShuttle::PowerCores(const GameData& data) const {
  std::vector<const config::PowerCoreTemplate*> cores;
  for (const ShuttleTroop& each : troops_) {
    if (const auto* core = data.GetPowerCoreById(each.to.powerCoreTemplateId))
      cores.push_back(core);
  }
  return cores;
}

const config::FactionConfig* TroopShuttle::FactionConfig() const {
  for (const ShuttleTroop& each : troops_) {
    if (const config::FactionConfig* faction = GetTroopFaction(each.troop)) return faction;
  }
  return nullptr;
}

void TroopShuttle::AddTroop(const config::TroopTemplate& troop, model::BattleTroopTO to) {
  if (ShuttleTroop* present = vorn::Find(troops_, Holds(&troop))) {
    present->to = std::move(to);
    return;
  }
  size_t place = troops_.size();
  if (!vacated_.empty()) {
    place = vacated_.back();
    vacated_.pop_back();
  }
  troops_.insert(troops_.begin() + static_cast<ptrdiff_t>(place), {&troop, std::move(to)});
}

void TroopShuttle::AddTroop(const config::TroopTemplate& troop, const PlayerProfile* owner) {
  if (!template_) return;
  model::BattleTroopTO to;
  to.troopConfigId = troop.id;
  to.shuttleId = template_->id;
  to.techniqueLevel = owner ? owner->Troops().GetTechniqueLevelForTemplate(&troop) : 1;
  SetPowerCore(to, owner ? owner->PowerCores().FindPowerCoreAssignedTroop(&troop).get() : nullptr);
  AddTroop(troop, std::move(to));
}

void TroopShuttle::RemoveTroop(const config::TroopTemplate* troop) {
  const auto found = std::find_if(troops_.begin(), troops_.end(), Holds(troop));
  if (found == troops_.end()) return;
  vacated_.push_back(static_cast<size_t>(found - troops_.begin()));
  troops_.erase(found);
}

void TroopShuttle::ClearTroops() {
  troops_.clear();
  vacated_.clear();
  forcedTroops_ = false;
}

void TroopShuttle::ForceTroops(std::span<const config::ForcedTroopTemplate> troops) {
  ClearTroops();
  for (const config::ForcedTroopTemplate& forced : troops) {
    if (!forced.troop()) continue;
    model::BattleTroopTO to;
    to.troopConfigId = forced.troop()->id;
    if (template_) to.shuttleId = template_->id;
    to.techniqueLevel = static_cast<int32_t>(forced.techniqueLevel);
    if (forced.powerCore()) {
      to.powerCoreTemplateId = forced.powerCore()->id;
      to.powerCoreLevel = static_cast<int32_t>(forced.powerCoreLevel);
    }
    AddTroop(*forced.troop(), std::move(to));
  }
  forcedTroops_ = true;
}

void TroopShuttle::PopulateFromPrototypeConfig(const config::PrototypeConfig& prototype) {
  if (prototype.shuttles().empty() || !prototype.shuttles().front()) return;
  template_ = prototype.shuttles().front();
  ClearTroops();
  std::vector<const config::TroopTemplate*> candidates = prototype.troops();
  while (GetTroopCount() < GetNumberSlots() && !candidates.empty()) {
    const auto chosen =
        candidates.begin() + GlobalRandomInteger(0, static_cast<int32_t>(candidates.size()));
    if (const config::TroopTemplate* troop = *chosen) {
      model::BattleTroopTO to;
      to.troopConfigId = troop->id;
      to.techniqueLevel = std::max(prototype.techniqueLevel, 1);
      AddTroop(*troop, std::move(to));
    }
    candidates.erase(chosen);
  }
}

void TroopShuttle::ReplaceTroops(const GameData& data,
                                 const std::vector<model::BattleTroopTO>& troops,
                                 const PlayerProfile& owner) {
  const std::vector<const config::TroopTemplate*> present = TroopTemplates();
  ClearTroops();
  kept_.Read(troops, [&](const model::BattleTroopTO& former) {
    const config::TroopTemplate* troop = data.GetTroopById(former.troopConfigId);
    if (!troop) {
      Logger::Warn("Troop template not found:", former.troopConfigId);
      return false;
    }
    // Whose side the config doesn't tell just now may still belong here.
    if (GetTroopIdentity(troop) && IsPlaceTaken(present, *troop)) return true;
    troop = owner.Troops().GetTemplateByUpgradePath(troop->troopUpgradePath());
    if (!troop || troop->level <= 0) {
      Logger::Warn("Troop was not unlocked! Not adding to default setup!", former.troopConfigId);
      return false;
    }
    if (!owner.Troops().IsAvailableForBattle(troop)) return false;
    AddTroop(*troop, &owner);
    return true;
  });
}

void TroopShuttle::ConsiderSwappingInUpgradedTroop(const config::TroopTemplate& upgraded,
                                                   const PlayerProfile& owner) {
  const auto former = std::find_if(troops_.rbegin(), troops_.rend(), [&](const auto& each) {
    return each.troop->troopUpgradePath_id == upgraded.troopUpgradePath_id;
  });
  if (former == troops_.rend()) return;
  RemoveTroop(former->troop);
  AddTroop(upgraded, &owner);
}

void TroopShuttle::UpdatedPowerCore(std::string_view upgradePathId, const PowerCore* core) {
  for (ShuttleTroop& each : troops_) {
    if (each.troop->troopUpgradePath_id == upgradePathId) SetPowerCore(each.to, core);
  }
}

void TroopShuttle::UpdateTemplate(const config::ShuttleTemplate& newTemplate) {
  if (newTemplate.numSlots < GetNumberSlots()) {
    Logger::ErrorCh(LogChannels::Troops, 34,
                    "Error updating shuttle template, less troops that previous");
    return;
  }
  template_ = &newTemplate;
  for (ShuttleTroop& each : troops_) each.to.shuttleId = newTemplate.id;
}

std::optional<TroopShuttle> RebuildFromBattleTroopTOs(
    const GameData& data, std::span<const model::BattleTroopTO> troops,
    const config::ShuttleTemplate* shuttleTemplate) {
  std::optional<TroopShuttle> shuttle;
  for (const model::BattleTroopTO& to : troops) {
    const config::TroopTemplate* troop = data.GetTroopById(to.troopConfigId);
    if (!troop) {
      Logger::Warn("Troop template not found:", to.troopConfigId);
      continue;
    }
    if (!shuttle) {
      const auto* own = shuttleTemplate ? nullptr : data.GetShuttleTemplateById(to.shuttleId);
      if (!shuttleTemplate && !own) {
        Logger::Warn("Shuttle for troop not found:", to.shuttleId);
        continue;
      }
      shuttle = own ? TroopShuttle(own, own->index) : TroopShuttle(shuttleTemplate);
    }
    if (shuttleTemplate || to.shuttleId == shuttle->ShuttleTemplate()->id) {
      shuttle->AddTroop(*troop, to);
    } else {
      Logger::Warn("Troops with multiple shuttle ids detected:", to.shuttleId, to.troopConfigId);
    }
  }
  return shuttle;
}

std::optional<TroopShuttle> RecreateShuttleForReplay(const GameData& data,
                                                     const model::BattleReplayTO& replay,
                                                     bool onlyDeployed) {
  const config::ShuttleTemplate* shuttleTemplate = nullptr;
  for (const model::BattleTroopTO& to : replay.troops) {
    if (const auto* known = data.GetShuttleTemplateById(to.shuttleId)) shuttleTemplate = known;
  }
  if (!shuttleTemplate) return std::nullopt;

  TroopShuttle shuttle(shuttleTemplate);
  const auto add = [&](model::BattleTroopTO to) {
    const config::TroopTemplate* troop = data.GetTroopById(to.troopConfigId);
    if (!troop) return;
    to.shuttleId = shuttleTemplate->id;
    shuttle.AddTroop(*troop, std::move(to));
  };
  if (!onlyDeployed) {
    for (const model::BattleTroopTO& to : replay.troops) add(to);
    return shuttle;
  }
  for (const model::PlayerInputTO& input : replay.inputs) {
    if (input.type != model::PlayerInputTO::Type::DeployTroop || !input.deployTroop) continue;
    const auto* stored = GetBattleTroopTOForTroop(replay, input.deployTroop->troopId);
    model::BattleTroopTO to = stored ? *stored : model::BattleTroopTO();
    to.troopConfigId = input.deployTroop->troopId;
    to.techniqueLevel = input.deployTroop->techniqueLevel;
    add(std::move(to));
  }
  return shuttle;
}

const model::BattleTroopTO* GetBattleTroopTOForTroop(const model::BattleReplayTO& replay,
                                                     std::string_view troopId) {
  return Find(replay.troops, [troopId](const auto& to) { return to.troopConfigId == troopId; });
}

}  // namespace vorn

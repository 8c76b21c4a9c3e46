// What the screens show of a troop that the user owns or could own.
#pragma once

#include <cstdint>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class ModelContext;
class UserProfile;

enum class TroopState : uint32_t {
  None = 0,
  StasisLocked = 1,  // owned at level 0, its locked form
  Unlockable = 2,    // never given, nor is IsOnDispatch
  Unlocked = 4,
  Upgradeable = 8,             // has the experience for the next level
  StageUpgradeAvailable = 16,  // the next level takes the workshop
  IsOnDefense = 32,
  IsOnDispatch = 64,
  Maximum = 128,
  IsStageUpgrading = 256,
  MissingInAction = 512,   // not owned
  IsNew = 1024,            // the user hasn't looked at it yet
  IsAnySiblingNew = 2048,  // nor at some owned troop of the same identity
  TechniqueUpgradeAvailable = 4096,
  TechniqueMaximum = 8192,
  BusyDoingSomething = IsOnDispatch | IsStageUpgrading,
};

constexpr TroopState operator|(TroopState a, TroopState b) {
  return static_cast<TroopState>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}
constexpr TroopState& operator|=(TroopState& a, TroopState b) {
  return a = a | b;
}

// Whether any of the flags is set.
constexpr bool HasState(TroopState state, TroopState flags) {
  return (static_cast<uint32_t>(state) & static_cast<uint32_t>(flags)) != 0;
}

TroopState GetTroopState(const ModelContext& context, const model::TroopLevelTO* owned);

bool HasBeenViewed(const ModelContext& context, const model::TroopLevelTO* owned);

// The badge of the line: 1 when the user can raise its level, else 0.
int32_t GetRoosterValue(const ModelContext& context, const config::TroopUpgradePath* upgradePath);

// Whether the user has unlocked it since last looking at the list of troops. No screen shows it
// yet.
bool IsNewlyUnlocked(const ModelContext& context, std::string_view troopId);

}  // namespace vorn

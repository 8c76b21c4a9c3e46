// A player's level and what it takes to reach the next one, the avatar, and the switches: named
// marks of what the player has done or seen, which requirements ask for.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"
#include "records/box.h"
#include "records/config/values.h"

namespace vorn {

class GameData;

class PlayerInfo : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void FinishedPopulatingFromTO() override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // ---- The level; from 1 ----
  int32_t Level() const { return level_; }
  const config::PlayerLevel* CurrentLevel() const { return currentLevel_; }
  const config::PlayerLevel* NextLevel() const;  // null at the top
  // Whether that step leads anywhere; else it is logged.
  bool CanLevelUp(const config::PlayerLevel& current, const config::PlayerLevel& next) const;
  void SetPlayerLevel(const config::PlayerLevel& newLevel);
  Event<> levelChanged;

  // From 0 to 1, and above while a level-up waits; 0 at the top.
  float GetXpAsProportionOfNextLevel() const;

  struct XpProgress {
    int32_t current = 0;
    int32_t next = -1;  // -1 at the top
  };
  // Cumulative counts from the first level on, otherwise from the present one.
  XpProgress GetCurrentAndNextXP(bool cumulative) const;

  // ---- The avatar ----
  const config::PersonalFlag* Flag() const { return flag_.get(); }  // null without one
  void SetPersonalFlag(const config::PersonalFlag& flag);
  Event<const config::PersonalFlag&> flagUpdated;

  // ---- The switches ----
  bool HasSwitch(std::string_view switchId) const;
  // Gives whether that changed anything.
  bool SetSwitch(std::string_view switchId, bool value, bool sendToServer);
  // Leaves the one switch that names the version of this client, "client-version-2-14".
  void SetVersionSwitch();
  Event<> switchesChanged;

  // ---- The rest ----
  int32_t TutorialGroup() const;  // which variant of the tutorial the player gets

  int64_t previousOnlineTime = 0;  // [Unix ms]
  int32_t leagueLevel = 0;
  bool iapBanned = false;                       // may not buy with real money
  int64_t nextAllowedAllianceWarStartTime = 0;  // [Unix ms]
  std::string lastAllianceRaidEventParticipated;

 private:
  void CheckLevel();
  void LevelUp();

  int32_t level_ = 1;
  const config::PlayerLevel* currentLevel_ = nullptr;
  bool levelUpIsQueued_ = false;
  veskel::Box<config::PersonalFlag> flag_;
  Subscription resourcesChanged_;
};

// Null at the top.
const config::PlayerLevel* GetNextPlayerLevel(const GameData& data,
                                              const config::PlayerLevel* current);

}  // namespace vorn

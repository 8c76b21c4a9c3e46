// What a battle asks of the client beyond its screens: saving, paying, auditing, running scripts.
// As it stands nothing is sent or shown, no event runs, and scripts act on their world alone.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/context/delayed_calls.h"
#include "records/net/health.h"
#include "records/net/model.h"

namespace vorn {

class PlayerCampaignNode;
class TileWorld;
class WorldHost;

// The steps of a script. Whoever needs them after the call in which he got them makes a copy.
using ActionList = std::span<const veskel::Box<config::BaseAction>>;

// What the player did in one tick of a battle that the server follows.
struct OngoingBattleInput {
  std::string battleId;
  config::BattleType battleType{};
  std::vector<model::PlayerInputTO> inputs;
  // In a raid, what is left of the base after them.
  std::optional<std::vector<commands::BuildingHealthTO>> buildingHealth;
  std::optional<std::vector<commands::OutpostTroopHealthTO>> outpostPops;
};

class BattleHost {
 public:
  virtual ~BattleHost() = default;

  // ---- Commands to the server ----
  // The record holds the squad, and no inputs yet.
  virtual void RecordOngoingBattleStart(const std::string& /*battleId*/, config::BattleType,
                                        const model::BattleReplayTO&) {}
  virtual void RecordOngoingBattleInput(const OngoingBattleInput&) {}
  virtual void ClaimTutorialGift(const config::TutorialGift&) {}
  // Each as soon as the battle is finished. The castle level is the defender's at its start.
  virtual void SaveBattle(TileWorld&, int32_t /*castleLevel*/) {}
  virtual void SaveRaid(TileWorld&, int32_t /*castleLevel*/) {}
  virtual void SaveCampaign(TileWorld&, PlayerCampaignNode&) {}
  virtual void PayForCampaign(PlayerCampaignNode&) {}  // when the battle starts

  // ---- Opponents ----
  virtual void SetLastBattleId(const std::string&) {}  // for the log records that are sent off
  virtual std::string MakePlayerName() { return {}; }  // for one who has none

  // ---- Where the player is ----
  // Puts it on top, also if it is there already. It lasts until it is removed, and may change.
  virtual void PushContext(const config::ClientContext&) {}
  virtual void RemoveContext(const config::ClientContext&) {}
  virtual void InvalidateContext() {}
  // A battle has finished. The home base asks once, when it is seen again.
  void SetReturningFromBattleMap() { returningFromBattleMap_ = true; }
  bool CollectReturnFromBattleMap() { return std::exchange(returningFromBattleMap_, false); }

  // ---- Scripts ----
  virtual bool IsCurtainFadedOut() const { return true; }  // the one that hides the loading
  // False when it can't be shown now; then `done` is not called. Nor is it once the world is gone.
  virtual bool RunDialogDirect(const config::DialogScript&, std::function<void()> /*done*/) {
    return false;
  }
  // One after the other, the first at once. Here those that don't act on a world are passed over.
  virtual void RunActions(WorldHost& host, TileWorld* world, ActionList actions);
  // By the client's clock, on whichever world is shown by then.
  void RunActionsAfter(WorldHost& host, float seconds, ActionList actions);

 private:
  std::vector<DelayedCalls::Ticket> waitingActions_;
  bool returningFromBattleMap_ = false;
};

}  // namespace vorn

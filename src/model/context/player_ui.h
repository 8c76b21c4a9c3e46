// What the rules of the player ask of the screens. Without screens the answers are those of a
// player who reads every message and cancels what costs something.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "records/config/meta.h"
#include "records/forward.h"

namespace vorn {

class Combiner;
class PowerCore;
class RewardDialogCollection;
class UserTimeline;

// What a dialog shows about a requirement that isn't met.
struct RequirementDialogData {
  const config::MavelAsset* dialog = nullptr;  // the usual one without
  std::string title;
  std::string desc;
  std::string callToAction;  // the label of the button; "Continue" without
  std::string body;
  const config::BuildingTemplate* building = nullptr;  // to picture, or else the image
  const config::MavelAsset* image = nullptr;
  bool freeTopup = false;
  config::Resource resourceCost;  // on the button; none for an amount of 0
};

class PlayerUi {
 public:
  virtual ~PlayerUi() = default;

  virtual void ShowMessage(const std::string&) {}

  // `answer` is called once: with true when the player pressed the button.
  virtual void ShowRequirement(const RequirementDialogData&, std::function<void(bool)> answer) {
    answer(false);
  }

  // Whether so much premium currency is only spent when the player confirms it.
  virtual bool MustConfirmSpending(int32_t) { return false; }
  // `purpose` says in the player's words what he gets for it; empty where that is unknown.
  virtual void ConfirmSpending(int32_t, const std::string& /*purpose*/,
                               std::function<void(bool)> answer) {
    answer(false);
  }

  virtual void OpenPremiumShop() {}
  virtual void DirectToShop(const config::BuildingTemplate&) {}  // where the building is sold
  virtual bool CanPointToBuilding() { return false; }
  virtual void PointToBuilding(int32_t) {}

  // A battle needs the troop, which is still on its way back from the last one.
  virtual void OfferToSkipReturn(const config::TroopTemplate&) {}

  // ---- News, for when the home base is free ----
  virtual void ShowQuestProgress(const config::QuestTemplate&) {}
  virtual void ShowLevelUp(const config::PlayerLevel& /*from*/, const config::PlayerLevel& /*to*/) {
  }
  virtual void ShowTroopUpgrade(const config::TroopTemplate& /*reached*/) {}
  // What the stores had no room for, and is in the inventory.
  virtual void ShowKeptSurplus(const config::Resource&) {}

  // The troop that carried it last; null for none.
  virtual void ShowExpiredCore(std::shared_ptr<PowerCore>, const config::TroopTemplate*) {}
  // Celebrates what the player has finished, as soon as the lab shows the combiner.
  enum class CombinerStep : uint8_t { Unlocked, UpgradeLevel, RankUp };
  virtual void ShowCombinerStep(Combiner&, CombinerStep) {}

  // Whether the dialog on top is that of the elite mode.
  virtual bool IsShowingEliteMode() { return false; }

  // ---- Rewards and offers ----
  // Whether a dialog of rewards may open this moment: the player is not on the way somewhere.
  virtual bool CanShowRewardsNow() { return true; }
  virtual void PreloadRewards(const RewardDialogCollection&) {}
  // `closed` is called once: when the player has seen them, or when there is no way to show them.
  virtual void ShowRewards(std::shared_ptr<RewardDialogCollection>, std::function<void()> closed) {
    closed();
  }
  virtual void ShowOffer(const UserTimeline&, std::string_view /*trafficSource*/) {}

  // Runs the callback once the player has an eye for it: outside battles, or at the home base, with
  // no dialog open. One with the id of a waiting one is dropped.
  // What covers nothing doesn't wait for who chats.
  enum class Priority : int8_t { CoversNothing = -2, Reward = -1, Standard = 0, HeavyDialog = 1 };
  virtual void QueueNonBattle(std::function<void()> callback, std::string_view, Priority) {
    callback();
  }
  virtual void QueueHomeBase(std::function<void()> callback, std::string_view,
                             Priority = Priority::Standard) {
    callback();
  }
};

}  // namespace vorn

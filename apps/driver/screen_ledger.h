// Compares what the player reads with what happens to his stores and his inventory: he pays no
// price that he hasn't read, every gain that he reads of has come, and what he has bought is there
// within ten seconds, wherever he has bought it. What he had when a session ended is there in the
// next one.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "driver/possessions.h"
#include "engine/scene/handle.h"
#include "foundation/collections/event.h"
#include "records/config/values.h"

namespace vorn {

class QVBaseDialog;
class ResourceFloatingOverlay;
class Session;

class ScreenLedger {
 public:
  // He stands in a shop, and something that he was given isn't on the screen yet.
  static bool IsPurchaseOnItsWay();

  void Read();     // what is on the screen now
  void OnFrame();  // after each one
  // The program is about to be killed: only what the gateway has heard of will last.
  void ExpectKill();

  // What was wrong since the last time; empty when nothing was. What he loses without having done
  // anything is no price.
  std::string Settle(bool hasActed);

 private:
  using Resources = std::vector<config::Resource>;

  void Follow(Session& session);
  void NotePossessions();
  void ExpectPossessions();
  std::string FindLosses();
  void CountUntold();
  void ReadGains();
  bool TakeArrival(const config::Resource& told);
  bool HasRead(int32_t price) const;
  std::string FindUnreadPrices() const;
  bool IsPurchaseHeldBack();

  struct Holdings {
    std::string clide;
    bool isConfirmed = false;  // the gateway has heard of all that he has spent
    std::string lastDefence;   // in which others have robbed him
    Possessions possessions;
  };
  std::optional<Holdings> heldLast_;  // when the last session ended, if that is known

  Handle<const Session> session_;
  std::optional<double> secondsAtHome_;  // none until the player is there
  std::string doubled_;                  // what he has more than in the last session
  Possessions missing_;  // what he should have of things that he had in the last session
  std::vector<Subscription> subscriptions_;
  std::optional<double> purchaseSince_;    // on its way [s of the scene]
  Resources arrived_;                      // and not yet read of, the newest last
  Resources paid_;                         // since the last time
  size_t defences_ = 0;                    // in which others have robbed him
  std::deque<std::set<int64_t>> numbers_;  // of the last looks

  Handle<const QVBaseDialog> window_;  // of rewards, which are his once it is closed
  Resources inWindow_, told_;
  std::set<Handle<ResourceFloatingOverlay>> overBuildings_;  // that have been read
};

}  // namespace vorn

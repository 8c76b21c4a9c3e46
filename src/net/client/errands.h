// What the game sends by itself, and sends again whenever it is due: an open order's receipt, the
// code of a link, the device for push messages. If the servers can't stand one of them, it must not
// keep the player from his home. So what has gone out twice without an answer waits for an hour.
// After the first time it goes alone, for nothing else is to take the blame.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "config/settings/setting.h"
#include "net/client/command_queue.h"

namespace vorn {

class Errands {
 public:
  explicit Errands(ScopedPrefs notes) : notes_(notes) {}

  static bool IsErrand(ReqRepType type);

  bool MustWait(const VornServiceReq& request) const;
  void KeepSuspectsAlone(CommandQueue::Batch& batch) const;  // by making it shorter

  void BatchLeaves(const std::vector<VornServiceReq>& requests);
  void IsAnswered(const VornServiceReq& request);

 private:
  ScopedPrefs notes_;
  std::set<std::string> underWay_;  // keys there; these have still to show whether they fail
};

}  // namespace vorn

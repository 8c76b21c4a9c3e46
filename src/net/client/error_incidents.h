// Failures that the player must see. The first one restarts the application, whose start-up then
// finds it here and shows it instead of logging in.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "foundation/collections/event.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

// What the servers have to do with an incident. It tells whether what was under way is to blame.
enum class ServerFailure : uint8_t {
  None,       // a lost line, say, or a fault of the client's own
  Explained,  // they have turned it away and said why, such as for maintenance
  Unexplained,
};

struct ErrorIncident {
  int32_t errorCode = 0;        // 0: nothing is broken, as when the connection is lost
  std::string friendlyMessage;  // translated; empty: the text of the code
  std::string debugMessage;
  std::string friendlyButtonText;
  // This version may not go on: the dialog's button opens the link, and never closes it.
  std::optional<std::string> upgradeUrl;
  // The server doesn't let this device into its account: the player needs another way in.
  bool loginRefused = false;
  ServerFailure serverFailure = ServerFailure::None;

  static ErrorIncident UpgradeRequired(std::string upgradeUrl);
  static ErrorIncident LoginRefused();

  std::string GetLogString() const;

  // What its dialog says.
  std::string DialogText() const;
  std::string ButtonText() const;
};

enum class PreventRestartOnErrorReasons : uint8_t { None, Editor };

class ErrorIncidents {
 public:
  explicit ErrorIncidents(RoutineScheduler& scheduler) : routines_(scheduler) {}

  // Does nothing while another one is pending.
  void Throw(ErrorIncident incident);
  void ThrowNonCritical(std::string localString, std::string buttonText = {},
                        ServerFailure failure = ServerFailure::None);
  // For work that others wait for: an exception that leaves it becomes an incident.
  FrameRoutine Guard(std::string name, FrameRoutine work);

  const std::optional<ErrorIncident>& Pending() const { return pending_; }
  std::optional<ErrorIncident> Pop() { return std::exchange(pending_, std::nullopt); }

  // While it holds any, an incident is only logged and kept.
  std::set<PreventRestartOnErrorReasons> reasonsToPreventRestartOnErrors;

  Event<> restartComing;  // from inside Throw: whatever is under way stops
  Event<> restartDue;     // at the end of that frame, when it is safe to end the session

 private:
  FrameRoutine RestartTask();

  std::optional<ErrorIncident> pending_;
  RoutineOwner routines_;
};

}  // namespace vorn

// What a test has asked to go wrong. Each fault strikes as often as it was asked for, in the order
// of asking, and then the gateway is sound again.
#pragma once

#include <cstdint>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "records/net/envelope.h"
#include "records/net/transport.h"

namespace vorn {

enum class LineFault : uint8_t {
  Stall,      // the call is neither applied nor answered, and the connection stays
  Cut,        // the connection ends before the call is applied
  LoseReply,  // it ends after the call is applied
};

// With a status, of the reply's header or of a batch, the call is answered so and not applied.
using CallFault = std::variant<LineFault, network::GatewayStatus, commands::RespStatus>;

enum class DownloadFault : uint8_t {
  NotFound,
  ServerError,
  Damaged,  // one byte differs
  Cut,      // the connection ends after half of the file
  Stall,    // nothing comes after half of the file
};

// Any thread may call.
template <class Fault>
class Faults {
 public:
  static constexpr int kAlways = -1;

  // It strikes what has `part` in its name: a call's service, a download's path.
  void Add(std::string part, Fault fault, int times = 1) {
    const std::lock_guard lock(mutex_);
    if (times != 0) waiting_.push_back({std::move(part), fault, times});
  }

  void Clear() {
    const std::lock_guard lock(mutex_);
    waiting_.clear();
  }

  std::optional<Fault> Take(std::string_view name) {
    const std::lock_guard lock(mutex_);
    for (auto each = waiting_.begin(); each != waiting_.end(); ++each) {
      if (name.find(each->part) == std::string_view::npos) continue;
      const Fault fault = each->fault;
      if (each->times != kAlways && --each->times == 0) waiting_.erase(each);
      return fault;
    }
    return std::nullopt;
  }

 private:
  struct Waiting {
    std::string part;
    Fault fault;
    int times;
  };

  std::mutex mutex_;
  std::list<Waiting> waiting_;
};

}  // namespace vorn

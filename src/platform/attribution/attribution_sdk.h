// What the game uses of the services that tell an advertiser where an installation came from.
#pragma once

#include <functional>
#include <string>

namespace vorn {

class AttributionSdk {
 public:
  virtual ~AttributionSdk() = default;

  virtual void ReportConversion(const std::string& code) = 0;  // needs no Init

  // `onData` hears a JSON text on a later frame, as often as the service learns something.
  using OnData = std::function<void(const std::string& data)>;
  virtual void Init(const std::string& appId, OnData onData) = 0;
  virtual void GrantConsent() = 0;
  virtual std::string AttributionData() const = 0;  // empty while it knows nothing
  virtual std::string DeviceId() const = 0;
};

}  // namespace vorn

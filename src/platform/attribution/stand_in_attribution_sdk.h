// A stand-in for install attribution. It notes what it is told in stand_ins/attribution.json, and
// knows of no advertisement unless it is given one. Its device id is made by chance.
#pragma once

#include "platform/attribution/attribution_sdk.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInAttributionSdk : public AttributionSdk, public StandIn {
 public:
  StandInAttributionSdk() : StandIn("attribution.json") {}

  void ReportConversion(const std::string& code) override { Note("conversionCode", code); }
  void Init(const std::string& appId, OnData onData) override;
  void GrantConsent() override { Note("consent", "granted"); }
  std::string AttributionData() const override { return data_; }
  std::string DeviceId() const override { return deviceId_; }

  void Deliver(std::string data);  // as if the service had found the installation's source

 private:
  void Note(const std::string& member, const std::string& value);

  OnData onData_;
  std::string deviceId_, data_;
};

}  // namespace vorn

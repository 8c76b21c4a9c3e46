// One timeline of purchase offers and how far the user is in it. Each step has a countdown, a time
// in which its offer stands, and a cooldown; then the next step begins.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "model/context/analytics.h"
#include "records/config/meta.h"
#include "records/net/model.h"

namespace vorn {

class PlayerProfile;

class UserTimeline {
 public:
  using Status = model::TimelineStatusTO::Status;

  UserTimeline(PlayerProfile& profile, const config::InAppPurchaseTimeline& record)
      : profile_(profile), record_(record) {}

  const config::InAppPurchaseTimeline& Template() const { return record_; }
  Status StepStatus() const { return state_.status; }
  const config::InAppPurchaseTimelineStep* StepTemplate() const;  // null before and after all steps
  // What the current step offers; null for nothing.
  const config::InAppPurchaseBundle* Bundle() const;
  // Until the end of its time, which Settle notices later.
  bool IsOffering() const;
  // The end of the current phase, if it has one.
  std::optional<DateTime> NextEvent() const;

  void PopulateFromTO(const model::TimelineStatusTO& to);
  model::TimelineStatusTO PopulateToTO() const;

  // Brings the timeline up to date. Phases that ended meanwhile count from now on. Gives whether
  // anything changed.
  bool Settle(int64_t now);  // [Unix ms]

  // The offer was bought: it ends now.
  void BumpUpdate(int64_t now);  // [Unix ms]

  // Shows the offer while it stands.
  void OpenDialog(std::string_view trafficSource) const;

 private:
  struct State {
    Status status = Status::Inactive;
    const config::InAppPurchaseTimelineStep* step = nullptr;  // of a finished timeline, the last
    int64_t startTime = 0;                                    // of the phase [Unix ms]
    std::string missingStepId = {};  // in the place of the step, while the config lacks that

    bool operator==(const State&) const = default;
  };

  bool Passes(const config::RequirementTemplate* requirement) const;
  bool IsOffered(const config::InAppPurchaseTimelineStepBundle& step) const;
  bool IsValid(const config::InAppPurchaseTimelineStep* step) const;
  std::optional<int64_t> PhaseEnd() const;  // [Unix ms]
  bool Advance(int64_t now);
  void Deactivate();
  void Announce(const State& before);

  PlayerProfile& profile_;
  const config::InAppPurchaseTimeline& record_;
  State state_;
};

// What analytics record of an offer. Both may be null.
void AddBundleParameters(AnalyticsParameters& parameters,
                         const config::InAppPurchaseTimeline* timeline,
                         const config::InAppPurchaseTimelineStep* step);

}  // namespace vorn

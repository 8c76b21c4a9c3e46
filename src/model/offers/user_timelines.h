// The user's timelines of purchase offers, one for each that the config has.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/offers/user_timeline.h"
#include "model/profile/kept_records.h"
#include "model/profile/player_component.h"

namespace vorn {

class UserTimelines : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // When the server changed these.
  void PopulateFromTO(const std::vector<model::TimelineStatusTO>& changed);

  // For every frame outside battles: brings them up to date, but not more often than every ten
  // seconds, and tells the server.
  void TickTimelines();
  Event<> updated;

  // Null when there is none.
  UserTimeline* GetTimelineById(std::string_view id);
  UserTimeline* GetTimelineWithBundleEndingSoonest();
  UserTimeline* GetTimelineOffering(const commands::ConsumePurchaseResult& purchase);

  void OnBundlePurchased(const commands::ConsumePurchaseResult& purchase);  // ends its offer

 private:
  UserTimeline* FindTimeline(std::string_view id);
  void Read(const std::vector<model::TimelineStatusTO>& statuses);
  std::vector<model::TimelineStatusTO> Statuses() const;

  std::vector<std::unique_ptr<UserTimeline>> timelines_;  // in the order of the config
  KeptRecords<model::TimelineStatusTO> kept_;
  int64_t nextUpdateTime_ = 0;  // [Unix ms]
  Subscription clientContextChanged_;
};

}  // namespace vorn

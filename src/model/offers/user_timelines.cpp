/*
 * Builds one timeline for each config record, lays the player's stored statuses over them and
 * moves them on as time passes. Statuses whose timeline the config lacks go to `kept_`, and
 * Statuses() merges them back, so they survive saving, server updates and what a tick sends. A
 * full load must come before the lookups, since it creates the objects they return; the next full
 * load destroys these, so don't hold such pointers across one.
 */
#include "model/offers/user_timelines.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/offers/honoured_purchase.h"
#include "model/profile/user_profile.h"

namespace vorn {

void UserTimelines::Attach() {
  clientContextChanged_ =
      Context().events.clientContextChanged.Subscribe([this] { TickTimelines(); });
}

void UserTimelines::PopulateFromTO(const model::PlayerTO& to) {
  timelines_.clear();
  for (const auto& record : Context().Data().inAppPurchaseBundleTimelines) {
    timelines_.push_back(std::make_unique<UserTimeline>(Profile(), record));
  }
  Read(to.profileExtra->timelineStatuses);
}

void UserTimelines::PopulateFromTO(const std::vector<model::TimelineStatusTO>& changed) {
  // Starts from the complete list because Read() refills `kept_` from what it is given: the
  // changed statuses alone would drop the kept ones. With A and B held, a change of B and C gives
  // A, the new B, C.
  std::vector<model::TimelineStatusTO> statuses = Statuses();
  for (const model::TimelineStatusTO& status : changed) {
    auto* known = Find(statuses, [&status](const model::TimelineStatusTO& each) {
      return each.timelineId == status.timelineId;
    });
    (known ? *known : statuses.emplace_back()) = status;
  }
  Read(statuses);
}

void UserTimelines::Read(const std::vector<model::TimelineStatusTO>& statuses) {
  // The callback's answer sorts the statuses: false puts one into `kept_` together with its index
  // in this list.
  kept_.Read(statuses, [this](const model::TimelineStatusTO& status) {
    UserTimeline* timeline = FindTimeline(status.timelineId);
    if (timeline) {
      timeline->PopulateFromTO(status);
    } else {
      Logger::WarnCh(LogChannels::IAPTimeline, "Timeline has been erased:", status.timelineId);
    }
    return timeline != nullptr;
  });
}

void UserTimelines::PopulateToTO(model::PlayerTO& to) const {
  to.profileExtra.Ensure().timelineStatuses = Statuses();
}

std::vector<model::TimelineStatusTO> UserTimelines::Statuses() const {
  std::vector<model::TimelineStatusTO> statuses;
  // The timelines come first, in config order, then AddTo() inserts the kept ones at their old
  // indexes. If X was stored before A and B, [A, B] becomes [X, A, B].
  for (const auto& timeline : timelines_) statuses.push_back(timeline->PopulateToTO());
  kept_.AddTo(statuses);
  return statuses;
}

void UserTimelines::TickTimelines() {
  const config::FeatureConfig& features = Context().Data().Features();
  // This check also guards the `*User()` below, which is null for other players' profiles.
  if (!Profile().IsSessionUser() || !Context().device.resolve(features.bundleTimelines) ||
      Context().device.resolve(features.disableIAPs)) {
    return;
  }
  const int64_t now = DateTimeToUnixMs(Context().Now());
  // Holds for context changes as well as frames. The initial 0 lets the first call through.
  if (now < nextUpdateTime_) return;
  nextUpdateTime_ = now + 10'000;  // each time looks at the requirements of all offers

  bool changed = false;
  // `|=` calls Settle() on every timeline; a short-circuiting `||` would leave those after the
  // first change unsettled.
  for (const auto& timeline : timelines_) changed |= timeline->Settle(now);
  if (!changed) return;
  Context().Actions().SetInAppPurchaseTimelines(*User(), Statuses());
  updated.Raise();
}

UserTimeline* UserTimelines::FindTimeline(std::string_view id) {
  const auto* found =
      Find(timelines_, [id](const auto& timeline) { return timeline->Template().id == id; });
  return found ? found->get() : nullptr;
}

UserTimeline* UserTimelines::GetTimelineById(std::string_view id) {
  // An empty id is taken as "no timeline" and logs nothing, unlike an unknown one.
  if (id.empty()) return nullptr;
  UserTimeline* timeline = FindTimeline(id);
  if (!timeline) {
    Logger::ErrorCh(LogChannels::IAPTimeline, 74, "Time line with id", id, "does not exist");
  }
  return timeline;
}

UserTimeline* UserTimelines::GetTimelineWithBundleEndingSoonest() {
  UserTimeline* soonest = nullptr;
  for (const auto& timeline : timelines_) {
    if (!timeline->IsOffering()) continue;
    // The strict comparison keeps the earlier timeline in config order on a tie: of 500, 300 and
    // 300 the second wins.
    if (!soonest || timeline->NextEvent() < soonest->NextEvent()) soonest = timeline.get();
  }
  return soonest;
}

UserTimeline* UserTimelines::GetTimelineOffering(const commands::ConsumePurchaseResult& purchase) {
  const auto* found = Find(timelines_, [&purchase](const auto& timeline) {
    // IsOffering() must be asked first, as the bundle is dereferenced right after it.
    return timeline->IsOffering() && PaysFor(purchase, *timeline->Bundle());
  });
  return found ? found->get() : nullptr;
}

void UserTimelines::OnBundlePurchased(const commands::ConsumePurchaseResult& purchase) {
  UserTimeline* timeline = GetTimelineOffering(purchase);
  if (!timeline) return;
  // Acts at once, without waiting for the ten-second gate of TickTimelines().
  timeline->BumpUpdate(DateTimeToUnixMs(Context().Now()));
  updated.Raise();
}

}  // namespace vorn

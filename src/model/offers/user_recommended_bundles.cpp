/*
 * Keeps one bundle recommended by the server, with its times, and a status that says whether to
 * ask for another. Loading a profile restores the last stored bundle or sends a request; the
 * answer comes back through SetBundleIdFromServer or OnErrorRecieved. ValidForUse drives the
 * status on when it is called, including the timeout, as there is no timer here.
 * CheckEligibleToRecieveBundles overwrites the status, so callers set the final one after it, and
 * it must succeed before SetUpBundle, which relies on the config that it checks.
 */
#include "model/offers/user_recommended_bundles.h"

#include <chrono>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/offers/honoured_purchase.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/record.h"

namespace vorn {

void UserRecommendedBundles::FinishedPopulatingFromTO() {
  if (!Profile().IsSessionUser() || !CheckEligibleToRecieveBundles()) return;
  const model::ProfileExtraTO& extra = Profile().profileExtra;
  if (!extra.recommendedBundleIds.empty()) {
    // The last id is the current one, as PopulateToTO appends new ones at the end.
    SetUpBundle(extra.recommendedBundleIds.back(), extra.lastRecommendationStartTime);
  }
  if (IsUsable()) {
    status_ = Status::RecievedBundle;
  } else {
    RequestBundle();
  }
}

void UserRecommendedBundles::PopulateToTO(model::PlayerTO& to) const {
  model::ProfileExtraTO& extra = to.profileExtra.Ensure();
  auto& ids = extra.recommendedBundleIds;
  if (!bundle_) {
    ids.clear();
    return;
  }
  // Saving the same bundle twice adds its id once only; a different one is appended, and the
  // earlier ids stay.
  if (ids.empty() || ids.back() != bundle_->step.bundle_id) ids.push_back(bundle_->step.bundle_id);
  extra.lastRecommendationStartTime = bundle_->startTime;
}

bool UserRecommendedBundles::CheckEligibleToRecieveBundles() {
  const auto& config = Context().Data().machineLearningConfig;
  const bool eligible = Context().IsFeatureEnabled(ClientFeatureType::MachineLearningBundles) &&
                        config && config->defaultStep() && config->requirement() &&
                        Requirements::Eval(config->requirement(), {Profile()});
  // Whatever status there was is lost here, even RequestedBundle.
  status_ = eligible ? Status::NeedBundle : Status::Uneligible;
  return eligible;
}

void UserRecommendedBundles::SetUpBundle(std::string_view bundleId, int64_t startTime) {
  // Dereferenced unchecked: the caller has made sure that the config and its default step exist.
  const config::InAppPurchaseTimelineStep& times =
      *Context().Data().machineLearningConfig->defaultStep();
  RecommendedBundle& bundle = bundle_.emplace();
  bundle.step.countdownBefore = times.countdownBefore;
  bundle.step.duration = times.duration;
  bundle.step.cooldownAfter = times.cooldownAfter;
  bundle.step.bundle_id = bundleId;
  veskel::Link(bundle.step, Context().Data().Root());

  bundle.startTime = startTime;
  // Without a start the end stays at kMinDateTime, so IsUsable fails and another bundle is
  // requested.
  if (!bundle.HasTimeSet()) return;
  using std::chrono::seconds;
  // With countdown 60, duration 3600 and cooldown 600, it shows from 60 s to 3660 s after the
  // start, and the next can come after 4260 s.
  bundle.visibleStart = UnixMsToDateTime(startTime) + seconds(times.countdownBefore);
  bundle.visibleEnd = bundle.visibleStart + seconds(times.duration);
  bundle.end = bundle.visibleEnd + seconds(times.cooldownAfter);
}

bool UserRecommendedBundles::IsUsable() const {
  return bundle_ && bundle_->HasValidBundle() && Context().Now() <= bundle_->end;
}

void UserRecommendedBundles::RequestBundle() {
  Logger::InfoCh(LogChannels::IAPTimeline, "Requesting Machine Learned Bundle");
  // Time and status are set before the request goes out, so that its answer is recognised as one.
  requestTime_ = DateTimeToUnixMs(Context().Now());
  answerWasUseless_ = false;
  status_ = Status::RequestedBundle;
  ActionsFor(Profile()).RequestMachineLearnedBundle(*User());
}

int64_t UserRecommendedBundles::TimeOutAfterMs() const {
  constexpr int64_t kUsualMinutes = 120;
  const auto& config = Context().Data().machineLearningConfig;
  const int64_t minutes = config ? config->timeOutAfterMinutes : 0;
  // A config without a value, or with 0, gives 120 minutes, which are 7,200,000 ms.
  return (minutes == 0 ? kUsualMinutes : minutes) * 60'000;
}

bool UserRecommendedBundles::ValidForUse() {
  if (status_ == Status::Unknown) CheckEligibleToRecieveBundles();
  switch (status_) {
    case Status::NeedBundle:
      RequestBundle();
      return true;
    case Status::RequestedBundle:
      if (DateTimeToUnixMs(Context().Now()) <= requestTime_ + TimeOutAfterMs()) {
        return true;
      }
      // The server did answer, but with nothing usable, so it is asked again once the waiting time
      // is over. Only silence leads to TimedOut.
      if (answerWasUseless_) {
        RequestBundle();
        return true;
      }
      Logger::InfoCh(LogChannels::IAPTimeline,
                     "Time Out waiting for Server for Machine Learned Bundle");
      // From here ValidForUse gives false and asks no more, until a bundle from the server, a
      // purchase or a newly loaded profile changes the status.
      status_ = Status::TimedOut;
      return false;
    case Status::RecievedBundle:
      if (!IsUsable()) {
        Logger::InfoCh(LogChannels::IAPTimeline, "Machine learned bundle invalid or expired");
        RequestBundle();
      }
      return true;
    default:
      return false;
  }
}

const RecommendedBundle* UserRecommendedBundles::GetBundle() const {
  const DateTime now = Context().Now();
  // The start belongs to the visible time and the end doesn't. During the cooldown this gives null
  // although IsUsable still holds.
  const bool visible = bundle_ && now >= bundle_->visibleStart && now < bundle_->visibleEnd;
  return visible ? &*bundle_ : nullptr;
}

void UserRecommendedBundles::SetBundleIdFromServer(std::string_view bundleId, int64_t startTime) {
  // Has to be read before the eligibility check, which replaces the status.
  const bool isAnswer = status_ == Status::RequestedBundle;
  if (!CheckEligibleToRecieveBundles()) return;
  SetUpBundle(bundleId, startTime);
  if (IsUsable()) {
    status_ = Status::RecievedBundle;
  } else if (isAnswer) {
    // To ask at once would bring the same answer, on and on.
    answerWasUseless_ = true;
    // The check above left NeedBundle, with which ValidForUse would ask at once. requestTime_
    // stays, so the wait runs from the original request.
    status_ = Status::RequestedBundle;
  } else {
    RequestBundle();
  }
  updated.Raise();
}

void UserRecommendedBundles::OnErrorRecieved() {
  status_ = Status::TimedOut;
  updated.Raise();
}

void UserRecommendedBundles::OnBundlePurchased(const commands::ConsumePurchaseResult& purchase) {
  // The bundle must be known to exist before it is dereferenced for PaysFor.
  if (!bundle_ || !bundle_->HasValidBundle() || !PaysFor(purchase, *bundle_->step.bundle())) return;
  Logger::InfoCh(LogChannels::IAPTimeline, "Machine Learned Bundle Purchased");
  // Dropped even if no new one can be requested. A save before the next bundle arrives clears the
  // stored ids.
  bundle_.reset();
  if (CheckEligibleToRecieveBundles()) RequestBundle();
  updated.Raise();
}

}  // namespace vorn

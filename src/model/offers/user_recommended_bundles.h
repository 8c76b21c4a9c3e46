// The purchase bundle that the server picks for the user. The client asks for it, waits for the
// answer and offers the bundle for a while.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/profile/player_component.h"
#include "records/config/meta.h"

namespace vorn {

struct RecommendedBundle {
  config::InAppPurchaseTimelineStepBundle step;  // made for this offer, with the usual times

  int64_t startTime = 0;  // [Unix ms]

  // All the same for an offer without a start, which is over.
  DateTime visibleStart = kMinDateTime;
  DateTime visibleEnd = kMinDateTime;
  DateTime end = kMinDateTime;  // of the cooldown, after which there can be another

  bool HasValidBundle() const { return step.bundle() != nullptr; }
  bool HasTimeSet() const { return startTime > 0; }
};

class UserRecommendedBundles : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void FinishedPopulatingFromTO() override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // Whether the shop can count on a recommendation, be it on its way still. Asks for one if needed.
  bool ValidForUse();
  // The one to show now; null for none.
  const RecommendedBundle* GetBundle() const;
  bool IsUsable() const;  // there is one whose time isn't over, with its cooldown
  Event<> updated;

  // What the server recommends, in answer to a request or on its own account.
  void SetBundleIdFromServer(std::string_view bundleId, int64_t startTime);  // [Unix ms]
  void OnErrorRecieved();

  void OnBundlePurchased(const commands::ConsumePurchaseResult& purchase);

 private:
  enum class Status : uint8_t {
    Unknown,
    Uneligible,
    NeedBundle,
    RequestedBundle,
    RecievedBundle,
    TimedOut,
  };

  bool CheckEligibleToRecieveBundles();
  void SetUpBundle(std::string_view bundleId, int64_t startTime);
  void RequestBundle();
  int64_t TimeOutAfterMs() const;

  Status status_ = Status::Unknown;
  std::optional<RecommendedBundle> bundle_;
  int64_t requestTime_ = 0;        // [Unix ms]
  bool answerWasUseless_ = false;  // the server's, to that request
};

}  // namespace vorn

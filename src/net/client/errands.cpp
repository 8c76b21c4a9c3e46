#include "net/client/errands.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

#include "foundation/collections/lists.h"
#include "foundation/time/device_clock.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

constexpr ReqRepType kErrands[] = {ReqRepType::AlliancePointsEventLeaderboard,
                                   ReqRepType::AllianceRaidBaseStats,
                                   ReqRepType::ClaimMembership,
                                   ReqRepType::ClaimReward,
                                   ReqRepType::ConsumePurchase,
                                   ReqRepType::HarvestAllianceRaidTokens,
                                   ReqRepType::HarvestStones,
                                   ReqRepType::MachineLearnedBundle,
                                   ReqRepType::NudgeContest,
                                   ReqRepType::PlayerLevelUp,
                                   ReqRepType::PointsEventContributionLeaderboard,
                                   ReqRepType::PreSync,
                                   ReqRepType::ReconcileAttacks,
                                   ReqRepType::ReconcileEliteStage,
                                   ReqRepType::RedeemPromoCode,
                                   ReqRepType::RefreshSquadSlotUnlocks,
                                   ReqRepType::RegisterDevice,
                                   ReqRepType::RemoveExpiredPowerCore,
                                   ReqRepType::SetInAppPurchaseTimelines,
                                   ReqRepType::StartNewRaidEvent,
                                   ReqRepType::StashReward,
                                   ReqRepType::UpdateKochavaAttribution,
                                   ReqRepType::UpdatePreviousBattleSetup,
                                   ReqRepType::UpdateRoosters,
                                   ReqRepType::UpdateSwitches};

constexpr TimeSpan kWait = std::chrono::hours(1);
constexpr int64_t kOnce = 1;  // in the place of the time until which it waits [Unix ms]

// One order, code or reward must not hold up the others.
std::string KeyOf(const VornServiceReq& request) {
  const std::string key = "unanswered." + std::string(Name(request.type));
  if (request.consumePurchase) return key + Md5Hex(request.consumePurchase->receiptJson);
  if (request.redeemPromoCode) return key + Md5Hex(request.redeemPromoCode->code);
  if (request.claimReward) return key + Md5Hex(request.claimReward->rewardId);
  if (request.stashReward) return key + Md5Hex(request.stashReward->rewardId);
  return key;
}

}  // namespace

bool Errands::IsErrand(ReqRepType type) {
  return Contains(kErrands, type);
}

bool Errands::MustWait(const VornServiceReq& request) const {
  if (!IsErrand(request.type)) return false;
  const std::string key = KeyOf(request);
  if (underWay_.contains(key)) return false;
  const TimeSpan left = UnixMsToDateTime(notes_.Get(key, int64_t{0})) - DeviceClock::Now();
  return left > TimeSpan::zero() && left <= kWait;  // the clock may have been set back
}

void Errands::KeepSuspectsAlone(CommandQueue::Batch& batch) const {
  const auto isSuspect = [this](const CommandQueue::Command& command) {
    return IsErrand(command->Req().type) && notes_.HasKey(KeyOf(command->Req()));
  };
  const auto suspect = std::ranges::find_if(batch, isSuspect);
  if (suspect != batch.end()) batch.erase(std::max(suspect, batch.begin() + 1), batch.end());
}

// Noted before they are sent: nobody may be left to do so afterwards.
void Errands::BatchLeaves(const std::vector<VornServiceReq>& requests) {
  std::set<std::string> keys;  // a batch may hold the same one several times
  for (const VornServiceReq& request : requests) {
    if (IsErrand(request.type)) keys.insert(KeyOf(request));
  }
  const int64_t end = DateTimeToUnixMs(DeviceClock::Now() + kWait);
  for (const std::string& key : keys) notes_.Set(key, notes_.HasKey(key) ? end : kOnce);
  notes_.Save();
  underWay_ = std::move(keys);
}

void Errands::IsAnswered(const VornServiceReq& request) {
  if (!IsErrand(request.type)) return;
  underWay_.erase(KeyOf(request));
  notes_.DeleteKey(KeyOf(request));
  notes_.Save();
}

}  // namespace vorn

/*
 * Checks how the manager takes in notifications: which are dropped as repeats, in which order the
 * rest is applied, and what happens before the first sync or when a subscriber interferes. A log
 * subscribed to the manager writes down each dispatched id with its period and whether a batch was
 * under way. Comparing that text covers order, repeats and batching at once. Two further tests run
 * through the type numbers with missing and with empty payloads.
 */
#include "model/notifications/notifications_manager.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "model/alliance/alliance_player.h"
#include "model/rewards/user_records.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace vorn {
namespace {

using commands::NotificationTO;
using commands::NotificationType;
using enum NotificationPeriod;

// One number serves as id, timestamp and expiry, so the log shows the order and the player's
// shield shows which change was applied last.
NotificationTO ShieldUntil(int64_t time) {
  return {.id = std::to_string(time),
          .type = NotificationType::ShieldChanged,
          .timestamp = time,
          .shieldChanged = commands::ShieldChangeTO{.shieldExpiry = time}};
}

// What was dispatched, as "id:period", with a star inside a batch.
struct DispatchLog {
  // The callback captures this, so a log must stay where it was constructed and can't be copied or
  // moved.
  explicit DispatchLog(NotificationsManager& manager)
      : subscription(manager.added.Subscribe([this, &manager](const NotificationBase& news) {
          // Indexed by the value of the period, so the names must keep the order of the enum:
          // live, at sync, historic.
          constexpr const char* kPeriods[] = {":live", ":missed", ":historic"};
          text += news.Id() + kPeriods[static_cast<int>(*news.Period())];
          text += manager.IsCurrentlyProcessing() ? "* " : " ";
        })) {}
  std::string text;
  Subscription subscription;
};

class NotificationsManagerTest : public testing::Test, public AlliancePlayer {
 protected:
  NotificationsManager& manager = context.Notifications();
  DispatchLog dispatched{manager};
};

TEST_F(NotificationsManagerTest, AppliesEachOnceAndTheOldestFirst) {
  // This doesn't fit into 32 bits, so a comparison or conversion that narrows the time would go
  // wrong here.
  constexpr int64_t kMonthsLater = 5'000'000'000;
  manager.Add({ShieldUntil(kMonthsLater), ShieldUntil(1), ShieldUntil(2), ShieldUntil(1)}, Live);
  // Ids are remembered beyond their batch, so this repeat of 2 isn't dispatched either.
  manager.Add(ShieldUntil(2), Live);
  EXPECT_EQ(dispatched.text, "1:live* 2:live* 5000000000:live* ");
  // The shield holds what was applied last. Had the batch run in the order given, it would end at
  // 2 or 1.
  EXPECT_EQ(user.Records().shieldExpiryTime, UnixMsToDateTime(kMonthsLater));
}

TEST(NotificationsManager, HoldsLiveNewsUntilTheSyncHasFilledTheProfile) {
  const CapturedLog log;
  DemoPlayer player;
  NotificationsManager& manager = player.context.Notifications();
  const DispatchLog dispatched(manager);
  // The profile isn't filled yet, so these wait, and the repeat among them is dropped.
  manager.Add({ShieldUntil(5), ShieldUntil(5)}, Live);
  manager.Add(ShieldUntil(3), AtSync);  // lost, but not remembered
  EXPECT_EQ(dispatched.text, "");

  commands::RespSync sync;
  sync.historicNotifications = {ShieldUntil(5), ShieldUntil(4)};
  sync.missedNotifications = {ShieldUntil(3)};
  // The profile is filled before the notifications of the sync are added, as they apply to what it
  // has brought.
  player.user.PopulateFromTO({}, /*snapshot=*/false);
  manager.AddFromSync(sync);
  // The held live message comes first, outside a batch, which makes the historic 5 a repeat. Then
  // the history goes before the missed ones, although 4 is later than 3: times are compared only
  // within a batch.
  EXPECT_EQ(dispatched.text, "5:live 4:historic* 3:missed* ");
}

TEST_F(NotificationsManagerTest, NoMessageWithoutItsPayloadChangesAnything) {
  // The whole profile as text, so that a change in any stored field is noticed at the end.
  const std::string before = veskel::ToJson(user.PopulateToTO());
  for (const NotificationPeriod period : {Live, AtSync, Historic}) {
    // The range goes beyond the known kinds, so numbers without a kind have to be ignored as well.
    for (int type = 0; type < 30; ++type) {
      if (NotificationType(type) == NotificationType::AllianceRaidLockChanged) continue;
      Receive({.type = NotificationType(type)}, period);
    }
    // Here the payload is there but the part that matters inside it is absent. That counts as no
    // payload too.
    Receive({.type = NotificationType::Reward, .reward = commands::RewardTO()}, period);
    Receive({.type = NotificationType::PointsEventChanged,
             .pointsEventChange = commands::PointsEventChangeTO()},
            period);
    Receive({.type = NotificationType::TimelineBundlesChange,
             .timelineBundlesChange = commands::TimelineBundlesChangeTO()},
            period);
  }
  EXPECT_EQ(dispatched.text, "");
  EXPECT_EQ(veskel::ToJson(user.PopulateToTO()), before);
  EXPECT_TRUE(user.Records().recentRewards.empty());
}

TEST_F(NotificationsManagerTest, EveryKindBearsAnEmptyPayload) {
  // All payloads are filled at once, so the loop below only has to switch the type.
  NotificationTO to = {.battleResult = model::BattleResultTO(),
                       .chat = model::ChatTO(),
                       .membership = model::AllianceMembershipRequestTO(),
                       .projectStatus = model::AllianceProjectStatusTO(),
                       .projectDonation = commands::AllianceProjectDonationNotifcationTO(),
                       .warProgressUpdate = model::WarPlayerProgressUpdateTO(),
                       .contestStateChange = model::ContestTO(),
                       .warProgress = model::ContestTO(),
                       .allianceInfoUpdated = model::AllianceTO(),
                       .contestParticipantUpdate = model::ContestParticipantUpdateTO(),
                       .allianceLeagueChange = commands::AllianceLeagueChangeTO(),
                       .systemMessage = commands::SystemMessageTO(),
                       .shieldChanged = commands::ShieldChangeTO(),
                       .statChange = commands::StatChangeTO(),
                       .allianceGift = commands::AllianceGiftNotificationTO()};
  // For these kinds an empty outer record would count as missing, so the inner parts must exist as
  // well.
  to.reward.Ensure().rewardTemplate = config::CurrencyReward();
  to.pointsEventChange.Ensure().eventParticipation.Ensure();
  to.timelineBundlesChange.Ensure().timelineStatuses.Ensure();
  to.machineLearnedRecommendationBundle.Ensure();
  to.contestParticipantUpdate->ptProgress.Ensure();
  to.contestParticipantUpdate->klProgress.Ensure();

  int kinds = 0;
  const Subscription counter = manager.added.Subscribe([&](const NotificationBase&) { ++kinds; });
  for (const NotificationPeriod period : {Live, AtSync, Historic}) {
    for (int type = 0; type < 30; ++type) {
      to.type = NotificationType(type);
      Receive(to, period);
    }
  }
  // Of the 30 numbers 20 yield a notification, in each of the three periods, which makes 60. A new
  // kind changes this number and needs its payload above.
  EXPECT_EQ(kinds, 3 * 20);
}

TEST_F(NotificationsManagerTest, ABatchMayBringMoreOrThrow) {
  const Subscription meddler = manager.added.Subscribe([&](const NotificationBase& news) {
    // Adds to the manager from inside a running batch. The 1 is already known and isn't dispatched
    // again, which would otherwise recurse without end, while 7 is handled at once, ahead of the
    // waiting 2.
    if (news.Id() == "1") manager.Add({ShieldUntil(1), ShieldUntil(7)}, Live);
    if (news.Id() == "2") throw std::runtime_error("a kind has failed");
  });
  EXPECT_THROW(manager.Add({ShieldUntil(1), ShieldUntil(2)}, Live), std::runtime_error);
  // The log subscribed before the meddler, so it still notes 2 before the exception is thrown. The
  // exception leaves Add, and the mark for a running batch must be cleared on that way too.
  EXPECT_EQ(dispatched.text, "1:live* 7:live* 2:live* ");
  EXPECT_FALSE(manager.IsCurrentlyProcessing());
}

}  // namespace
}  // namespace vorn

/*
 * Sends notifications of single kinds to a player in an alliance and checks what they change and
 * what they ask for. The fake screen and the fake server append a word per request to one shared
 * string, and so do the subscribers for toasts and alerts. Taking that string also empties it, so
 * a comparison covers just what happened since the last one, in order. Most tests send the same
 * news in several periods, because the period decides between telling, recording and ignoring it.
 */
#include <gtest/gtest.h>

#include "config/language/translator.h"
#include "model/alliance/alliance_player.h"
#include "model/alliance/alliance_projects.h"
#include "model/contests/user_contests.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/events/user_event_points.h"
#include "model/events/user_event_points_rewards.h"
#include "model/notifications/reward_notification.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"
#include "records/config/live.h"
#include "records/support/text_records.h"

namespace vorn {
namespace {

// Writes down what the kinds ask of the screens and of the server.
class NotificationKindsTest : public testing::Test, public AlliancePlayer {
 protected:
  using Type = commands::NotificationType;
  using Period = NotificationPeriod;

  struct Ui : PlayerUi {
    explicit Ui(std::string& log) : asked(log) {}
    void ShowMessage(const std::string& text) override { asked += "dialog(" + text + ") "; }
    // The callback is dropped, so a queued dialog stays pending for the rest of the test.
    void QueueNonBattle(std::function<void()>, std::string_view, Priority) override {
      asked += "later ";
    }
    void ShowRewards(std::shared_ptr<RewardDialogCollection>, std::function<void()>) override {
      asked += "now ";
    }
    std::string& asked;
  };
  struct Actions : PlayerActions {
    explicit Actions(std::string& log) : asked(log) {}
    void ClaimReward(UserProfile&, GrantedReward,
                     std::function<void(const commands::VornServiceResp&)> onResponse) override {
      // Tells a claim that wants to hear the answer ("call") from one that doesn't ("claim"). No
      // answer is ever given.
      asked += onResponse ? "call " : "claim ";
    }
    void StashReward(UserProfile&, GrantedReward) override { asked += "stash "; }
    void ReconcileAttacks(UserProfile&) override { asked += "reconcile "; }
    std::string& asked;
  };

  // The members are initialised before this body runs, so the fakes can already refer to asked_.
  NotificationKindsTest() {
    context.ports.ui = std::make_unique<Ui>(asked_);
    context.ports.actions = std::make_unique<Actions>(asked_);
  }

  std::string Asked() { return std::exchange(asked_, {}); }

  template <class Reward = config::CurrencyReward>
  static commands::NotificationTO Granted(const std::string& id, config::RewardSourceType source) {
    // The source is named after the id, as in "source of c", which lets a test look up the points
    // of just this reward.
    Reward reward;
    reward.sourceType = source;
    reward.sourceId = "source of " + id;
    return {.type = Type::Reward, .reward = commands::RewardTO{.id = id, .rewardTemplate = reward}};
  }

  std::string asked_;
  NotificationsManager& manager = context.Notifications();
  // Both subscriptions are declared after asked_ and so are destroyed before the string that their
  // callbacks write to.
  const Subscription toasts_ = manager.toastWanted.Subscribe(
      [this](const ToastTexts& texts) { asked_ += "toast(" + texts.subtitle + ") "; });
  const Subscription alerts_ = manager.alertWanted.Subscribe(
      [this](const std::string& text) { asked_ += "alert(" + text + ") "; });
};

TEST_F(NotificationKindsTest, ARewardIsShownOrClaimedOnce) {
  using Source = config::RewardSourceType;
  Receive(Granted("a", Source::Quest));
  EXPECT_EQ(Asked(), "now ");
  // A vector counts as a batch even with one element, and in a batch the dialog is queued instead
  // of opened at once.
  manager.Add(std::vector{Granted("b", Source::Quest)}, Period::Live);
  EXPECT_EQ(Asked(), "later ");
  Receive(Granted<config::LeagueLevelReward>("c", Source::PointsEvent));
  // The same reward again, now from the history: it is neither claimed a second time nor added to
  // the amount, which stays 1.
  Receive(Granted<config::LeagueLevelReward>("c", Source::PointsEvent), Period::Historic);
  EXPECT_EQ(Asked(), "claim ");
  EXPECT_EQ(user.EventPointsRewards().AmountOfReward("source of c"), 1);

  commands::NotificationTO claimed = Granted("d", Source::Quest);
  // A reward that is already claimed asks for nothing but is still recorded. The four records are
  // a, b, c and d, with c counted once.
  claimed.reward->claimed = true;
  Receive(claimed);
  EXPECT_EQ(Asked(), "");
  EXPECT_EQ(user.Records().recentRewards.size(), 4u);
}

TEST_F(NotificationKindsTest, ASupplyDropNeedsNoDialogWhereItIsOpened) {
  auto screen = std::make_shared<RewardHandler>();
  manager.rewardHandler = screen;
  for (const bool canStash : {false, true}) {
    // The chest "drop" is a supply drop in both rounds, and the feature that allows stashing
    // exists only in the second.
    const GameData data(FromText<config::GameConfig>(
        std::string(R"(clientChests { id: "drop" supplyDrop: true })") +
        (canStash ? R"(clientFeatures { id: "CanStashSupplyDrop" enabledNonDebug: true })" : "")));
    context.SetData(data);
    const std::string id = canStash ? "a" : "b";
    // Each round sends a currency and a chest from the same drop. Only the chest can be stashed,
    // so the second round gives "claim stash" where the first gives "claim claim".
    for (auto to : {Granted(id + "1", {}), Granted<config::ChestReward>(id + "2", {})}) {
      to.reward->rewardTemplate->sourceId = "drop";
      Receive(to);
    }
    EXPECT_EQ(Asked(), canStash ? "claim stash " : "claim claim ");

    // Without the screen the drop needs a dialog after all. The first round queues one, and as the
    // fake never runs it, it is still pending in the second round, where the new reward joins it
    // and nothing more is queued.
    manager.rewardHandler.reset();
    auto missed = Granted(id + "3", {});
    missed.reward->rewardTemplate->sourceId = "drop";
    Receive(missed, Period::AtSync);
    EXPECT_EQ(Asked(), canStash ? "" : "later ") << "one dialog shows both";
    manager.rewardHandler = screen;
    // The data of this round dies at the closing brace, so the context has to let go of it first.
    context.SetData(Data());
  }
}

TEST_F(NotificationKindsTest, AScreenTakesRewardsWhileItIsThere) {
  const auto donated = [](const char* id) {
    config::TroopUnlockReward troop;
    troop.sourceType = config::RewardSourceType::TroopDonation;
    troop.troopUpgradePath_id = "lum-vanguard";
    // The reward is built by hand and not loaded with the game, so its upgrade path must be linked
    // to the demo's data here.
    veskel::Link(troop, DemoGame().Root());
    return commands::NotificationTO{
        .type = Type::Reward, .reward = commands::RewardTO{.id = id, .rewardTemplate = troop}};
  };
  auto handler = std::make_shared<RewardHandler>();
  // Accepts one reward by its id and declines the others, to show both ways in one test.
  handler->handle = [](const GrantedReward& reward) { return reward->id == "mine"; };
  handler->onTroopUnlocked = [](const auto&...) {};
  manager.rewardHandler = handler;
  Receive(donated("mine"));
  Receive(donated("other"));
  // The manager doesn't keep the screen alive: once the last owner here is gone, "late" finds no
  // handler.
  handler.reset();
  Receive(donated("late"));
  // "mine" is claimed with a callback because the screen took it, "other" without one, and "late"
  // isn't claimed at all.
  EXPECT_EQ(Asked(), "call claim ");
}

TEST_F(NotificationKindsTest, AnAttackIsRecordedOnceAndToldOnlyLive) {
  commands::NotificationTO attack = {.type = Type::BattleResult};
  attack.battleResult.Ensure().battleId = "b1";
  attack.battleResult->attackerName = "Bo";
  // An attack from the sync is reconciled without a toast. The same battle then comes live and
  // gives the toast with the attacker's name, but the shared battle id keeps it to one record.
  Receive(attack, Period::AtSync);
  EXPECT_EQ(Asked(), "reconcile ");
  Receive(attack);
  EXPECT_EQ(Asked(), "toast(Bo) ");
  EXPECT_EQ(user.Records().recentDefences.size(), 1u);
}

TEST_F(NotificationKindsTest, ASystemMessageIsShownUntilItExpires) {
  const Translator translator(langconfig::LangConfig(), "en");
  using Scope = commands::SystemMessageTO::Scope;
  // The message expires msLeft milliseconds from now. With 1 it is still shown and with 0 it is
  // already over, so the expiry itself is outside the span.
  const auto tell = [&](Period period, Scope scope, int64_t msLeft,
                        const std::string& text = "hi") {
    Receive({.type = Type::SystemMessage,
             .systemMessage = commands::SystemMessageTO{.fallbackText = text,
                                                        .expiry = DateTimeToUnixMs(now) + msLeft,
                                                        .scope = scope}},
            period);
    return Asked();
  };
  EXPECT_EQ(tell(Period::Live, Scope::Prompt, 1), "dialog(hi) ");
  EXPECT_EQ(tell(Period::AtSync, Scope::Toast, 1), "alert(hi) ");
  EXPECT_EQ(tell(Period::Historic, Scope::Prompt, 1), "");
  EXPECT_EQ(tell(Period::Live, Scope::Prompt, 0), "");
  // A text that is empty leads to no dialog, though the message hasn't expired.
  EXPECT_EQ(tell(Period::Live, Scope::Prompt, 1, ""), "");

  const liveconfig::DebugMessage message{
      .message = "ho", .endTime = static_cast<uint64_t>(DateTimeToUnixMs(now) + 1)};
  // Debug messages aren't checked for repeats: the same one opens its dialog each time.
  for (int i = 0; i < 2; ++i) {
    manager.AddDebugMessage(message);
    EXPECT_EQ(Asked(), "dialog(ho) ");
  }
}

TEST_F(NotificationKindsTest, ASystemMessageThatWasStillWaitingIsToldAfterTheNextLogin) {
  const Translator translator(langconfig::LangConfig(), "en");
  // Keeps the callbacks instead of running them, so that a message can be queued and yet unread
  // when the game is closed.
  struct PatientUi : PlayerUi {
    void ShowMessage(const std::string& text) override { shown += text; }
    void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
      waiting.push_back(std::move(callback));
    }
    std::string shown;
    std::vector<std::function<void()>> waiting;
  };
  // The context owns the screen, and the reference stays good as long as this port isn't replaced
  // again. It takes the place of the fixture's Ui, so dialogs no longer reach asked_.
  auto& ui = static_cast<PatientUi&>(*(context.ports.ui = std::make_unique<PatientUi>()));
  // Sends the messages "1" and "2", stamped one and two seconds from now. The clock stands still,
  // so neither reaches its expiry at five seconds.
  const auto hear = [&](Period period) {
    for (const int32_t second : {1, 2}) {
      Receive({.type = Type::SystemMessage,
               .timestamp = DateTimeToUnixMs(now) + second * 1000,
               .systemMessage = commands::SystemMessageTO{.fallbackText = std::to_string(second),
                                                          .expiry = DateTimeToUnixMs(now) + 5000}},
              period);
    }
  };
  hear(Period::Live);
  ASSERT_EQ(ui.waiting.size(), 2u);
  // The exchange empties the queue, and the old vector lives until the end of the statement: the
  // first callback runs, the second is lost unread.
  std::exchange(ui.waiting, {}).front()();  // he closes the game while he reads the first
  EXPECT_EQ(ui.shown, "1");
  // Only the message that was never shown is queued again. Being queued doesn't count as being
  // told; running the callback does.
  hear(Period::Historic);
  ASSERT_EQ(ui.waiting.size(), 1u);
  std::exchange(ui.waiting, {}).front()();
  EXPECT_EQ(ui.shown, "12");
  hear(Period::Historic);
  EXPECT_TRUE(ui.waiting.empty());

  const auto hearBoth = [&](Period period) {
    using Scope = commands::SystemMessageTO::Scope;
    // The older message 3 is a dialog and the newer message 4 an alert. An alert doesn't go
    // through ShowMessage, so 4 never appears in ui.shown.
    for (const auto& [second, scope] : {std::pair(3, Scope::Prompt), {4, Scope::Toast}}) {
      Receive({.type = Type::SystemMessage,
               .timestamp = DateTimeToUnixMs(now) + second * 1000,
               .systemMessage = commands::SystemMessageTO{.fallbackText = std::to_string(second),
                                                          .expiry = DateTimeToUnixMs(now) + 5000,
                                                          .scope = scope}},
              period);
    }
  };
  hearBoth(Period::Live);
  ASSERT_EQ(ui.waiting.size(), 2u);
  std::exchange(ui.waiting, {}).back()();  // while he chats, only the alert comes
  hearBoth(Period::Historic);
  // Message 3 waits again although the newer 4 has been told. The alert must not mark an older
  // dialog as read, so one time for both sorts wouldn't do.
  ASSERT_EQ(ui.waiting.size(), 1u);
  ui.waiting.front()();
  EXPECT_EQ(ui.shown, "123");
}

TEST_F(NotificationKindsTest, WhatTheSyncHasBroughtIsOnlyChangedLive) {
  const std::vector<commands::NotificationTO> news = {
      {.type = Type::StatChange,
       .statChange = commands::StatChangeTO{.stats = {{.id = "wins", .sum = 4}}}},
      {.type = Type::AllianceLeagueChange,
       .allianceLeagueChange = commands::AllianceLeagueChangeTO{.newLeague = 2, .contestId = "kl"}},
      {.type = Type::PointsEventChanged,
       .pointsEventChange =
           commands::PointsEventChangeTO{.eventParticipation =
                                             model::PointsEventParticipationTO{.points = 30}}},
  };
  const auto state = [&] {
    return std::vector<int64_t>{user.Stats().GetStat("wins"), alliance.info.leagueLevel,
                                user.EventPoints().EventPoints()};
  };
  // News from the sync must leave the numbers alone, since the synced profile already has them and
  // a change would be applied twice.
  for (const auto& to : news) Receive(to, Period::AtSync);
  EXPECT_EQ(state(), (std::vector<int64_t>{0, 0, 0}));
  // The league change of the sync is still remembered, so that the player can be told about it,
  // although the level hasn't moved.
  EXPECT_TRUE(user.Contests().ConsumeLeagueChangeNotification("kl"));
  for (const auto& to : news) Receive(to);
  EXPECT_EQ(state(), (std::vector<int64_t>{4, 2, 30}));
}

TEST_F(NotificationKindsTest, TheAlliancesNewMessageAndItsGiftsGoIntoTheChat) {
  const auto update = [&](const char* id, uint64_t time, const char* motd) {
    Receive({.type = Type::AllianceInfoUpdated,
             .allianceInfoUpdated = model::AllianceTO{.id = id, .modifyTime = time, .motd = motd}});
  };
  // Of these four updates only the first gives a line: the second is older than it, the third is
  // about another alliance, and the fourth is newer but brings the same text.
  update("amber", 2, "Raid at eight");
  update("amber", 1, "An older one");
  update("violet", 3, "Not ours");
  update("amber", 4, "Raid at eight");
  Receive({.type = Type::AllianceGift,
           .allianceGift =
               commands::AllianceGiftNotificationTO{.senderName = "Bo", .receiverName = "Cy"}},
          Period::Historic);

  const std::vector<std::string> lines = Lines(ChatScope::Alliance);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_TRUE(lines[0].ends_with("Raid at eight"));
  EXPECT_EQ(lines[1], "Bo just gifted Cy a gift");
  // There are two lines but only one of them counts as unread.
  EXPECT_EQ(chat.TotalUnreadCount(), 1);
}

TEST_F(NotificationKindsTest, ProjectsFollowTheNewsOnceTheyAreLoaded) {
  const auto donate = [&](const char* project, int32_t total) {
    Receive({.type = Type::ProjectDonation,
             .projectDonation =
                 commands::AllianceProjectDonationNotifcationTO{.projectTemplateId = project,
                                                                .playerDonated = 5,
                                                                .clide = "bo",
                                                                .totalDonated = total}});
  };
  alliance.Perks().Add(Data(), {"hall-1"});
  // The finished project replaces the perks by the list it carries, so "hall-1" gives way to
  // "hall-2" even while no projects are loaded.
  Receive({.type = Type::ProjectStatus,
           .projectStatus = model::AllianceProjectStatusTO{
               .projectTemplateId = "hall-2", .completed = true, .currentPerkIds = {"hall-2"}}});
  // Before the projects are loaded a donation is ignored and creates no status.
  donate("hall-3", 5);
  EXPECT_EQ(alliance.Perks().GetIds(), std::vector<std::string>{"hall-2"});
  EXPECT_EQ(alliance.Projects().GetCurrentStatusByUpgradePath("hall"), nullptr);

  alliance.Projects().PopulateFromTO({{.projectTemplateId = "hall-3"}});
  // A project that the game doesn't know must be passed over without harm. The toast is subscribed
  // to only afterwards, so it can come from the last donation alone.
  donate("unknown", 5);
  std::string toast;
  const Subscription subscription = manager.added.Subscribe(
      [&](const NotificationBase& news) { toast = news.GetToastTexts().value().subtitle; });
  // The total just fits into int32_t, whose limit is 2'147'483'647, but a hundred times as much
  // doesn't, so the percentage needs a wider type. The donor's own entry takes the 5 that he gave
  // and not the total.
  donate("hall-3", 2'000'000'000);
  EXPECT_EQ(alliance.Projects().FindStateByTemplateId("hall-3")->FindDonation("bo")->donated, 5);
  EXPECT_TRUE(toast.ends_with(" 2000000000%")) << toast;
}

}  // namespace
}  // namespace vorn

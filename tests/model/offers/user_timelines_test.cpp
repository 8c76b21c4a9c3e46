/*
 * Checks the timelines that offer a player one bundle after another, each step with its own
 * waiting time, offer and cooldown. The tests move the clock and tick the timelines, then compare
 * status and step as a short text. Dialogs wait in a fake screen until a test runs them, so an
 * offer can change or end before its dialog opens. Purchases go through the same function that
 * counts them elsewhere, and stored states are loaded through the player's record.
 */
#include "model/offers/user_timelines.h"

#include <gtest/gtest.h>

#include <chrono>

#include "model/context/demo_player.h"
#include "model/context/demo_with.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/offers/honoured_purchase.h"
#include "model/profile/player_info.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

using std::chrono::seconds;
using Status = UserTimeline::Status;

// Keeps the player waiting for every dialog.
class SlowUi : public PlayerUi {
 public:
  std::vector<std::function<void()>> waiting;
  std::vector<std::string> offers;

  void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
    waiting.push_back(std::move(callback));
  }
  void ShowOffer(const UserTimeline& timeline, std::string_view) override {
    // Reads the bundle that is on offer at this moment, so it must be called only while there is
    // one.
    offers.push_back(timeline.Bundle()->id);
  }
};

// The demo's timeline "first-days" waits for the end of the tutorial, then offers the bundle
// "newcomer" for a day and, two days later, "builder" to players with a better castle.
struct UserTimelinesTest : testing::Test, DemoPlayer {
  explicit UserTimelinesTest(const GameData& data = DemoGame()) : DemoPlayer(data) {
    // Takes the first value of a setting and treats a setting without values as off, so no real
    // device is needed.
    context.device.resolve = [](const auto& values) {
      return !values.empty() && values.front().value;
    };
    // The context owns the screen; the pointer is kept to look into its queue.
    context.ports.ui = std::unique_ptr<PlayerUi>(ui);
    onAnalytics = context.events.analytics.Subscribe(
        [this](const std::string& event, const std::map<std::string, std::string>& parameters) {
          // Events without a bundle are left out of the list.
          const auto bundle = parameters.find("iap_bundle");
          if (bundle != parameters.end()) events.push_back(event + " " + bundle->second);
        });
    user.PopulateFromTO(model::PlayerTO(), false);
  }

  // Ticks once however long the time is, so a long span doesn't play through the steps one by one.
  void Pass(seconds time) {
    now += time;
    timelines.TickTimelines();
  }
  UserTimeline& FirstDays() { return *timelines.GetTimelineById("first-days"); }
  std::string State() {
    const auto* step = FirstDays().StepTemplate();
    // The status is written as its number, where 3 is Cooldown and 4 is Finished, so reordering
    // the enum breaks these texts. A dash means that there is no step.
    return std::to_string(static_cast<int>(FirstDays().StepStatus())) + " " +
           (step ? step->id : "-");
  }

  SlowUi* ui = new SlowUi;
  std::vector<std::string> events;
  Subscription onAnalytics;
  UserTimelines& timelines = user.Timelines();
};

constexpr seconds kHour(3600);
constexpr seconds kDay(86'400);

TEST_F(UserTimelinesTest, OfferOneBundleAfterAnother) {
  Pass(seconds(0));
  EXPECT_EQ(State(), "2 after-tutorial");
  // Nobody knows when the tutorial will end, so there is no time to announce.
  EXPECT_FALSE(FirstDays().NextEvent());

  user.Info().SetSwitch("tutorialfinished", true, false);
  // The timelines are looked at every ten seconds. After nine the finished tutorial goes
  // unnoticed, and the tenth brings the change.
  Pass(seconds(9));
  EXPECT_EQ(State(), "2 after-tutorial") << "looked at again too soon";
  Pass(seconds(1));
  EXPECT_EQ(State(), "3 after-tutorial");
  EXPECT_EQ(FirstDays().NextEvent(), now + kHour);

  EXPECT_FALSE(timelines.GetTimelineWithBundleEndingSoonest());
  // The cooldown was over after one hour, four hours ago. The offer still starts at this tick, so
  // its day isn't cut short by them.
  Pass(kHour * 5);
  EXPECT_EQ(State(), "2 offer-newcomer");
  EXPECT_EQ(FirstDays().NextEvent(), now + kDay) << "the player gets the whole day";
  EXPECT_EQ(timelines.GetTimelineWithBundleEndingSoonest(), &FirstDays());
  ASSERT_EQ(ui->waiting.size(), 1u);
  ui->waiting[0]();
  EXPECT_EQ(ui->offers, std::vector<std::string>{"newcomer"});

  // Another offer sells the same product.
  CountHonouredPurchase(
      user, {.bundleId = "market-basket", .sku = "handful", .timeLimitedBundleId = "market-day"});
  EXPECT_TRUE(FirstDays().IsOffering());
  CountHonouredPurchase(user, {.bundleId = "newcomer", .sku = "handful"});
  EXPECT_FALSE(FirstDays().IsOffering()) << "it can be bought twice";
  // The purchase ends the offer at once, but the step moves on to its cooldown only with the next
  // tick.
  Pass(seconds(10));
  EXPECT_EQ(State(), "3 offer-newcomer");

  World().castleLevel = 3;
  Pass(kDay * 2);
  Pass(kHour);
  EXPECT_EQ(State(), "2 offer-builder");
  // This is the old callback for "newcomer", run again while "builder" is on offer. It must not
  // show the newer bundle in place of its own, and the count of 1 below confirms that.
  ui->waiting[0]();
  World().castleLevel = 2;  // the offer isn't for this player any more
  Pass(seconds(10));
  EXPECT_EQ(State(), "4 -");
  // This is the callback for "builder", whose offer ended while it waited, so it shows nothing.
  ui->waiting[1]();
  EXPECT_EQ(ui->offers.size(), 1u) << "an offer that is over";
  // Each offer starts and finishes exactly once, whether it ended by a purchase or by a
  // requirement that no longer held.
  EXPECT_EQ(events, (std::vector<std::string>{"bundle.start newcomer", "bundle.finish newcomer",
                                              "bundle.start builder", "bundle.finish builder"}));
  // The server and the copy on the device are told.
  EXPECT_EQ(user.profileExtra.timelineStatuses.at(0).status, Status::Finished);
}

TEST_F(UserTimelinesTest, GoOnWithAStepThatIsAppendedToAFinishedOne) {
  model::PlayerTO stored;
  stored.profileExtra.Ensure().timelineStatuses = {
      {"first-days", Status::Finished, FirstDays().Template().steps().back()->id, 5000}};
  user.PopulateFromTO(stored, false);
  Pass(kDay);
  EXPECT_EQ(State(), "4 -") << "nothing follows";
  const model::TimelineStatusTO last = FirstDays().PopulateToTO();
  // The id of the last step is kept even after the end, because it tells where to go on when more
  // steps follow it.
  EXPECT_EQ(last.timelineStepId, stored.profileExtra->timelineStatuses[0].timelineStepId);

  // As if all but the first step had been appended since.
  stored.profileExtra->timelineStatuses[0].timelineStepId = FirstDays().Template().steps()[0]->id;
  user.PopulateFromTO(stored, false);
  World().castleLevel = 3;
  Pass(kDay);
  EXPECT_EQ(State(), "2 " + FirstDays().Template().steps()[1]->id);
}

TEST_F(UserTimelinesTest, StandStillWithoutPurchases) {
  context.device.resolve = [](const auto&) { return true; };  // purchases are switched off as well
  Pass(seconds(0));
  EXPECT_EQ(State(), "0 -");
}

TEST_F(UserTimelinesTest, GoOnFromWhatWasStored) {
  // Loads a stored state and returns status, step and start time. The second entry names a
  // timeline that the game doesn't have and must not disturb the first.
  const auto restored = [this](std::string step, Status status) {
    model::PlayerTO to;
    to.profileExtra.Ensure().timelineStatuses = {{"first-days", status, std::move(step), 5000},
                                                 {"no-timeline", status, "", 5000}};
    user.PopulateFromTO(to, false);
    return State() + " " + std::to_string(FirstDays().PopulateToTO().stepStartTime);
  };
  EXPECT_EQ(restored("offer-newcomer", Status::Cooldown), "3 offer-newcomer 5000");
  // A running step that no longer exists leaves the timeline at the beginning, while a finished
  // timeline stays finished and keeps the unknown id. A status outside the enum also falls back to
  // 0. The stored start time remains in each case.
  EXPECT_EQ(restored("no-step", Status::Cooldown), "0 - 5000");
  EXPECT_EQ(restored("no-step", Status::Finished), "4 - 5000") << "it was the last one";
  EXPECT_EQ(FirstDays().PopulateToTO().timelineStepId, "no-step");
  EXPECT_EQ(restored("offer-newcomer", static_cast<Status>(9)), "0 - 5000");
}

TEST_F(UserTimelinesTest, APhaseMayLastForEver) {
  // The countdown is the largest int64_t, so adding any positive start time to it would overflow.
  // Such a phase must still be running after 9000 days.
  const auto data = DemoGameWith(R"(
      inAppPurchaseBundleTimelines { id: "eternal" steps_id: "eternal" }
      inAppPurchaseBundleTimelineSteps { id: "eternal" countdownBefore: 9223372036854775807
          [com.tavrin.vorn.config.inAppPurchaseTimelineStepBundle] { bundle_id: "newcomer" } })");
  UserTimeline eternal(user, *data->GetInAppPurchaseBundleTimelineById("eternal"));
  eternal.Settle(DateTimeToUnixMs(now));
  eternal.Settle(DateTimeToUnixMs(now + 9000 * kDay));
  EXPECT_EQ(eternal.StepStatus(), Status::Countdown);
}

const GameData& GameOfCircles() {
  // The data is static because it has to outlive the players that are built on it.
  static const GameData data([] {
    config::GameConfig config;
    // The fixture reads the first value of a setting, so this one switches the timelines on.
    config.feature.Ensure().bundleTimelines.emplace_back().value = true;
    config.inAppPurchaseBundles.emplace_back().id = "forever";
    config::InAppPurchaseTimelineStepBundle step;  // takes no time
    step.id = "at-once";
    step.bundle_id = "forever";
    config.inAppPurchaseBundleTimelineSteps.emplace_back(step);
    config::InAppPurchaseTimeline& timeline = config.inAppPurchaseBundleTimelines.emplace_back();
    timeline.id = "first-days";
    timeline.steps_id = {"at-once"};
    return config;
  }());
  return data;
}

struct CircularTimelineTest : UserTimelinesTest {
  CircularTimelineTest() : UserTimelinesTest(GameOfCircles()) {}
};

TEST_F(CircularTimelineTest, ComesToAnEnd) {
  int changes = 0;
  const Subscription onUpdated = timelines.updated.Subscribe([&changes] { ++changes; });
  // A step without any duration could be left and entered again within the same tick. The tick has
  // to return, and it reports a single change.
  Pass(seconds(0));
  EXPECT_EQ(changes, 1);
}

TEST_F(UserTimelinesTest, EndWhatWasBoughtAlsoIfTheServerNamesOnlyTheProduct) {
  user.Info().SetSwitch("tutorialfinished", true, false);
  // Ticks hour by hour until the offer is there. The limit of 24 keeps the test from hanging if it
  // never comes.
  for (int hours = 0; hours < 24 && !FirstDays().IsOffering(); ++hours) Pass(kHour);
  CountHonouredPurchase(user, {.sku = "chestful"});
  EXPECT_TRUE(FirstDays().IsOffering());
  CountHonouredPurchase(user, {.sku = "handful"});
  EXPECT_FALSE(FirstDays().IsOffering());
}

TEST_F(UserTimelinesTest, OfferNothingPastItsTime) {
  user.Info().SetSwitch("tutorialfinished", true, false);
  for (int hours = 0; hours < 24 && !FirstDays().IsOffering(); ++hours) Pass(kHour);
  // During an offer the next event is its end. There is no tick from here on, so the offer has to
  // compare the clock itself, and it is over at the very moment of its end.
  now = *FirstDays().NextEvent() - seconds(1);
  EXPECT_TRUE(FirstDays().IsOffering());
  now += seconds(1);
  EXPECT_FALSE(FirstDays().IsOffering());
}

}  // namespace
}  // namespace vorn

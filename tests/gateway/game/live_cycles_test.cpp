// How offers and events come round, and what an operator's next live config does to those that run.
#include "gateway/game/live_cycles.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <initializer_list>

namespace vorn {
namespace {

constexpr int64_t kHour = 3'600'000;
// Written configs count their times from 0, and an advanced one counts from this moment. As it
// isn't 0, an event whose times were left as written would show up in RunningAt's hours as far
// below zero.
constexpr int64_t kFirst = 1'000 * kHour;

// Events that follow one another, each with the hours that it lasts.
liveconfig::LiveConfig Write(std::initializer_list<std::pair<std::string, int>> events,
                             const std::string& offer = {}) {
  // The version is made of the events' names alone. Hours and the offer don't change it, so two
  // configs compared here need different names if their versions are to differ.
  liveconfig::LiveConfig live;
  live.version = "with";
  uint64_t end = 0;
  for (const auto& [name, hours] : events) {
    liveconfig::PointsEvent& event = live.pointsEvents.emplace_back();
    event.id = name;
    // Each event starts where the one before it ends: hunt 10, siege 30 and fair 20 become 0-10,
    // 10-40 and 40-60.
    event.eventStartTime = event.visibleStartTime = end;
    end += static_cast<uint64_t>(hours * kHour);
    event.eventEndTime = event.visibleEndTime = end;
    live.version += " " + name;
  }
  if (!offer.empty()) live.timeLimitedBundles = {{.id = offer, .endTime = 72 * kHour}};
  return live;
}

// The course is kept from one call to the next within a test, so each expectation builds on those
// above it. Hours have to be asked in rising order, and a line that is moved or left out changes
// what the later ones find.
struct LiveCourseTest : testing::Test {
  liveconfig::LiveConfig Advance(const liveconfig::LiveConfig& written, int hour) {
    now = kFirst + hour * kHour;
    return AdvanceLive(course, written, "config", kFirst, now);
  }
  // "hunt 0-24", in hours since the first start.
  std::string RunningAt(const liveconfig::LiveConfig& written, int hour) {
    std::string running;
    for (const liveconfig::PointsEvent& event : Advance(written, hour).pointsEvents) {
      const auto start = static_cast<int64_t>(event.eventStartTime);
      const auto end = static_cast<int64_t>(event.eventEndTime);
      // The start belongs to the event and the end doesn't, so at hour 72 the next one runs alone.
      if (now < start || now >= end) continue;
      running +=
          fmt::format("{} {}-{};", event.id, (start - kFirst) / kHour, (end - kFirst) / kHour);
    }
    return running;
  }

  gateway::LiveCourse course;
  int64_t now = 0;
};

TEST_F(LiveCourseTest, AnEventThatRunsEndsAsItBeganAndTheNextCountFromThere) {
  const auto first = Write({{"hunt", 24}, {"siege", 24}});
  EXPECT_EQ(RunningAt(first, 0), "hunt 0-24;");
  EXPECT_EQ(RunningAt(first, 50), "hunt@2 48-72;");

  const auto withMore = Write({{"hunt", 10}, {"siege", 30}, {"fair", 20}});
  EXPECT_EQ(RunningAt(withMore, 51), "hunt@2 48-72;");
  // Hunt is now written with 10 hours but keeps the 24 that it began with, until 72. Siege then
  // takes its new length, 72 + 30 = 102, and fair follows with 102 + 20 = 122.
  EXPECT_EQ(RunningAt(withMore, 73), "siege@3 72-102;");
  EXPECT_EQ(RunningAt(withMore, 103), "fair@3 102-122;");

  const auto others = Write({{"gala", 24}});
  EXPECT_EQ(RunningAt(others, 110), "fair@3 102-122;");
  EXPECT_EQ(RunningAt(others, 123), "gala@4 122-146;");
  EXPECT_EQ(RunningAt(first, 147), "siege@5 146-170;") << "none ran, so it goes on in the round";
  EXPECT_EQ(RunningAt(first, 171), "hunt@6 170-194;") << "with no point of the last ones";
  EXPECT_EQ(Advance(first, 171).pointsEvents.front().id, "hunt") << "how it ended is told later";
}

// Each event lasts 22 units of time, and the next one follows two later.
TEST_F(LiveCourseTest, AtAnotherPaceTheRoundGoesOnWhereItWas) {
  const auto write = [](int64_t unit) {
    liveconfig::LiveConfig live;
    live.version = std::to_string(unit);
    for (const char* name : {"hunt", "siege", "fair"}) {
      const auto start = static_cast<uint64_t>(24 * unit * std::ssize(live.pointsEvents));
      const auto end = start + static_cast<uint64_t>(22 * unit);
      live.pointsEvents.push_back(
          {.id = name, .eventStartTime = start, .eventEndTime = end, .visibleEndTime = end});
    }
    return live;
  };
  constexpr int64_t kMinute = 60'000;
  const liveconfig::LiveConfig usual = write(kHour);
  const liveconfig::LiveConfig hastened = write(kMinute);
  const auto lastBegunAt = [&](const liveconfig::LiveConfig& written, int64_t minute) {
    AdvanceLive(course, written, "config", kFirst, kFirst + minute * kMinute);
    return course.begun.back().event->id;
  };
  // At 23 hours hunt is over since 22 and siege is due at 24, so half of the pause is left. At the
  // quick pace that half is one minute, and siege@2 starts at kBetween + 1. It ends 22 minutes
  // later, and at kBetween + 24 half of a two-minute pause is left, which at the usual pace is 60
  // minutes.
  constexpr int64_t kBetween = 23 * 60;  // the first two of them
  EXPECT_EQ(lastBegunAt(usual, kBetween), "hunt");
  EXPECT_EQ(lastBegunAt(hastened, kBetween), "hunt");
  EXPECT_EQ(lastBegunAt(hastened, kBetween + 1), "siege@2");
  EXPECT_EQ(lastBegunAt(usual, kBetween + 24), "siege@2");  // it has lasted 22 minutes
  EXPECT_EQ(lastBegunAt(usual, kBetween + 24 + 59), "siege@2");
  EXPECT_EQ(lastBegunAt(usual, kBetween + 24 + 60), "fair@3");
}

TEST_F(LiveCourseTest, WhatIsWithdrawnLeavesEveryClient) {
  // The offer is written to last 72 hours. At 50 and 51 its time isn't up, so it can be missing
  // below for no other reason than that the new config lacks it.
  const liveconfig::LiveConfig before = Advance(Write({{"hunt", 24}}, "basket"), 50);
  ASSERT_EQ(before.timeLimitedBundles.size(), 1u);
  EXPECT_EQ(Advance(Write({{"hunt", 24}}, "basket"), 51).version, before.version);
  const liveconfig::LiveConfig after = Advance(Write({{"hunt", 24}, {"fair", 1}}), 51);
  EXPECT_TRUE(after.timeLimitedBundles.empty());
  EXPECT_GT(after.publishTimestamp, before.publishTimestamp) << "or clients don't take it";
}

}  // namespace
}  // namespace vorn

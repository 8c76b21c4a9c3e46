/*
 * Checks an event whose handlers stay subscribed as long as their Subscription objects do.
 * Handlers write into a string or a counter, so each test can compare who was called and in which
 * order. Most of the cases change the event from inside a raise: handlers leave, join, raise
 * again, throw or destroy the event itself.
 */
#include "foundation/collections/event.h"

#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace vorn {
namespace {

TEST(Event, CallsHandlersInOrderUntilTheirSubscriptionEnds) {
  Event<int, const std::string&> event;
  std::string calls;
  const auto write = [&calls](std::string name) {
    return [&calls, name](int number, const std::string& text) {
      calls += name + std::to_string(number) + text + " ";
    };
  };
  event.Raise(0, "unheard");
  Subscription a = event.Subscribe(write("a"));
  {
    Subscription b = event.Subscribe(write("b"));
    Subscription c = event.Subscribe(write("c"));
    event.Raise(1, "x");
    // The assignment ends the old subscription of b and keeps the handler of c alive under the new
    // owner, so the second raise calls a and c. Both names are gone after the block, which leaves
    // a alone for the third.
    b = std::move(c);
    event.Raise(2, "x");
  }
  event.Raise(3, "x");
  // Moving hands the subscription over without ending it, so the fourth raise still reaches a.
  Subscription moved = std::move(a);
  event.Raise(4, "x");
  moved.Reset();
  EXPECT_FALSE(event.HasSubscribers());
  EXPECT_EQ(calls, "a1x b1x c1x a2x c2x a3x a4x ");
}

// What handlers may do to the list of which they are a part, while it is walked.
TEST(Event, StandsChangesDuringARaise) {
  // Handler 1 makes the change during the first raise. The first string is what that raise calls,
  // the second what the next one calls with the changed list.
  struct Case {
    const char* what;
    std::function<void(Event<>&, Subscription (&)[4], const std::function<void()>& added)> change;
    const char* firstRaise;
    const char* secondRaise;
  };
  const Case cases[] = {
      {"the running one leaves", [](auto&, auto& all, auto&) { all[1].Reset(); }, "012", "02"},
      {"an earlier one leaves", [](auto&, auto& all, auto&) { all[0].Reset(); }, "012", "12"},
      {"the next one leaves", [](auto&, auto& all, auto&) { all[2].Reset(); }, "01", "01"},
      {"all leave",
       [](auto&, auto& all, auto&) {
         for (auto& one : all) one.Reset();
       },
       "01", ""},
      {"one joins", [](auto& event, auto& all, auto& added) { all[3] = event.Subscribe(added); },
       "012", "0123"},
      {"one joins in the place of the next",
       [](auto& event, auto& all, auto& added) { all[2] = event.Subscribe(added); }, "01", "013"},
      {"one joins and leaves",
       [](auto& event, auto& all, auto& added) {
         all[3] = event.Subscribe(added);
         all[3].Reset();
       },
       "012", "012"},
      {"the last ones leave and one joins",
       [](auto& event, auto& all, auto& added) {
         // The places of the running handler and the one after it are given up, and a new handler
         // joins before the walk goes on. It still has to wait for the next raise, so 3 shows up
         // in the second string only.
         all[2].Reset();
         all[1].Reset();
         all[1] = event.Subscribe(added);
       },
       "01", "03"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    Event<> event;
    Subscription all[4];
    std::string calls;
    bool changed = false;
    all[0] = event.Subscribe([&] { calls += '0'; });
    all[1] = event.Subscribe([&, text = std::string("a capture that must outlive the call")] {
      calls += '1';
      // The change happens once, so the second raise shows its result undisturbed.
      if (changed) return;
      changed = true;
      c.change(event, all, [&calls] { calls += '3'; });
      // Reading the capture after the change shows that a handler that ended its own subscription
      // is not destroyed while it still runs.
      ASSERT_EQ(text.substr(0, 9), "a capture");
    });
    all[2] = event.Subscribe([&] { calls += '2'; });
    event.Raise();
    EXPECT_EQ(calls, c.firstRaise);
    calls.clear();
    event.Raise();
    EXPECT_EQ(calls, c.secondRaise);
  }
}

TEST(Event, CanBeRaisedByItsHandlers) {
  Event<int> event;
  std::string calls;
  Subscription last;
  const Subscription first = event.Subscribe([&](int depth) {
    calls += std::to_string(depth);
    if (depth < 2) event.Raise(depth + 1);
    // The raises nest to depth 2 before any of them gets to the second handler. Ending it there
    // holds for all three walks, so no x is written while they unwind.
    if (depth == 2) last.Reset();
  });
  last = event.Subscribe([&](int) { calls += 'x'; });
  event.Raise(0);
  EXPECT_EQ(calls, "012");
}

TEST(Event, MayEndBeforeItsSubscriptions) {
  int calls = 0;
  Subscription subscription;
  {
    Event<> event;
    subscription = event.Subscribe([&] { ++calls; });
  }
  // The event is already destroyed here, so the subscription must cope without it.
  subscription.Reset();

  // Also in the middle of a raise, together with a subscriber.
  auto event = std::make_unique<Event<>>();
  Subscription first, second;
  first = event->Subscribe([&] {
    ++calls;
    // The walk must stop once its event is gone, so the second handler is not called and the count
    // stays 1.
    event.reset();
    first.Reset();
  });
  second = event->Subscribe([&] { ++calls; });
  event->Raise();
  EXPECT_EQ(calls, 1);
}

TEST(Event, GoesOnAfterAHandlerThatThrows) {
  Event<> event;
  int calls = 0;
  Subscription thrower = event.Subscribe([&] {
    // Leaving before the throw keeps the second raise from throwing too. The exception ends the
    // first raise before the counter is reached, so its single call comes from the second.
    thrower.Reset();
    throw std::runtime_error("no");
  });
  const Subscription counter = event.Subscribe([&] { ++calls; });
  EXPECT_THROW(event.Raise(), std::runtime_error);
  event.Raise();
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace vorn

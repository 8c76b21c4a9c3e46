/*
 * Drives coroutines through frames of 100 ms on a clock that only the tests move. What happens is
 * gathered in one string, where a note is a name followed by the number of the current frame, so a
 * single comparison checks order and timing together. The routines are started through an owner,
 * whose end also ends them, or stepped by hand without the scheduler.
 */
#include "system/routines/frame_routine.h"

#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <stdexcept>

#include "foundation/logging/captured_log.h"
#include "system/routines/driven_frames.h"

namespace vorn {
namespace {

struct FrameRoutines : testing::Test, DrivenFrames {
  using DrivenFrames::Run;

  // Notes its destruction.
  struct Local {
    // Runs when the coroutine's frame is destroyed, whether the routine ended, threw or was
    // stopped, and so shows that its locals are cleaned up.
    ~Local() { test->Note("~"); }
    FrameRoutines* test;
  };

  void Note(const std::string& what) { notes += what + std::to_string(clock.FrameNumber()) + " "; }

  // The parameters are taken by value because a coroutine keeps copies of those; a reference to a
  // temporary would dangle after the first wait.
  FrameRoutine NoteAfter(RoutineWait wait, std::string what) {
    co_await wait;
    Note(what);
  }
  FrameRoutine CallAfter(RoutineWait wait, std::function<void()> call) {
    const Local local{this};
    co_await wait;
    call();
    Note("called");
  }
  FrameRoutine Then(FrameRoutine child, std::string what) {
    co_await std::move(child);
    Note(what);
  }
  static FrameRoutine Nothing() { co_return; }

  std::string notes;
  // Optional, so that a test can end the owner early. It stands after the notes and is destroyed
  // before them, as routines that end with it may still write there.
  std::optional<RoutineOwner> owner{std::in_place, scheduler};
};

TEST_F(FrameRoutines, WaitForFramesAndBothKindsOfSeconds) {
  clock.timeScale = 0.5f;
  owner->Start(NoteAfter(Seconds(0.3f), "scaled"));
  owner->Start(NoteAfter(RealSeconds(0.3f), "real"));
  owner->Start(NoteAfter(EndOfFrame(), "end"));
  owner->Start(NoteAfter(Seconds(0), "zero"));
  owner->Start(NoteAfter(NextFrame(), "next"));
  // Frame 0 is run without moving the clock. Waits for the next frame, even one of zero seconds,
  // must not end in it; only the end of the frame may.
  scheduler.RunFrame();  // of the frame in which they were started
  scheduler.RunEndOfFrame();
  Run(7);
  // At half speed 0.3 scaled seconds take 0.6 real ones, hence frame 6, while 0.3 real seconds are
  // over in frame 3.
  EXPECT_EQ(notes, "end0 zero1 next1 real3 scaled6 ");
}

TEST_F(FrameRoutines, AChildCostsNoFrameOfItsOwn) {
  // Nothing here waits, so both parents run to their end inside Start.
  EXPECT_FALSE(owner->Start(Then(Then(Nothing(), "inner"), "outer")).IsRunning());
  owner->Start(Then(NoteAfter(NextFrame(), "child"), "parent"));
  Run();
  EXPECT_EQ(notes, "inner0 outer0 child1 parent1 ");
}

TEST_F(FrameRoutines, SeveralWaitForOneOfAnotherOwnerUntilItEndsOrIsStopped) {
  RoutineOwner other(scheduler);
  const RoutineHandle ending = other.Start(NoteAfter(Seconds(0.2f), "ended"));
  const RoutineHandle stopped = other.Start(NoteAfter(Seconds(9), "never"));
  owner->Start(Then(NoteAfter(ending, "a"), "parent"));
  owner->Start(NoteAfter(ending, "b"));
  owner->Start(NoteAfter(stopped, "c"));
  Run(3);
  other.StopAll();
  Run();
  owner->Start(NoteAfter(ending, "late"));
  // The routine stopped after frame 3 never writes its note, but "c" still goes on in frame 4.
  // Waiting for one that has already ended takes no frame, hence "late4".
  EXPECT_EQ(notes, "ended2 a2 parent2 b2 c4 late4 ");
}

TEST_F(FrameRoutines, StoppedFromInsideTheyRunToTheirNextWaitAndNoFurther) {
  RoutineHandle handle;
  const std::function<void()> ways[] = {[&] { handle.Stop(); }, [&] { owner->StopAll(); },
                                        [&] { owner.reset(); }};
  // Destroying the owner comes last, since the other two ways need it for Start.
  for (const auto& stop : ways) {
    handle = owner->Start(Then(CallAfter(NextFrame(), stop), "parent"));
    Run();
    EXPECT_FALSE(handle.IsRunning());
  }
  // "called" appears because the routine goes on after the stop until it ends; "parent" doesn't,
  // because the parent would have to be resumed.
  EXPECT_EQ(notes, "called1 ~1 called2 ~2 called3 ~3 ");
}

TEST_F(FrameRoutines, EndWithTheirOwnerChildrenIncluded) {
  owner->Start(Then(CallAfter(Seconds(1), [] {}), "parent"));
  Run();
  owner.reset();
  Run(20);
  EXPECT_EQ(notes, "~1 ");
}

TEST_F(FrameRoutines, AnExceptionEndsItsRoutineAndTheParentButNoOther) {
  const CapturedLog log;
  owner->Start(Then(CallAfter(NextFrame(), [] { throw std::runtime_error("boom"); }), "parent"));
  owner->Start(NoteAfter(NextFrame(), "other"));
  Run();
  EXPECT_EQ(notes, "~1 other1 ");
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Lines()[0].ends_with("boom"));
}

TEST_F(FrameRoutines, SteppedByHandTheyWaitOnlyForOtherRoutines) {
  const RoutineHandle other = owner->Start(NoteAfter(NextFrame(), "other"));
  FrameRoutine timed = Then(NoteAfter(Seconds(100), "child"), "timed");
  FrameRoutine following = NoteAfter(other, "following");
  // Step passes over waits for time: the first call reaches the wait of 100 seconds, the second
  // runs child and parent to their end, still in frame 0. A wait for another routine holds until
  // that one is done.
  EXPECT_FALSE(timed.Step());
  EXPECT_TRUE(timed.Step());
  EXPECT_FALSE(following.Step());
  EXPECT_FALSE(following.Step());
  Run();
  EXPECT_TRUE(following.Step());
  EXPECT_EQ(notes, "child0 timed0 other1 following1 ");
}

}  // namespace
}  // namespace vorn

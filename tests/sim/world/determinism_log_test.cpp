/*
 * Checks the text log by which two runs of a battle can be compared: its record of random draws,
 * its number formats, the stripping of interaction lines and the limits on what a session accepts.
 */
#include "sim/world/determinism_log.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "sim/battle/setups/world_session.h"
#include "sim/support/test_world.h"

namespace vorn {
namespace {

TEST(DeterminismLog, TellsWhoDrewBetweenTheRecords) {
  DeterminismLog log;
  log.AddLine("first");
  // Draws gather until the next line and are then written before it as one S line, with runs
  // shortened: three of A::x, one of B::y and two of A::x give "3!# $ 2!#". No draw lies between
  // "second" and "third", so no S line does either.
  for (const char* site : {"A::x", "A::x", "A::x", "B::y", "A::x", "A::x"}) log.RecordStack(site);
  log.AddLine("second");
  log.AddLine("third");
  log.RecordStack("B::y");
  // Writes out the draws still waiting, then the table that explains the short codes.
  log.LogStackTraces();
  EXPECT_EQ(log.Text(),
            "first\nS 3!# $ 2!#\nsecond\nthird\nS $\nTRCEL\n# A x\n$ B y\nTRCSTK\n# #\n$ $\n");
}

TEST(DeterminismLog, Numbers) {
  // The digits are the 92 characters from '#' for 0 to '~' for 91, so 92 is "$#" and 92 x 92 =
  // 8464 is "$##".
  EXPECT_EQ(GetShortNumberCode(91), "~");
  EXPECT_EQ(GetShortNumberCode(92), "$#");
  EXPECT_EQ(GetShortNumberCode(8464), "$##");
  // 1234.125 is exact as a float, so this is a true half and shows that halves go up. A negative
  // number that rounds to zero loses its sign.
  EXPECT_EQ(LogNumber(1234.125f, 2), "1234.13");
  EXPECT_EQ(LogNumber(-0.001f, 2), "0.00");
}

TEST(DeterminismLog, StrippingTakesOutInteractionLinesButAFirstOne) {
  // Only a '#' at the start of a line counts, so "e #f" stays. The break before "#g" goes with it.
  EXPECT_EQ(StripNonDeterministicLog("#a\nb\n#c\n#d\ne #f\n#g"), "#a\nb\ne #f");
}

TEST(DeterminismLog, TakesOnlyInteractionsBetweenTicksAndNotWithoutEnd) {
  const CapturedLog errors;
  TestWorld field;
  WorldSession& session = field.World().WorldSession();
  const size_t before = session.GetDebugLog().size();

  session.RecordLog("late");
  EXPECT_EQ(errors.Lines().back(), "Error: Trying to record log from outside TileWorld engine.");
  for (int i = 0; i < 200; ++i) session.RecordInteractionLog("APP PAUSE");

  std::string expected;
  // Of the 200 interactions 128 are kept, then a single line tells of the cap and the rest leave
  // no trace. The refused "late" is missing too.
  for (int i = 0; i < 128; ++i) expected += "#APP PAUSE w1001 @0 s1 i1\n";
  EXPECT_EQ(session.GetDebugLog().substr(before), expected + "#capped @0 s1 i1\n");
}

}  // namespace
}  // namespace vorn

/*
 * Checks that colours survive the way from hex text and back, and that unreadable text gives the
 * default colour.
 */
#include "config/operations/cms_converter.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

TEST(CmsConverter, WritesWhatItReadsAndRoundsTheRest) {
  for (const char* text : {"0A80FF", "800A80FF", "00000000"}) {
    EXPECT_EQ(CmsConverter::ToString(CmsConverter::ParseColor(text)), text);
  }
  // 0.5 times 255 is 127.5 and rounds up to 80 in hex. Full alpha is left out.
  EXPECT_EQ(CmsConverter::ToString({0.5f, 0.999f, 0, 1}), "80FF00");
}

TEST(CmsConverter, ReportsATextThatIsNoColour) {
  const CapturedLog log;
  EXPECT_EQ(CmsConverter::ParseColor(""), Color());
  EXPECT_EQ(CmsConverter::ParseColor(" #FF0000 "), Color());
  // Only the second text is reported; an empty one is no error.
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Lines()[0].ends_with("Could not parse colour string #FF0000")) << log.Lines()[0];
}

}  // namespace
}  // namespace vorn

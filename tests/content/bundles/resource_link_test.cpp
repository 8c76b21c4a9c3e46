/*
 * Checks that a path counts as a JPEG by its final extension alone, so "jpg" without a dot does
 * not.
 */
#include "content/bundles/resource_link.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(ResourceLinkTest, AJpegIsKnownByItsExtensionInAnyCase) {
  for (const char* path : {"a.jpg", "a/b.JPEG", "a.Jpg"}) EXPECT_TRUE(ResourceLink::IsJpeg(path));
  for (const char* path : {"", "jpg", "a.jpg.png"}) EXPECT_FALSE(ResourceLink::IsJpeg(path));
}

}  // namespace
}  // namespace vorn

/*
 * Reads files through the built-in assets with the device flag off and then on.
 */
#include "content/loading/built_in_assets.h"

#include <gtest/gtest.h>

#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

TEST(BuiltInAssets, AWeakDeviceGetsTheLowVariantWhereThereIsOne) {
  TestClient client;
  Scene scene{client.machine.clock, client.machine.routines};
  Folder folder = client.folder.Below("assets");
  // Each file holds its own name, so the text read tells which variant was opened.
  for (const char* file : {"hut.xml", "hut.low.xml", "keep.xml"}) folder.Write(file, file);

  const BuiltInAssets assets(folder);
  EXPECT_EQ(assets.Read("hut.xml"), "hut.xml");
  // Set after assets was built: the variant is chosen at each read.
  Service<VornDevice>().isLowPerformance = true;
  EXPECT_EQ(assets.Read("hut.xml"), "hut.low.xml");
  EXPECT_EQ(assets.Read("keep.xml"), "keep.xml");
  EXPECT_EQ(assets.Read("none.xml"), std::nullopt);
}

}  // namespace
}  // namespace vorn

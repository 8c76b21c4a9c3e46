#include <gtest/gtest.h>

#include "content/device/vorn_device.h"
#include "engine/support/widget_scene.h"
#include "records/config/ui.h"
#include "ui/layout/spread_elements.h"

namespace vorn {
namespace {

TEST(SpreadElements, SpacesTheShownOnesBetweenTheOutermost) {
  WidgetScene scene;
  SceneObject& top = scene.Show(R"(<object><SpreadElements toSpread='d, b, , a, c'/>
      <object id='a'/><object id='b' position='7 0 0'/><object id='c' position='9 0 0'/>
      <object id='d' position='30 0 0'/></object>)");
  const auto expectAt = [&](std::vector<float> xs) {
    top.Get<SpreadElements>()->Spread();
    scene.RunFrames(2);
    for (size_t i = 0; i < xs.size(); ++i)
      EXPECT_NEAR(top.Children()[i]->LocalPosition().x, xs[i], 1e-3);
  };
  expectAt({0, 10, 20, 30});
  scene.Object("a").SetActive(false);
  expectAt({0, 0, 15, 30});
  scene.Object("b").SetActive(false);
  scene.Object("d").SetActive(false);
  expectAt({0, 0, 15, 30});
}

TEST(CentralizeForChildren, CountsTheShownOnesOnItsAxes) {
  WidgetScene scene;
  SceneObject& top =
      scene.Show(R"(<object position='1 2 3'><CentralizeForChildren centraliseX='true'/>
      <object position='10 10 0'/><object position='30 10 0'/>
      <object position='500 0 0' active='false'/></object>)");
  scene.RunFrames();
  EXPECT_EQ(top.LocalPosition(), (Vector3{-20, 2, 3}));
}

TEST(UiAnchor, KeepsClearOfTheNotchIfItIsAskedTo) {
  WidgetScene scene;
  config::DeviceSafeRegionsTemplate notch;
  notch.leftOffset = 40, notch.bottomOffset = 10;
  Service<VornDevice>().safeRegion = &notch;
  const std::pair<std::string, Vector3> cases[] = {
      {"side='left' notchSupport='true'", {-600, 0, 0}},
      {"side='bottomRight' notchSupport='true'", {640, -350, 0}},
      {"side='left'", {-640, 0, 0}}};
  for (const auto& [settings, position] : cases) {
    const SceneObject& anchored = scene.Show("<object><UIAnchor " + settings + "/></object>");
    scene.RunFrames();
    EXPECT_EQ(anchored.LocalPosition(), position) << settings;
  }
}

}  // namespace
}  // namespace vorn

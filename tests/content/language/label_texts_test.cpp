/*
 * Shows labels before any language config is loaded and checks that publishing one rewrites them
 * in place.
 */
#include "content/language/label_texts.h"

#include <gtest/gtest.h>

#include "config/language/client_texts.h"
#include "engine/support/widget_scene.h"
#include "engine/widgets/text/label.h"

namespace vorn {
namespace {

TEST(LabelTexts, LabelsFollowTheLanguageConfig) {
  ClientTexts client;
  WidgetScene scene;
  client.config.langHandle.Reset();  // so that it is the first label that loads it
  Service<LabelTexts>().Connect(client.translator, client.config.langHandle);
  scene.Show(
      "<row><label id='old' text='default-event-points'/><label id='new' text='win'/></row>");
  const Label& label = scene.Get<Label>("new");
  EXPECT_EQ(scene.Get<Label>("old").Text(), "Event Points");
  EXPECT_TRUE(label.LacksTranslation());

  // A text may name another in brackets: [EventPointsName] takes the value of
  // default-event-points, so 'Win [EventPointsName]' reads 'Win Stars' without the label being
  // touched.
  client.Publish({{"win", "Win [EventPointsName]"}, {"default-event-points", "Stars"}});
  EXPECT_EQ(label.Text(), "Win Stars");
}

}  // namespace
}  // namespace vorn

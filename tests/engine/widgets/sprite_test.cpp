/*
 * Checks the geometry that sprites and pictures produce, by building a widget from XML, running
 * frames and measuring its vertices. Extent and area are measured apart, because a bounding box
 * alone would miss a cut corner or a radial fill. Further tests cover atlases made in code, the
 * place named in template errors, the cropping arithmetic and the moment at which a cycling sprite
 * changes.
 */
#include <gtest/gtest.h>

#include "engine/support/widget_scene.h"
#include "engine/widgets/sprites/cycling_scaling_sprite.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/sprites/sprite_crop.h"
#include "foundation/math/geometry.h"

namespace vorn {
namespace {

class SpriteTest : public testing::Test, public WidgetScene {
 protected:
  // The reference leads into the widget, so it is good only while that widget lives.
  const WidgetGeometry& Drawn(std::string xml) {
    const Widget& widget = *Show(std::move(xml)).Get<Widget>();
    RunFrames();
    return widget.Geometry();
  }
};

Rect CoveredRect(const WidgetGeometry& geometry) {
  BoundingBox box;
  for (const WidgetVertex& vertex : geometry.vertices) box.Include(ToVector3(vertex.position));
  return Rect::Between(ToVector2(box.min), ToVector2(box.max));
}

// Vertices come in fours, one quad after the other. Half the cross product of the diagonals is a
// quad's area even when its corners are cut: 100 by 20 has the diagonals (100, 20) and (100, -20),
// so 4000 / 2 = 2000. Overlapping quads would count twice.
float CoveredArea(const WidgetGeometry& geometry) {
  float area = 0;
  for (size_t i = 0; i < geometry.vertices.size(); i += 4) {
    const auto* quad = &geometry.vertices[i];
    const Vector2 a = quad[2].position - quad[0].position, b = quad[3].position - quad[1].position;
    area += std::abs(a.x * b.y - a.y * b.x) / 2;
  }
  return area;
}

TEST_F(SpriteTest, CoversWhatItsTypeAndItsFillSay) {
  struct Case {
    std::string attributes;
    Rect covered;
    float area;
  };
  // The bottom left pivot puts the origin in the sprite's corner, so the rectangles start from 0.
  // A radial fill is stretched with the sprite: an eighth clockwise from the top is the triangle
  // between the centre, the top and the upper right corner, 50 * 10 / 2 = 250.
  const Case cases[] = {
      {"sprite='plate'", {0, 0, 100, 20}, 2000},  // lower than its borders
      {"sprite='gold' type='tiled'", {0, 0, 100, 20}, 2000},
      {"sprite='plate' fillAmount='0.25'", {0, 0, 25, 20}, 500},
      {"sprite='gold' fillAmount='0.25' fillDirection='down'", {0, 15, 100, 5}, 500},
      {"sprite='gold' fillAmount='0.125' fillDirection='clockwise'", {50, 10, 50, 10}, 250},
      {"sprite='plate' fillAmount='0.875' fillDirection='anticlockwise'", {0, 0, 100, 20}, 1750},
      {"sprite='plate' drawRegion='0 0 0.5 1'", {0, 0, 62, 20}, 1240},
  };
  for (const Case& c : cases) {
    const auto& drawn =
        Drawn("<sprite width='100' height='20' pivot='bottomLeft' " + c.attributes + "/>");
    EXPECT_LT(Distance(CoveredRect(drawn).Min(), c.covered.Min()), 0.01) << c.attributes;
    EXPECT_LT(Distance(CoveredRect(drawn).Max(), c.covered.Max()), 0.01) << c.attributes;
    EXPECT_NEAR(CoveredArea(drawn), c.area, 0.1) << c.attributes;
  }
}

TEST_F(SpriteTest, AnAtlasMadeAtRunTimeCountsItsTexelsFromTheTop) {
  auto texture = std::make_unique<Texture>(Image(100, 200));
  Atlas atlas(*texture, "all");
  atlas.Add({"part", {10, 20, 40, 60}, {.left = 5, .top = 10}});
  Sprite& sprite = *Show("<sprite><PixelPerfectUISprite/></sprite>").Get<Sprite>();
  sprite.SetAtlas(&atlas);
  sprite.SetSprite("part");
  Picture& picture = *Show("<picture width='10'/>").Get<Picture>();
  picture.SetTexture(texture.get());
  RunFrames();
  EXPECT_EQ(picture.Height(), 20);
  // The second quad is the top left corner. The part starts 20 texels below the top of 200, so its
  // upper edge has v = 1 - 20 / 200 = 0.9, and the border of 10 ends at 0.85.
  const WidgetVertex* topLeft = &sprite.Geometry().vertices[4];
  EXPECT_EQ(Rect::Between(topLeft[0].position, topLeft[2].position), (Rect{-20, 20, 5, 10}));
  EXPECT_LT(Distance(topLeft[0].uv, {0.1f, 0.85f}) + Distance(topLeft[2].uv, {0.15f, 0.9f}), 1e-5);

  sprite.SetSprite("all");
  EXPECT_EQ(sprite.Size(), (Vector2{40, 60})) << "pixel perfect is a set size";
  // The test owns the texture, not the picture, which has to notice the loss and draw nothing.
  texture.reset();
  RunFrames();
  EXPECT_TRUE(picture.Geometry().vertices.empty());
}

TEST_F(SpriteTest, AnUnknownSpriteFailsTheTemplateThatNamesIt) {
  EXPECT_EQ(MistakeIn("<row>\n<sprite sprite='nothing'/></row>"),
            "bad.xml:2: \"ui/sprites\" has no sprite \"nothing\"");
  // The sprite tag is on the template's third line, but the error has to name the line that passed
  // the wrong value in.
  Write("marked.xml", "<part icon=''>\n\n<sprite sprite='{icon}'/></part>");
  EXPECT_EQ(MistakeIn("<use template='marked' icon='nothing'/>"),
            "bad.xml:1: \"ui/sprites\" has no sprite \"nothing\"");
}

TEST(SpriteCrop, KeepsTheCentreInView) {
  const Rect usual{0.1f, 0, 0.8f, 0.8f};
  // The last two rows cut a tenth off the image. In height all of it goes from the bottom, since
  // the centre reaches the top edge and cutting both sides evenly would clip it; in width the
  // centre is in the middle, so both sides lose 5.
  const std::tuple<Rect, Vector2, Rect> cases[] = {
      {{0, 0, 1, 1}, {200, 100}, {0, 25, 100, 50}}, {{0, 0, 1, 1}, {10, 40}, {37.5, 0, 25, 100}},
      {usual, {50, 50}, {10, 20, 80, 80}},          {usual, {100, 100}, {0, 0, 100, 100}},
      {usual, {200, 180}, {0, 10, 100, 90}},        {usual, {180, 200}, {5, 0, 90, 100}}};
  for (const auto& [center, widget, expected] : cases) {
    const Rect crop = CropToFill({100, 100}, center, widget);
    EXPECT_LT(Distance(crop.Min(), expected.Min()) + Distance(crop.Max(), expected.Max()), 0.01)
        << testing::PrintToString(crop);
  }
}

TEST_F(SpriteTest, AScalingSpriteFitsCutsOrTellsItsCorners) {
  EXPECT_EQ(CoveredRect(Drawn("<scalingSprite sprite='gold' mode='fit' width='100' height='50'/>")),
            (Rect{-25, -25, 50, 50}));
  // Each cut takes a right-angled triangle off a corner: 10 * 10 / 2 = 50 and 4 * 4 / 2 = 8.
  EXPECT_NEAR(CoveredArea(Drawn("<scalingSprite sprite='gold' width='100' height='50' "
                                "cutCorners='10 4'/>")),
              5000 - 50 - 8, 0.1);
  const auto& corners =
      Drawn("<scalingSprite sprite='gold' coloursAreRelativeUVs='true'/>").vertices;
  EXPECT_EQ(corners.at(1).color, (Color{0, 1, 0, 1}));
  EXPECT_EQ(corners.at(3).color, (Color{1, 0, 0, 1}));
}

TEST_F(SpriteTest, ACyclingSpriteChangesWhileItIsFadedOut) {
  SceneObject& object = Show("<scalingSprite><CyclingScalingSprite/></scalingSprite>");
  auto& cycling = *object.Get<CyclingScalingSprite>();
  std::string shown;
  for (const std::string name : {"gold", "alloy", "premium"}) {
    // The name is captured by value because the callback runs long after this turn of the loop. An
    // exclamation mark records a change made while the sprite could be seen, which is right only
    // for the first one.
    cycling.AddSprite(
        [&, name](UIScalingSprite& sprite) {
          shown += name + (sprite.Alpha() < 0.1f ? " " : "! ");
        },
        name == "gold");
    cycling.StartCycling(1);
    if (name == "gold") RunSeconds(5);
  }
  RunSeconds(5.6f);
  EXPECT_EQ(shown, "gold! alloy premium gold ");
}

}  // namespace
}  // namespace vorn

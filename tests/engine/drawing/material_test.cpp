/*
 * Checks when two slots of a renderer share a material and when one gets its own. Material and
 * shader files are written into a test scene, a model is made from them, and changes to one slot
 * must not reach the other. A second test feeds in files with mistakes and compares the ends of
 * the messages.
 */
#include <gtest/gtest.h>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

constexpr const char* kTestShader = R"(#pragma queue 2100
property float glow = 0.5;  // a remark
property sampler2D picture;)";

TEST(Material, IsSharedUntilARendererMakesItsOwn) {
  TestScene test;
  test.Write("s.glsl", kTestShader);
  test.Write("m.xml", R"(<material shader="s" picture_ST="2 3 0 0"/>)");
  Renderer& first = *test.Make(R"(<model material="m, m"/>)").Get<Renderer>();
  Material& shared = *first.SharedMaterial();
  EXPECT_EQ(shared.Queue(), 2100);
  EXPECT_TRUE(shared.Has("glow"));
  EXPECT_FALSE(shared.Has("gloom"));

  Material& own = *first.OwnMaterial(1);
  own.Set("glow", 1.0f);
  own.SetTextureOffset("picture", {4, 5});
  // The file gave 2 3 0 0. Setting the offset replaces only the last two numbers.
  EXPECT_EQ(own.GetVector("picture_ST"), (Vector4{2, 3, 4, 5}));
  EXPECT_EQ(shared.GetFloat("glow"), 0.5f);
  EXPECT_EQ(first.OwnMaterial(1), &own);

  // It can be put aside and back.
  first.SetSharedMaterial(&shared, 1);
  first.SetSharedMaterial(&own, 1);
  EXPECT_EQ(first.OwnMaterial(1), &own);

  const Renderer& twin = *Instantiate(first.Object()).Get<Renderer>();
  // The copy must keep its changed material after the renderer that made it is gone.
  first.Object().DestroyNow();
  test.RunFrames();
  EXPECT_EQ(twin.SharedMaterial(0), &shared);
  ASSERT_TRUE(twin.SharedMaterial(1));
  EXPECT_EQ(twin.SharedMaterial(1)->GetFloat("glow"), 1);
}

TEST(Material, MistakesInItAndInItsShaderAreNamed) {
  TestScene test;
  test.Write("s.glsl", kTestShader);
  test.Write("t.glsl", "\n\nproperty ivec2 cell;");
  const std::pair<std::string, std::string> cases[] = {
      {R"(<material shader="s" gloom="1"/>)", R"(bad.xml:1: s has no property "gloom")"},
      {R"(<material shader="s" picture="lost"/>)", R"(there is no asset "lost")"},
      {R"(<material shader="t"/>)", "t.glsl:3: no property can be a ivec2"},
  };
  for (const auto& [xml, mistake] : cases) {
    EXPECT_TRUE(test.MistakeIn(xml).ends_with(mistake)) << test.MistakeIn(xml);
  }
}

}  // namespace
}  // namespace vorn

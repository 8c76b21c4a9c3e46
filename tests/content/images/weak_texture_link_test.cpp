/*
 * Covers components that load a texture by id for the object they sit on, and give it back when
 * they no longer show it. A link on a sprite composes colour and transparency into one pooled
 * texture, and a link on a renderer supplies a material. Links without loadAsap wait for the frame
 * budget and the decoder's thread. The pool's count and the handles, which turn empty when their
 * object dies, show when a texture is released.
 */
#include "content/images/weak_texture_link.h"

#include "content/images/auto_release.h"
#include "content/loading/loader_fixture.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/templates/object_template.h"

namespace vorn {
namespace {

struct WeakTextureLinkTest : LoaderFixture {
  Sprite& Linked(const std::string& settings) {
    // A new name for every call keeps one test's templates from overwriting each other.
    const std::string name = "linked" + std::to_string(++made);
    builtIn.Write(name + ".xml",
                  "<sprite name='face'><WeakTextureUISpriteLink " + settings + "/></sprite>");
    return *loader.Load<ObjectTemplate>(name)->Instantiate().Get<Sprite>();
  }

  int made = 0;
};

TEST_F(WeakTextureLinkTest, APairIsComposedOnceAndItsPiecesAreNotKept) {
  WritePhoto("dusk", PictureFile(4, 2, {0.2f, 0.2f, 0.2f, 1}));
  Sprite& first = Linked("texture='dawn' alpha='dusk' loadAsap='true'");
  Sprite& second = Linked("texture='dawn' alpha='dusk'");
  RunUntil([&] { return Shown(second); });
  const Handle<Texture> texture = Shown(first);
  // The colour comes from the white dawn and the alpha from the grey of dusk, 0.2.
  EXPECT_EQ(texture->Pixels().At(0, 0), (Color{1, 1, 1, 0.2f}));
  EXPECT_EQ(Shown(second), texture.Get());
  // The composed texture is the one entry; neither dawn nor dusk is held beside it.
  EXPECT_EQ(pool.Count(), 1u);

  for (Sprite* sprite : {&first, &second}) {
    // Checked before each removal: after the first sprite has gone, the second still holds the
    // texture.
    EXPECT_TRUE(texture);
    sprite->Object().Destroy();
    RunFrames();
  }
  EXPECT_FALSE(texture);
}

TEST_F(WeakTextureLinkTest, ASharedAssetOutlivesTheLinkThatShowedIt) {
  // The transparency id is unknown, so the sprite shows the plain asset itself, which isn't the
  // link's to destroy.
  Sprite& sprite = Linked("texture='plain' alpha='unheard-of' loadAsap='true'");
  RunFrames();
  const Handle<Texture> texture = Shown(sprite);
  sprite.Object().Destroy();
  RunFrames();
  EXPECT_EQ(texture->Name(), "sheet");
}

TEST_F(WeakTextureLinkTest, ALinkThatCanWaitLeavesFramesToTheBudgetAndDecodingToTheWorker) {
  Sprite& sprite = Linked("texture='dawn'");
  {
    const BusyDecoder busy;
    RunFrames(5);
    EXPECT_EQ(Shown(sprite), nullptr);
  }
  RunUntil([&] { return Shown(sprite); });

  // The first sprite still shows this texture, yet the new link has to wait for the budget.
  loader.BlockSlowLoads(4);
  Sprite& blocked = Linked("texture='dawn'");
  RunFrames(3);
  EXPECT_EQ(Shown(blocked), nullptr);
  RunUntil([&] { return Shown(blocked); });
}

TEST_F(WeakTextureLinkTest, AFailedLoadKeepsThePictureAndIsNotTriedAgain) {
  Sprite& sprite = Linked("texture='dawn' loadAsap='true'");
  RunFrames();
  auto& link = *sprite.Object().Get<WeakTextureUISpriteLink>();
  link.mainTextureGUID = "late";
  link.Repopulate();
  EXPECT_TRUE(client.Logged("Failed to load texture resource: late for face"));
  // The resource exists from here on, so a second attempt would succeed and change the picture.
  Link("late", "resource='sheet'");
  EXPECT_FALSE(link.TryPopulateAtlas());
  RunFrames();
  EXPECT_EQ(Shown(sprite)->Name(), "art/dawn.jpg");
}

TEST_F(WeakTextureLinkTest, ARendererGetsAMaterialUntilItIsPopulatedAgain) {
  const Shader shader;
  auto& renderer = SceneObject::Create("model").Add<MeshRenderer>();
  auto& link = renderer.Object().Add<WeakTextureRendererLink>();
  link.materialShader = &shader;
  link.mainTextureGUID = "dawn";
  RunFrames();
  ASSERT_TRUE(renderer.SharedMaterial());
  EXPECT_EQ(renderer.SharedMaterial()->GetTexture(kMainTexture)->Name(), "art/dawn.jpg");

  link.Repopulate();
  EXPECT_EQ(renderer.SharedMaterial(), nullptr);
  EXPECT_EQ(pool.Count(), 0u);
}

using AutoReleaseTest = LoaderFixture;

TEST_F(AutoReleaseTest, ARendererHoldsATextureInItsOwnMaterialUntilThatShowsAnother) {
  Material shared;
  auto& renderer = SceneObject::Create("model").Add<MeshRenderer>();
  renderer.SetSharedMaterial(&shared);
  const Handle<AutoReleaseTexture> holder = &renderer.Object().Add<AutoReleaseTexture>();
  // Each Set is handed a retained texture, and dawn comes twice. The empty pool at the end shows
  // that both of its holds, and that of dusk, were given back.
  for (const char* id : {"dusk", "dawn", "dawn"}) holder->Set(Retained(loader.Load(id)));
  RunFrames(2);
  EXPECT_EQ(renderer.SharedMaterial()->GetTexture(kMainTexture)->Name(), "art/dawn.jpg");
  EXPECT_EQ(shared.GetTexture(kMainTexture), nullptr);

  renderer.SetSharedMaterial(&shared);
  RunFrames();
  EXPECT_FALSE(holder);
  EXPECT_EQ(pool.Count(), 0u);
}

}  // namespace
}  // namespace vorn

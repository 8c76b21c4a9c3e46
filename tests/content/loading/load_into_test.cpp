/*
 * Exercises the functions that load an asset or web image into a sprite, picture, material or
 * parent object. A request may finish within the call or frames later, after a download or a
 * decode, so the tests hold the decoder back to force a certain order. What counts is the target
 * afterwards: what it shows, its alpha, whether finish was called, and how many textures the pool
 * still holds.
 */
#include "content/loading/load_into.h"

#include "content/images/auto_release.h"
#include "content/images/cached_url_image_loader.h"
#include "content/images/weak_texture_link.h"
#include "content/loading/loader_fixture.h"
#include "engine/widgets/sprites/picture.h"

namespace vorn {
namespace {

struct LoadIntoTest : LoaderFixture {
  std::string NameShown() const { return Shown(sprite) ? Shown(sprite)->Name() : ""; }
  void ServeImage() {
    server.emplace(
        std::map<std::string, std::string>{{"/a.png", HttpAnswer("200 OK", PictureFile(3, 3))},
                                           {"/page", HttpAnswer("200 OK", "<html/>")},
                                           {"/gone", HttpAnswer("404 Not Found", "")}});
    Service<CachedURLImageLoader>().Connect(client.process);
  }

  // The base class has already built the scene by the time this creates an object in it.
  UIScalingSprite& sprite = NewSprite();
  int finished = 0;
  FinishLoad finish = [this] { ++finished; };
};

TEST_F(LoadIntoTest, ASpriteShowsAnyKindOfPictureAndStaysAsItIsForABadOne) {
  Link("no-sprite", "resource='sprites' sprite='lead'");
  Link("no-atlas", "resource='sheet' sprite='gold'");
  WritePhoto("dusk", "no picture");
  // The cases run in order on one sprite, so a failure is expected to show what the case before it
  // left: dawn stays through three bad ids until coin replaces it.
  const struct {
    std::string id, shown, logged;
  } cases[] = {{"plain", "sheet"},
               {"dawn", "art/dawn.jpg"},
               {"dusk", "art/dawn.jpg", "corrupted"},
               {"no-sprite", "art/dawn.jpg", "Sprite missing: no-sprite"},
               {"no-atlas", "art/dawn.jpg", "Atlas component missing: no-atlas"},
               {"coin", "sheet"}};
  for (const auto& [id, shown, logged] : cases) {
    SCOPED_TRACE(id);
    finished = 0;
    Finish(LoadInto(&sprite, id, finish));
    // A fade takes four frames, so after five the alpha must be full again.
    RunFrames(5);
    EXPECT_EQ(NameShown(), shown);
    EXPECT_TRUE(sprite.Data());
    EXPECT_EQ(sprite.Alpha(), 1);
    // A bad built-in asset still calls finish, exactly once.
    EXPECT_EQ(finished, 1);
    EXPECT_TRUE(logged.empty() || client.Logged(logged));
  }
  EXPECT_EQ(sprite.SpriteName(), "gold");
  EXPECT_EQ(sprite.Object().Get<AutoReleaseTextureSprite>(), nullptr);
  // The atlas is a shared asset and isn't counted; the photo shown before it has been released.
  EXPECT_EQ(pool.Count(), 0u);

  LoadInto(&sprite, "", finish);
  // The 1 is left over from the last case, so an empty id didn't call finish.
  EXPECT_EQ(finished, 1);
}

TEST_F(LoadIntoTest, TheLatestRequestWinsInWhateverOrderTheyArrive) {
  ServeFar();
  const std::pair<std::vector<std::string>, std::string> cases[] = {
      {{"far", "coin"}, "sheet"},
      {{"dawn", "coin"}, "sheet"},
      {{"dawn", "dusk"}, "art/dusk.jpg"},
      {{"coin", "dawn"}, "art/dawn.jpg"},
      {{"dusk", "dawn", "dusk"}, "art/dusk.jpg"},
      {{"far-photo", "dusk"}, "art/dusk.jpg"}};
  for (const auto& [ids, shown] : cases) {
    SCOPED_TRACE(testing::PrintToString(ids));
    finished = 0;
    {
      // Photos can't be decoded in this block, while coin needs no decoding and so overtakes a
      // dawn requested before it.
      const BusyDecoder busy;
      for (const std::string& id : ids) LoadInto(&sprite, id, finish);
      RunFrames(2);
    }
    // Overtaken requests call finish too: dusk, dawn, dusk must reach 3.
    RunUntil([&, count = std::ssize(ids)] { return finished == count; });
    RunFrames(5);
    EXPECT_EQ(NameShown(), shown);
    EXPECT_EQ(sprite.Alpha(), 1);
    // A photo on show is the one texture held; those that came too late must have been let go.
    EXPECT_EQ(pool.Count(), shown == "sheet" ? 0u : 1u);
  }
}

TEST_F(LoadIntoTest, ALateJpegFadesInAndOneAtHandShowsAtOnce) {
  RoutineHandle load;
  {
    const BusyDecoder busy;
    load = LoadInto(&sprite, "dawn");
    RunFrames(3);
    // The sprite is hidden while it waits for its picture.
    EXPECT_EQ(sprite.Alpha(), 0);
  }
  Finish(load);
  // The alpha grows by a quarter per frame of 0.05 s, so the fade lasts 0.2 s and then stays at 1.
  for (const float alpha : {0.25f, 0.5f, 0.75f, 1.0f, 1.0f}) {
    RunFrames();
    EXPECT_FLOAT_EQ(sprite.Alpha(), alpha);
  }

  Sprite& other = NewSprite();
  LoadInto(&other, "dawn");
  // No frame has run since the call: the texture that the first sprite holds is reused at once,
  // without a fade.
  EXPECT_EQ(Shown(other), Shown(sprite));
  EXPECT_EQ(other.Alpha(), 1);
}

TEST_F(LoadIntoTest, NoSpriteStaysHiddenForALoadThatHasEnded) {
  // The bundle is listed without files, so its download fails.
  Serve({{"far.assetbundle", {"far-photo"}}});
  for (const bool isStopped : {true, false}) {
    const RoutineHandle load = LoadInto(&sprite, "far-photo", finish);
    EXPECT_EQ(sprite.Alpha(), 0);
    isStopped ? load.Stop() : Finish(load);
    // The load hid the sprite, so it must restore the alpha whether it is stopped from outside or
    // fails by itself.
    EXPECT_EQ(sprite.Alpha(), 1);
  }
  // Unlike a bad built-in asset, a download that fails doesn't call finish.
  EXPECT_EQ(finished, 0);
}

TEST_F(LoadIntoTest, AScalingSpriteTakesTheBoundsOfItsRecord) {
  const auto record = FromText<config::ScalingSprite>(
      "sprite_id: 'coin' bounds { min { x: 0.25 y: 0.5 } size { x: 0.5 y: 0.125 } }");
  LoadInto(&sprite, &record);
  EXPECT_EQ(sprite.SpriteName(), "gold");
  EXPECT_EQ(sprite.Center(), (Rect{0.25f, 0.5f, 0.5f, 0.125f}));
}

TEST_F(LoadIntoTest, APictureHoldsItsTextureUntilItShowsAnother) {
  Picture& picture = SceneObject::Create("p").Add<Picture>();
  LoadInto(&picture, "dawn");
  RunUntil([&] { return picture.GetTexture(); });
  LoadInto(&picture, "crate");
  // The crate is a model and has no texture to give, so the picture keeps dawn.
  EXPECT_EQ(picture.GetTexture(), pool.FindRetained("dawn"));

  picture.SetTexture(loader.Load<Texture>("plain"));
  RunFrames();
  EXPECT_EQ(pool.Count(), 0u);
  // An id without a record empties the picture instead of leaving it as it was.
  LoadInto(&picture, "unheard-of");
  EXPECT_EQ(picture.GetTexture(), nullptr);
}

TEST_F(LoadIntoTest, AMaterialShowsASquareOfATextureOrASpriteOfAnAtlas) {
  WritePhoto("dawn", PictureFile(16, 32));
  // Without bounds a 16 by 32 photo gives the square at offset 0.5, with bounds the centred one.
  // For the sheet of 32 by 16, the bounds { 0.5, 0.25, 0.5, 0.5 } cover 16 by 8 pixels; the 8
  // pixel square in their middle is 0.25 wide and starts at 0.5 + (0.5 - 0.25) / 2 = 0.625. The
  // coin's rect counts from the top but the offset from the bottom: (16 - 2 - 6) / 16 = 0.5.
  const struct {
    const char* id;
    std::optional<Rect> bounds;
    Vector2 offset, scale;
  } cases[] = {{"dawn", {}, {0, 0.5f}, {1, 0.5f}},
               {"dawn", Rect{0, 0, 1, 1}, {0, 0.25f}, {1, 0.5f}},
               {"plain", {}, {0, 0}, {0.5f, 1}},
               {"plain", Rect{0.5f, 0.25f, 0.5f, 0.5f}, {0.625f, 0.25f}, {0.25f, 0.5f}},
               {"coin", {}, {0.25f, 0.5f}, {0.125f, 0.375f}}};
  for (const auto& [id, bounds, offset, scale] : cases) {
    SCOPED_TRACE(id);
    Material material;
    LoadTextureIntoMaterial(Record(id), &material, bounds);
    RunUntil([&] { return material.GetTexture(kMainTexture); });
    // The texture must outlast the load that brought it, so it is checked again two frames later.
    RunFrames(2);
    EXPECT_TRUE(material.GetTexture(kMainTexture));
    EXPECT_EQ(material.TextureOffset(kMainTexture), offset);
    EXPECT_EQ(material.TextureScale(kMainTexture), scale);
  }
}

TEST_F(LoadIntoTest, ACopyIsPlacedInTheWorldOrInItsParent) {
  SceneObject& parent = SceneObject::Create("parent");
  parent.SetLocalPosition({1, 2, 3});
  parent.SetLocalScale({2, 2, 2});
  parent.layer = 5;

  const SceneObject* model = LoadInto(&parent, Record("crate"), {0, 4, 0});
  EXPECT_EQ(model->Parent(), &parent);
  // The offset is in world units: y is 2 + 4 = 6, where the parent's scale would have made it 10.
  EXPECT_EQ(model->Position(), (Vector3{1, 6, 3}));
  // The template's own turn of 90 degrees is replaced.
  EXPECT_EQ(model->Forward(), kViewForward);
  const SceneObject* cell = LoadUITemplateInto(parent, Record("crate"));
  EXPECT_EQ(cell->Position(), parent.Position());
  // The parent's layer reaches the children of the copy as well.
  EXPECT_EQ(cell->Children()[0]->layer, 5);

  EXPECT_EQ(LoadUITemplateInto<Sprite>(parent, Record("crate")), nullptr);
  EXPECT_TRUE(client.Logged("lacks the expected component Sprite"));
  EXPECT_EQ(LoadInto(&parent, Record("plain"), {}), nullptr);
  EXPECT_TRUE(client.Logged("art/plain.png"));
}

TEST_F(LoadIntoTest, SpritesShareAWebImageUntilTheLastLetsGo) {
  ServeImage();
  Sprite& other = NewSprite();
  // A link on the same sprite could later put its own texture back, so loading a web image has to
  // disable it.
  auto& link = sprite.Object().Add<WeakTextureUISpriteLink>();
  LoadUrlOrAssetInto(&other, server->Url("/a.png"), "coin", false, finish);
  LoadUrlOrAssetInto(&sprite, server->Url("/a.png"), "coin", false, finish);
  RunUntil([&] { return finished == 2; });
  const Handle<Texture> texture = Shown(sprite);
  EXPECT_EQ(texture->Width(), 3);
  EXPECT_EQ(Shown(other), texture.Get());
  EXPECT_FALSE(link.IsEnabled());

  // The cast gives both pointers one type, which the braced list needs.
  for (Sprite* holder : {&other, static_cast<Sprite*>(&sprite)}) {
    EXPECT_TRUE(texture);
    holder->Object().Destroy();
    RunFrames();
  }
  EXPECT_FALSE(texture);
}

TEST_F(LoadIntoTest, TheAssetStandsInForAWebImageButNotWithinBounds) {
  ServeImage();
  // An empty address falls back to the asset in both forms. When a download fails, the form with
  // bounds shows nothing and doesn't call finish.
  const struct {
    std::string url;
    bool withBounds, showsAsset;
  } cases[] = {{"", false, true},
               {"", true, true},
               {server->Url("/gone"), false, true},
               {server->Url("/page"), false, true},
               {server->Url("/gone"), true, false}};
  for (const auto& [url, withBounds, showsAsset] : cases) {
    SCOPED_TRACE(url);
    UIScalingSprite& fresh = NewSprite();
    finished = 0;
    Finish(withBounds ? LoadUrlOrAssetIntoWithBounds(&fresh, url, "coin", nullptr, false, finish)
                      : LoadUrlOrAssetInto(&fresh, url, "coin", false, finish));
    EXPECT_EQ(fresh.SpriteName(), showsAsset ? "gold" : "");
    EXPECT_EQ(finished, showsAsset ? 1 : 0);
  }
}

TEST_F(LoadIntoTest, NeitherALateWebImageNorItsStandInReplacesALaterPicture) {
  ServeImage();
  for (const char* path : {"/a.png", "/gone"}) {
    const RoutineHandle late = LoadUrlOrAssetInto(&sprite, server->Url(path), "dawn");
    LoadInto(&sprite, "coin");
    Finish(late);
    EXPECT_EQ(sprite.SpriteName(), "gold");
    EXPECT_EQ(pool.Count(), 0u);
  }
}

}  // namespace
}  // namespace vorn

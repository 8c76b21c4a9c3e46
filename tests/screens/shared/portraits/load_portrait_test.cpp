/*
 * Checks how portraits of buildings, troops, power cores and quests get onto sprites, and how long
 * their textures and stages live. PortraitOf() or ModelOf() chooses what to show,
 * LoadPortraitInto() asks for it, and the texture arrives while frames run. The tests hold loads
 * back to make requests overlap and count the textures in the loader's pool. A camera widget shows
 * its model on a stage of its own instead.
 */
#include "screens/shared/portraits/load_portrait.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "content/images/auto_release.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"
#include "model/profile/player_faction.h"
#include "screens/shared/portraits/portrait_stage.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Portraits : public testing::Test, public UiScene {
 protected:
  Portraits() { RunFrames(2); }

  UIScalingSprite* AddSprite() {
    return Show(R"(<scalingSprite width="100" height="100"/>)").Get<UIScalingSprite>();
  }
  QVUICameraWidget& AddCameraWidget() {
    return *Show(R"(<cameraWidget width="100" height="100"/>)").Get<QVUICameraWidget>();
  }

  static const config::BuildingTemplate* Building(std::string_view line) {
    return Data().BuildingLevels(line).front();
  }
  // Null as long as the sprite holds no portrait, which is also the case for one that shows a
  // plain sprite.
  static Texture* TextureOf(const UIScalingSprite* sprite) {
    const auto* holder = sprite->Object().Get<AutoReleaseTextureSprite>();
    return holder ? holder->Held() : nullptr;
  }
  // Leaves out what the pool held before the test, so that the counts are those of the portraits
  // alone.
  size_t Textures() const { return loader.Pool().Count() - texturesAtFirst; }

  ResourceLoader& loader = Service<ResourceLoader>();
  const size_t texturesAtFirst = loader.Pool().Count();
};

// The box round what isn't transparent [pixels].
BoundingBox InkOf(const Image& image) {
  BoundingBox ink;
  for (int y = 0; y < image.height; ++y) {
    for (int x = 0; x < image.width; ++x) {
      if (image.At(x, y).a > 0)
        ink.Include(Vector3{static_cast<float>(x), static_cast<float>(y), 0});
    }
  }
  return ink;
}

TEST_F(Portraits, SpritesShareOneTextureWhichEndsWithTheLastOfThem) {
  UIScalingSprite *first = AddSprite(), *second = AddSprite();
  // Both sprites ask while the load is held back, so the second request has to join the first.
  loader.BlockSlowLoads(2);
  for (auto* sprite : {first, second}) LoadPortraitInto(sprite, PortraitOf(Building("mortar")));
  RunFrames(5);
  // A handle turns false when its texture is destroyed, which a plain pointer could not tell at
  // the end of the test.
  const Handle<Texture> texture = TextureOf(first);
  ASSERT_TRUE(texture);
  EXPECT_EQ(TextureOf(second), texture.Get());

  loader.BlockSlowLoads(2);
  // The first sprite gives its share up here. The second is filled with what it already shows and
  // must neither lose its texture nor load another.
  LoadPortraitInto(first, {});
  LoadPortraitInto(second, PortraitOf(Building("mortar")));  // a cell that is filled again
  EXPECT_EQ(TextureOf(second), texture.Get());
  EXPECT_EQ(Textures(), 1u);

  second->Object().Destroy();
  RunFrames(2);
  // The second was the last one to hold the texture.
  EXPECT_FALSE(texture);
  EXPECT_EQ(Textures(), 0u);
}

TEST_F(Portraits, PowerCoresOfOneModelHaveEachItsOwn) {
  UIScalingSprite *first = AddSprite(), *second = AddSprite();
  ModelPortrait core = ModelOf(Data().GetPowerCoreById("whetstone"));
  LoadPortraitInto(first, {.model = core});
  // Only the core changes while the model stays the same. Textures that were shared by the model
  // alone would give both sprites one picture.
  core.core = Data().GetPowerCoreById("keystone");
  LoadPortraitInto(second, {.model = core});
  RunFrames(5);
  ASSERT_TRUE(TextureOf(first));
  EXPECT_NE(TextureOf(first), TextureOf(second));
}

TEST_F(Portraits, AHangarShowsTheShuttleOfItsSide) {
  for (const char* side : {"lumarch", "vorthane"}) {
    QVUICameraWidget& widget = AddCameraWidget();
    widget.Show(PortraitOf(Building("hangar"), Data().GetFactionConfigById(side)).model);
    RunFrames(2);
    ASSERT_TRUE(widget.Model());
    // The model has a child for each side, named by the faction's id, and the one asked for must
    // be switched on.
    EXPECT_TRUE(widget.Model()->FindChild(side)->IsActive()) << side;
  }
}

TEST_F(Portraits, AQuestShowsThePlayersOwnPeopleAndTheirEnemy) {
  // The enemy depends on the player's side: a Lumarch sees the plain picture, a Vorthane the one
  // with Lumarch in its name.
  const struct {
    const char *side, *warrior, *giant, *enemy;
  } cases[] = {{"lumarch", "lum-vanguard", "lum-zenith", "picture-first-light"},
               {"vorthane", "vor-marauder", "vor-nadir", "picture-first-light-lumarch"}};
  for (const auto& [side, warrior, giant, enemy] : cases) {
    User().Faction().SetFaction(Data().GetFactionConfigById(side));
    EXPECT_EQ(PortraitOf(Data().GetQuestById("quest-warriors")).model.modelId, warrior);
    EXPECT_EQ(PortraitOf(Data().GetQuestById("quest-giant")).model.modelId, giant);
    EXPECT_EQ(PortraitOf(Data().GetQuestById("quest-first-light")).spriteId, enemy);
  }
}

TEST_F(Portraits, EveryQuestHasAPicture) {
  for (const auto& quest : Data().quests) {
    EXPECT_TRUE(PortraitOf(quest.get())) << quest->id;
  }
}

TEST_F(Portraits, ASupersededOneIsNeverTaken) {
  // What follows the mortar is nothing, a plain sprite without a texture, or another model. The
  // sprites of earlier rows stay in the scene, so the row that keeps a texture has to be the last.
  const struct {
    Portrait next;
    const char* sprite;
    size_t textures;
  } cases[] = {{{}, "", 0},
               {{.spriteId = "icon-gold"}, "gold", 0},
               {PortraitOf(Building("vault")), "auto", 1}};
  for (const auto& [next, name, textures] : cases) {
    UIScalingSprite* sprite = AddSprite();
    loader.BlockSlowLoads(3);
    LoadPortraitInto(sprite, PortraitOf(Building("mortar")));
    LoadPortraitInto(sprite, next);
    for (int frame = 0; frame < 15; ++frame) {
      RunFrames();
      // Looked up after each frame, because a mortar that was taken and dropped again would be
      // missed at the end.
      EXPECT_EQ(loader.Pool().GetDebugReportString().find("mortar"), std::string::npos);
    }
    EXPECT_EQ(sprite->SpriteName(), name);
    EXPECT_EQ(sprite->Alpha(), 1);
    EXPECT_EQ(Textures(), textures);
  }
}

TEST_F(Portraits, ManyAreSpreadOverFramesAndNoneIsTakenForASpriteThatIsGone) {
  std::vector<UIScalingSprite*> sprites;
  for (const char* line : {"mortar", "vault", "relay", "smelter", "wall", "dynamo"}) {
    LoadPortraitInto(sprites.emplace_back(AddSprite()), PortraitOf(Building(line)));
  }
  // No frame has run since the requests, so at most two of the six may have been taken at once.
  EXPECT_LE(Textures(), 2u);
  // This sprite goes while its portrait is still waiting, so five textures remain of the six that
  // were asked for.
  sprites.back()->Object().Destroy();
  RunFrames(10);
  EXPECT_EQ(Textures(), 5u);
}

TEST_F(Portraits, TheTextureFollowsTheSpritesPixels) {
  UIScalingSprite* sprite = AddSprite();
  // Screen height, width of the sprite and expected side. The side is the next power of two at or
  // above the sprite's width in pixels: 200 gives 256 and 300 gives 512. On a screen of 1440 lines
  // a width of 100 covers 200 pixels, which gives 256 again.
  const int cases[][3] = {{720, 128, 128}, {720, 200, 256}, {720, 300, 512}, {1440, 100, 256}};
  for (const auto& [screenHeight, width, side] : cases) {
    SetScreen(screenHeight * 16 / 9, screenHeight);
    sprite->SetSize(width, 60);
    EXPECT_EQ(GetRenderTextureSizeFor(*sprite), side) << screenHeight << ' ' << width;
  }
}

TEST_F(Portraits, AModelFillsItsPictureWhateverElseIsOnAStage) {
  // This test reads pixels back, so it needs a GPU to draw with, though no window.
  Service<Drawing>().Start(Gpu::OpenOffScreen());
  Service<Drawing>().drawsFrames = false;
  const auto photograph = [this](const char* line) {
    UIScalingSprite* sprite = AddSprite();
    LoadPortraitInto(sprite, PortraitOf(Building(line)));
    RunFrames(2);
    // The pixels are copied out before the sprite goes, since the texture ends with it.
    const Image picture = TextureOf(sprite)->Pixels();
    sprite->Object().DestroyNow();
    // With the old texture gone, the next photograph of the same building has to be drawn anew.
    RunFrames();
    return picture;
  };

  for (const char* line : {"castle", "bolt-tower", "wall"}) {
    const BoundingBox ink = InkOf(photograph(line));
    // The picture has a side of 128, so its middle is at 64. The longer side of the model takes
    // about 121 of it, which leaves a narrow margin all round.
    EXPECT_NEAR(std::max(ink.Size().x, ink.Size().y), 121, 5) << line;
    EXPECT_NEAR(ink.Center().x, 64, 3) << line;
    EXPECT_NEAR(ink.Center().y, 64, 3) << line;
  }

  const Image alone = photograph("vault");
  AddCameraWidget().Show(ModelOf(Building("castle")));
  RunFrames(2);
  // The castle stands on another stage at the same time. Were it or its light to reach this
  // picture, the pixels would differ.
  EXPECT_TRUE(photograph("vault") == alone);
}

TEST_F(Portraits, ACameraWidgetHasAStageAndATextureOnlyWhileItIsSeen) {
  QVUICameraWidget& widget = AddCameraWidget();
  widget.Show(ModelOf(Building("mortar")));
  const Handle<SceneObject> superseded = widget.Model();
  widget.Show(ModelOf(Data().GetTroopById("lum-vanguard-1")));
  // Far off the screen the widget isn't seen, so it may not have a texture, while the model it
  // showed first has to be gone.
  widget.Object().SetLocalPosition({2000, 0, 0});
  RunFrames(2);
  EXPECT_FALSE(superseded);
  EXPECT_FALSE(widget.GetTexture());

  widget.Object().SetLocalPosition({600, 0, 0});
  RunFrames(2);
  const Handle<Texture> texture = widget.GetTexture();
  // The stage is found above the model, and its handle tells later whether it still exists.
  const Handle<PortraitStage> stage = widget.Model()->GetInParents<PortraitStage>();
  ASSERT_TRUE(texture && stage);

  widget.Object().SetActive(false);
  // Time enough for a hidden widget to give up both its stage and its texture.
  RunSeconds(10);
  EXPECT_FALSE(texture || stage);

  widget.Object().SetActive(true);
  // The model is back as soon as the widget is active, before any frame has run.
  const Handle<SceneObject> again = widget.Model();
  ASSERT_TRUE(again);
  widget.Object().Destroy();
  RunFrames(2);
  // Destroying the widget must take its model along, or the model would be left on a stage without
  // an owner.
  EXPECT_FALSE(again);
}

}  // namespace
}  // namespace vorn

/*
 * Draws small scenes and compares them with sketches: four rows of four letters from the top, each
 * letter the colour of a cell and a dot for black. The default view is orthographic, 4 units wide
 * and high, so a cell is one unit and x = -1.5, y = 1.5 is the top left one. Tests make objects
 * from XML, sketch them, change something and sketch again; finer checks read pixels of the 64 x
 * 64 picture. Where the number of calls matters, a Gpu that counts them takes the place of one
 * that draws.
 */
#include "engine/drawing/drawn_scene.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/renderers/ribbons.h"
#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/drawing/renderers/sprite_renderer.h"
#include "engine/drawing/renderers/static_batch.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/widgets/sprites/atlas.h"

namespace vorn {
namespace {

// Red at the top left, green at the top right, blue at the bottom left, white.
Image FourColors() {
  // Rows count from the bottom, so y = 1 is the upper one.
  Image image(2, 2);
  image.Set(0, 1, {1, 0, 0, 1});
  image.Set(1, 1, {0, 1, 0, 1});
  image.Set(0, 0, {0, 0, 1, 1});
  image.Set(1, 0, kWhite);
  return image;
}
constexpr std::string_view kFourColors = "RRGG RRGG BBWW BBWW";

TEST_F(DrawnScene, ShowsWhatTemplatesSay) {
  Write("four.png", EncodePng(FourColors()));
  // A block stands on its position, so -0.5 centres this one on the origin.
  Write("red.xml",
        R"(<model><block size="1" position="0 -0.5 0" color="#ff0000" glow="true"/></model>)");
  Write("pane.xml", R"(<object><SpriteRenderer size="4 1"/></object>)");
  // In the mirrored case the first plane lands at the left and has to show, while the second,
  // which faces away, must not, although mirroring reverses the winding of both. Panes are 4 wide,
  // so one centred at x = 2 covers the right half. In the case about order, blue is nearest but
  // drawn first; green follows with order 1 and red with a later queue, each covering the one
  // before. The extra cameras stand at x = 100, away from the main view: one fills a quarter with
  // green, the next one cell with red.
  const struct {
    const char* what;
    std::string xml;
    std::string_view sketch;
  } cases[] = {
      {"x goes right and y up", R"(<use template="red" position="-1.5 1.5 0"/>)",
       "R... .... .... ...."},
      {"a mirrored model shows its front",
       R"(<model scale="-1 1 1"><plane position="1.5 1.5 0" rotation="-90 0 0" glow="true"/>
          <plane position="-1.5 1.5 0" rotation="90 0 0" glow="true"/></model>)",
       "W... .... .... ...."},
      {"the near hides the far",
       R"(<object position="0 0.5 0"><use template="red" position="0.5 0 -2"/>
          <use template="pane" tint="#0000ff"/></object>)",
       ".... BBRB .... ...."},
      {"transparent things are drawn from far to near",
       R"(<object position="0 0.5 0"><use template="pane" tint="#00ff00" position="2 0 -1"/>
          <use template="pane" tint="#0000ff"/></object>)",
       ".... BBGG .... ...."},
      {"order wins over distance, and the queue over order",
       R"(<object position="0 0.5 0"><use template="pane" tint="#ff0000" position="3 0 1" queue="3001"/>
          <use template="pane" tint="#00ff00" position="2 0 0" order="1"/>
          <use template="pane" tint="#0000ff" position="0 0 -1"/></object>)",
       ".... BBGR .... ...."},
      {"a picture stands upright", R"(<object><SpriteRenderer texture="four" size="4"/></object>)",
       kFourColors},
      {"a region of it",
       R"(<object><SpriteRenderer texture="four" size="4" region="0.75 0.75 0.25 0.25"/></object>)",
       "GGGG GGGG GGGG GGGG"},
      {"a part for each material",
       R"(<model position="0 1 0"><material shader="shaders/lit" _Color="#ff0000"/>
          <material shader="shaders/lit" _Color="#00ff00"/><block position="0.5 0 0" part="1" glow="true"/>
          <block position="-0.5 0 0" glow="true"/></model>)",
       ".RG. .... .... ...."},
      {"a line changes colour along its length",
       R"(<object position="0 -1.5 0"><LineRenderer points="-2 0 0, 2 0 0" width="0.8"
          color="0: #ff0000, 1: #0000ff"/></object>)",
       ".... .... .... RRBB"},
      {"a particle",
       R"(<particles position="1.5 0.5 0" speed="0" size="1" color="#ffff00"><burst count="1"/></particles>)",
       ".... ...Y .... ...."},
      {"a clip moves the property of one renderer",
       R"(<object position="0.5 0.5 0"><use template="red" position="1 0 0"/><use template="red" id="a"/>
          <ClipPlayer play="c"><clip name="c" wrap="clamp" length="1">
          <track path="a" property="material._Flash" keys="0: #00ffff"/></clip></ClipPlayer></object>)",
       ".... ..CR .... ...."},
      {"cameras by order, rectangle and layer",
       R"(<object><use template="red" layer="3" position="100 0 5" scale="5"/>
          <camera order="2" layers="3" viewport="0.25 0 0.25 0.25" clear="depth" position="100 0 0"/>
          <camera order="1" layers="none" viewport="0 0 0.5 0.5" background="#00ff00" position="100 0 0"/></object>)",
       ".... .... GG.. GR.."},
      {"what is disabled or inactive isn't there",
       R"(<object scale="9"><use template="red" enabled="false"/><use template="red" active="false"/></object>)",
       ".... .... .... ...."},
  };
  for (const auto& [what, xml, sketch] : cases) {
    SceneObject& object = Make(xml);
    EXPECT_EQ(Sketch(), sketch) << what;
    // Destroyed at once, so that the next sketch shows its own case alone.
    object.DestroyNow();
  }
}

TEST_F(DrawnScene, ChangesToPixelsMeshesAndClipsShow) {
  Texture texture(Image(1, 1, PixelFormat::kAlpha));
  auto& sprite =
      *Make(R"(<object><SpriteRenderer size="4" tint="#00ff00"/></object>)").Get<SpriteRenderer>();
  sprite.texture = &texture;
  EXPECT_EQ(Sketch(), ".... .... .... ....");
  // Of black only the alpha of 1 counts here, as the colour comes from the tint.
  texture.EditPixels().Set(0, 0, kBlack);
  // In pixels from the bottom left: x from 16 to 48 and y from 0 to 16 are the two middle cells of
  // the last row.
  sprite.clip = Rect{16, 0, 32, 16};
  EXPECT_EQ(Sketch(), ".... .... .... .GG.");

  auto& model =
      *Make(R"(<model><block position="-1.5 1 0" glow="true"/></model>)").Get<MeshRenderer>();
  // The model gets a mesh of its own to edit. The call of Changed after the edit is what makes the
  // new positions show.
  Mesh& mesh = model.OwnMesh();
  EXPECT_EQ(Sketch(), "W... .... .... .GG.");
  for (Vector3& position : mesh.positions) position.x += 3;
  mesh.Changed();
  EXPECT_EQ(Sketch(), "...W .... .... .GG.");

  drawing.Stop();  // all is sent anew to the next one
  drawing.Start(Gpu::OpenOffScreen());
  drawing.samples = 4;
  EXPECT_EQ(Sketch(), "...W .... .... .GG.");
}

TEST_F(DrawnScene, WithMipmapsAPictureThatShrinksKeepsItsMeanColour) {
  Image stripes(500, 300, PixelFormat::kRgb);  // no side halves evenly
  // 500 is even, so i % 2 gives upright stripes, one pixel wide.
  for (int i = 0; i < 500 * 300; ++i) stripes.Set(i % 500, i / 500, i % 2 ? kWhite : kBlack);
  Texture texture(stripes);
  Make("<object><SpriteRenderer size='4'/></object>").Get<SpriteRenderer>()->texture = &texture;
  const auto greyPixels = [this] {
    const Image picture = Picture();
    int count = 0;
    for (int x = 0; x < 64; ++x) count += std::abs(picture.At(x, 20).r - 0.5f) < 0.05f;
    return count;
  };
  // Nearly 8 texels fall on a pixel across. Without mipmaps just a few of them are read, which
  // often misses the mean.
  EXPECT_LT(greyPixels(), 32);
  texture.filter = TextureFilter::kMipmaps;
  EXPECT_EQ(greyPixels(), 64);
}

TEST_F(DrawnScene, ACameraDrawsIntoATextureFromInsideAnothersFrame) {
  Write("four.png", EncodePng(FourColors()));
  // Disabled, so that it draws when DrawNow is called and not by itself; at x = 50 it is outside
  // the main view.
  Camera& inner =
      *Make(R"(<camera enabled="false" position="50 0 0" orthographic="true" halfHeight="1">
      <object position="0 0 5"><SpriteRenderer texture="four" size="2"/></object></camera>)")
           .Get<Camera>();
  auto target = Service<TargetPool>().Borrow({.width = 32, .height = 32, .samples = 4});
  inner.target = target.get();
  Make(R"(<object><SpriteRenderer size="4"/></object>)").Get<SpriteRenderer>()->texture =
      target.get();
  // The hook runs inside the main camera's frame and draws that same camera once more, so DrawNow
  // must neither spoil the frame under way nor raise the hook without end.
  const Subscription before =
      camera.beforeDrawing.Subscribe([&] { inner.DrawNow(), camera.DrawNow(); });
  EXPECT_EQ(Sketch(), kFourColors);
  EXPECT_EQ(SketchOf(drawing.ReadBack(*target)), kFourColors);

  Texture copy(TargetFormat{8, 8});
  drawing.Copy(*target, copy);
  EXPECT_EQ(SketchOf(drawing.ReadBack(copy)), kFourColors);
  Material noBlue(Service<Assets>().Load<Shader>("shaders/copy"));
  // Multiplying by a blue of 0 leaves red and green as they are, and turns blue to black and white
  // to yellow.
  noBlue.Set(kMainColor, Color{1, 1, 0, 1});
  drawing.Copy(*target, copy, &noBlue);
  EXPECT_EQ(SketchOf(drawing.ReadBack(copy)), "RRGG RRGG ..YY ..YY");
}

// The second camera draws over the first, far beside what that one sees.
TEST_F(DrawnScene, OnlyWhatIsOverAStillCameraMoves) {
  Write("red.xml", R"(<model><plane rotation="-90 0 0" color="#ff0000" glow="true"/></model>)");
  SceneObject& world = Make(R"(<use template="red" position="-1.5 1.5 0"/>)");
  // Red times yellow is red, hence the R in the sketches.
  SceneObject& above = Make(R"(<use template="red" position="101.5 1.5 0" tint="#ffff00"/>)");
  Texture dot(Image(1, 1, PixelFormat::kAlpha));
  SceneObject& picture =
      Make(R"(<object position="101.5 -1.5 0"><SpriteRenderer tint="#00ff00"/></object>)");
  picture.Get<SpriteRenderer>()->texture = &dot;
  Make(
      R"(<camera order="2" clear="depth" position="100 0 -10" orthographic="true" halfHeight="2"/>)");
  // From here on, what this camera saw is kept and reused: a change to the world stays hidden
  // until the camera moves or is no longer still, while the second camera is drawn afresh over it.
  camera.isStill = true;
  EXPECT_EQ(Sketch(), "R..R .... .... ....");
  world.SetPosition({-0.5f, 1.5f, 0});
  EXPECT_EQ(Sketch(), "R..R .... .... ....");
  above.SetPosition({101.5f, 0.5f, 0});
  EXPECT_EQ(Sketch(), "R... ...R .... ....");
  dot.EditPixels().Set(0, 0, kBlack);
  EXPECT_EQ(Sketch(), "R... ...R .... ...G");
  // Moving the camera itself discards the kept picture, so the world's earlier move to x = -0.5
  // appears now, and one row lower.
  camera.Object().SetPosition({0, 1, -10});
  EXPECT_EQ(Sketch(), ".... .R.R .... ...G");
  world.SetPosition({-1.5f, 1.5f, 0});
  camera.isStill = false;
  EXPECT_EQ(Sketch(), ".... R..R .... ...G");
}

TEST_F(DrawnScene, AFrameLikeTheLastIsNotDrawnOverAStillCamera) {
  struct Recorder : Gpu {
    explicit Recorder(int& count) : shown(count) {}
    bool IsSoftware() const override { return true; }
    void Begin(const Pass&) override {}
    void Draw(const Call&) override {}
    Image Read(const Texture&) override { return {}; }
    void Show(const Texture&) override { ++shown; }
    int& shown;
  };
  int shown = 0;
  drawing.Start(std::make_unique<Recorder>(shown));
  SceneObject& above = Make(R"(<object position="100 0 0"><SpriteRenderer/></object>)");
  Make(
      R"(<camera order="2" clear="depth" position="100 0 -10" orthographic="true" halfHeight="2"/>)");
  // The comma expression resets the count, runs the frames and returns the new count.
  const auto shownIn = [&](int frames) { return shown = 0, RunFrames(frames), shown; };
  EXPECT_EQ(shownIn(3), 3);
  camera.isStill = true;
  // One frame is shown after the switch and none for the two that follow, as nothing changed in
  // them.
  EXPECT_EQ(shownIn(3), 1);
  above.SetPosition({101, 0, 0});
  EXPECT_EQ(shownIn(3), 1);
  drawing.Redraw();
  EXPECT_EQ(shownIn(3), 1);
  camera.isStill = false;
  EXPECT_EQ(shownIn(3), 3);
}

TEST_F(DrawnScene, AnAtlasIsHalvedWhereItIsFinerThanNeeded) {
  Image stripes(64, 64, PixelFormat::kRgb);
  // White on even pixels makes columns one pixel wide, and the mean of two neighbours is grey.
  for (int i = 0; i < 64 * 64; i += 2) std::fill_n(&stripes.bytes[3 * i], 3, 255);
  drawing.halvesFineAtlases = true;
  auto& sprite = *Make("<object><SpriteRenderer size='4'/></object>").Get<SpriteRenderer>();
  for (const std::string unitsPerTexel : {"0.5", "0.25"}) {
    const std::string name = "stripes" + unitsPerTexel.substr(2);
    Write(name + ".png", EncodePng(stripes));
    Write("of_" + name + ".xml",
          "<atlas texture='" + name + "' unitsPerTexel='" + unitsPerTexel + "'/>");
    Texture& texture = *Service<Assets>().Load<Atlas>("of_" + name).texture;
    texture.filter = TextureFilter::kNearest;
    sprite.texture = &texture;
    const float grey = Picture().At(20, 20).r;
    // Of the two scales, 0.25 is the one fine enough to be halved. Nearest sampling then reads
    // grey, and otherwise plain black or white.
    EXPECT_EQ(std::abs(grey - 0.5f) < 0.1f, unitsPerTexel == "0.25") << grey;
    EXPECT_EQ(texture.Width(), 64);
  }
}

TEST_F(DrawnScene, KeywordsAndValuesOfTheMaterialWinOverGlobalOnes) {
  Write("s.glsl", R"(#pragma keywords BLUE
      property float red = 0;
      #ifdef VERTEX
      void main() { gl_Position = worldToClip * pose * vertexPosition; }
      #elif defined BLUE
      void main() { fragment = vec4(red, 0, 1, 1); }
      #else
      void main() { fragment = vec4(red, 0, 0, 1); }
      #endif)");
  // The left sprite takes red and the keyword from the globals; the right one brings its own red
  // of 0 and BLUE. With both globals set the left turns magenta and the right stays blue.
  Make(R"(<object position="0 1.5 0">
      <object position="-1.5 0 0"><SpriteRenderer><material shader="s"/></SpriteRenderer></object>
      <object position="-0.5 0 0"><SpriteRenderer><material shader="s" red="0" keywords="BLUE"/></SpriteRenderer></object>
      </object>)");
  EXPECT_EQ(Sketch(), ".B.. .... .... ....");
  drawing.globals.Set("red", 1.0f);
  EXPECT_EQ(Sketch(), "RB.. .... .... ....");
  drawing.globals.SetKeyword("BLUE", true);
  EXPECT_EQ(Sketch(), "MB.. .... .... ....");
}

TEST_F(DrawnScene, AShaderThatDoesNotCompileIsNamedOnceWithItsLine) {
  Write("fine.glsl", "// one\n// two\n// three");
  Write("broken.glsl", "#include \"fine\"\nvoid main() { nonsense; }");
  Make(R"(<object><SpriteRenderer><material shader="broken"/></SpriteRenderer></object>)");
  RunFrames(3);
  ASSERT_EQ(log.Lines().size(), expectedErrors = 1);
  EXPECT_NE(log.Lines()[0].find("broken.glsl: 0:2("), std::string::npos) << log.Lines()[0];
}

TEST_F(DrawnScene, TheSunCastsShadowsFromOutOfViewAndNoneOnOpenGround) {
  // Looks straight down, with z going up the screen.
  camera.Object().SetPosition({0, 10, 0});
  camera.Object().SetRotation(Euler(90, 0, 0));
  // The sun shines along x and down at 45 degrees. From a height of 5 the shadow falls 5 further
  // on, so the block at x = -5.5, itself out of view, darkens the cell around -0.5. Without
  // ambient light that cell is black.
  Make(R"(<object><sun rotation="45 90 0"><ambient sky="#000000" equator="#000000"/></sun>
      <model><plane size="30"/></model>
      <model position="-5.5 5 0.5"><block size="1 0.05 1"/></model></object>)");
  for (const bool fine : {false, true}) {
    Service<Lighting>().fineShadows = fine;
    const Image picture = Picture();
    EXPECT_EQ(SketchOf(picture), "WWWW W.WW WWWW WWWW");
    for (int x = 0; x < picture.width; ++x) {
      // The lower 24 rows are open ground. Light that falls at 45 degrees gives cos 45 =
      // sqrt(0.5), and a darker pixel would be a false shadow.
      for (int y = 0; y < 24; ++y) ASSERT_NEAR(picture.At(x, y).r, std::sqrt(0.5f), 0.01f);
    }
  }
  Service<Lighting>().shadows = false;
  EXPECT_EQ(Sketch(), "WWWW WWWW WWWW WWWW");
}

TEST_F(DrawnScene, TheSkyAndALightmap) {
  // A copy, so that these colours don't stay in the shared asset.
  const auto sky = Service<Assets>().Load<Material>("materials/sky").Copy();
  sky->Set("_Zenith", Color{0, 0, 1, 1});
  sky->Set("_Horizon", Color{1, 0, 0, 1});
  Service<Lighting>().sky = sky.get();
  camera.clear = Camera::Clear::kSky;
  camera.orthographic = false;
  camera.fieldOfView = 120;
  EXPECT_EQ(Sketch(), "BBBB BBBB RRRR RRRR");

  const Texture lightmap(FourColors());
  Service<Lighting>().lightmaps = {nullptr, &lightmap};
  // Index 1 picks the second lightmap, and the offset of 0.75 leads to its green corner. The block
  // stands on y = 0 and so hides the upper half of the sky.
  Make(
      R"(<model lightmap="1" lightmapScaleOffset="1 1 0.75 0.75"><block size="99 99 1"/></model>)");
  EXPECT_EQ(Sketch(), "GGGG GGGG RRRR RRRR");
}

TEST_F(DrawnScene, SkinsAndTrailsFollowWhatMoves) {
  SceneObject& skin = Make(R"(<skin position="-1.5 1 0"><block glow="true"/>
      <block bone="arm" glow="true" color="#ff0000"/>
      <object id="arm" position="1 0 0"><object position="0 0.5 2">
      <TrailRenderer width="0.5" color="#0000ff" seconds="0.35"/></object></object></skin>)");
  EXPECT_EQ(Sketch(), "WR.. .... .... ....");
  // The red block hangs on this bone and drops to the bottom row. The trail, 2 units further back,
  // marks the way between in blue.
  skin.FindChild("arm")->SetLocalPosition({1, -3, 0});
  EXPECT_EQ(Sketch().substr(5), ".B.. .B.. .R..");
  EXPECT_EQ(skin.Get<SkinnedRenderer>()->BakedPose().bounds.min.y, -3);
  // Four frames outlast the 0.35 seconds of the trail.
  RunFrames(4);
  EXPECT_EQ(Sketch(), "W... .... .... .R..");
}

TEST_F(DrawnScene, AStaticBatchLooksTheSame) {
  // Mirroring, rotation and tint each have to survive the batching: they affect winding, normals
  // and colour. The last model isn't static and stays out of it.
  SceneObject& root =
      Make(R"(<object position="0.5 0 1" rotation="0 20 0"><sun rotation="30 40 0" shadows="false"/>
      <model static="true" position="1 0 0" scale="-1 2 0.5"><cone color="gold"/></model>
      <model static="true" rotation="20 0 0"><sphere/></model>
      <model static="true" position="0 -1.5 0" tint="bad"><block/></model>
      <model position="-1.5 0 0"><block/></model></object>)");
  const Image before = Picture();
  BatchStaticModels(root);
  const auto models = root.GetAllInChildren<MeshRenderer>();
  // Four renderers drew before. Three are enabled now, since models that went into a batch no
  // longer draw themselves.
  EXPECT_EQ(std::ranges::count_if(models, &MeshRenderer::IsEnabled), 3);
  const Image after = Picture();
  int different = 0;
  // Compares single colour bytes; a difference of 1 passes as rounding.
  for (size_t i = 0; i < before.bytes.size(); ++i)
    different += std::abs(before.bytes[i] - after.bytes[i]) > 1;
  EXPECT_LE(different, 6);
}

// Throws nothing away that is in view, and makes one call of what is alike.
TEST(DrawList, CullsAndGroups) {
  struct Recorder : Gpu {
    bool IsSoftware() const override { return true; }
    void Begin(const Pass&) override {}
    void Draw(const Call& call) override { calls.push_back(call.instances.size()); }
    Image Read(const Texture&) override { return {}; }
    void Show(const Texture&) override {}
    std::vector<size_t> calls;
  };
  TestScene test;
  MountDemoAssets();
  auto recorder = std::make_unique<Recorder>();
  // Taken before the recorder is handed over. The object itself stays where it is, so the
  // reference remains valid.
  const std::vector<size_t>& calls = recorder->calls;
  Service<Drawing>().Start(std::move(recorder));
  test.Write("a.xml", "<shapes><block/></shapes>");
  test.Write("b.xml", "<shapes><cone/></shapes>");
  // Positions are relative to the camera. The block at -5.9 reaches up to -4.9 and just shows; the
  // one at -6.1 ends at -5.1 and does not. The two blocks in view share a call despite their
  // different tints, and the cone has one of its own. The order of the calls is left open, hence
  // the multiset.
  test.Make(R"(<camera far="50" orthographic="true">
      <model mesh="a" position="0 0 9"/><model mesh="b" position="0 0 9"/>
      <model mesh="a" position="0 -5.9 9" tint="bad"/><model mesh="a" position="0 -6.1 9"/>
      <model mesh="a" position="0 0 -9"/><model mesh="a" position="0 0 51"/>
      <model mesh="a" position="20 0 9"/></camera>)");
  test.RunFrames();
  EXPECT_EQ(std::multiset(calls.begin(), calls.end()), (std::multiset<size_t>{1, 2}));
}

TEST_F(DrawnScene, ParticlesThatAreDrawnAsOneKeepTheirPlacesAndColours) {
  // The stretched particle is 2 units high and fills two cells. The last one faces up, is seen
  // edge-on and leaves its corner empty.
  Make(R"(<object>
      <particles position="-1.5 1.5 0" speed="0" size="1" color="#ff0000"><burst count="1"/></particles>
      <particles position="1.5 -1.5 0" speed="0" size="1" color="#0000ff"><burst count="1"/></particles>
      <particles position="0.5 0 0" speed="0" size="1" stretch="2" tint="#00ff00"><burst count="1"/></particles>
      <particles position="-1.5 -1.5 0" speed="0" size="1" facing="up"><burst count="1"/></particles>
    </object>)");
  EXPECT_EQ(Sketch(), "R... ..G. ..G. ...B");
}

}  // namespace
}  // namespace vorn

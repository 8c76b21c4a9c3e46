#include "content/loading/resource_loader.h"

#include "content/images/cached_url_image_loader.h"
#include "content/images/weak_texture_link.h"
#include "content/loading/load_into.h"
#include "content/loading/loader_fixture.h"
#include "content/loading/online_loads.h"
#include "content/pools/pool.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/sprites/picture.h"
#include "sim/host/home_actions.h"

namespace vorn {
namespace {

struct ResourceLoaderTest : LoaderFixture {
  // What the load delivers, if it does. Errors are collected.
  std::optional<Asset*> LoadAndWait(const std::string& id) {
    std::optional<Asset*> result;
    Finish(loader.LoadAsync(
        id, [&](Asset* asset) { result = asset; }, {}, collectError));
    return result;
  }

  std::vector<std::string> errors;
  ResourceLoader::OnError collectError = [this](const std::string& text) {
    errors.push_back(text);
  };
};

TEST_F(ResourceLoaderTest, AnIdLeadsToItsAssetOrToALoggedReason) {
  builtIn.Write("low.xml", "<object/>");
  builtIn.Write("high.xml", "<object/>");
  Link("low/keep", "resource='low'");
  Link("high/keep", "resource='high'");
  Link("forgotten", "resource='low'");
  Link("hollow", "");
  Link("dangling", "resource='nowhere'");
  WritePhoto("dusk", "no picture");
  const struct {
    std::string id, name, logged;
    bool isLowPerformance = false;
  } cases[] = {
      {"crate", "models/crate"},
      {"coin", "Managed/coin"},
      {"dawn", "art/dawn.jpg"},
      {"keep", "high", "with HIGH lod from Managed/high/keep"},
      {"keep", "low", "with LOW lod from Managed/low/keep", true},
      {"forgotten", "low", "Could not find MavelAsset id forgotten in CMS"},
      {"sheet.png", "sheet"},
      {"", ""},
      {"unheard-of", ""},
      {"../outside", ""},
      {"far", "", "is missing from asset bundle"},
      {"hollow", "", "Resource link 'hollow' contains no data"},
      {"dangling", "", "nowhere"},
      {"dusk", "", "Jpeg data in resource link 'dusk' is corrupted"},
  };
  int announced = 0;
  const Subscription counting = loader.loaded.Subscribe([&](const std::string&) { ++announced; });
  for (const auto& [id, name, logged, isLowPerformance] : cases) {
    SCOPED_TRACE(id);
    device.isLowPerformance = isLowPerformance;
    for (const bool atOnce : {true, false}) {
      Logger::Clear();
      announced = 0;
      Asset* asset = atOnce ? loader.Load(id) : LoadAndWait(id).value();
      EXPECT_EQ(asset ? asset->Name() : "", name);
      EXPECT_EQ(announced, asset ? 1 : 0);
      EXPECT_TRUE(logged.empty() || client.Logged(logged));
      loader.Release(asset);
      EXPECT_EQ(pool.Count(), 0u);
    }
  }
}

TEST_F(ResourceLoaderTest, TheLoadsOfAJpegShareOneTextureAndEachHoldsAReference) {
  std::vector<Asset*> textures;
  const auto keep = [&](Asset* asset) { textures.push_back(asset); };
  AllowSlowLoads(2);
  RoutineHandle second;
  {
    const BusyDecoder busy;  // or the first may be there before the second asks
    loader.LoadAsync("dawn", keep);
    second = loader.LoadAsync("dawn", keep);
  }
  Finish(second);
  loader.LoadAsync("dawn", keep);
  EXPECT_EQ(loader.Cache().HitCount(), 1);
  keep(loader.Load("dawn"));
  EXPECT_EQ(loader.Load<ObjectTemplate>("dawn"), nullptr);

  ASSERT_EQ(textures, std::vector(4, pool.FindRetained("dawn")));
  for (Asset* texture : textures) {
    EXPECT_EQ(pool.Count(), 1u);
    loader.Release(texture);
  }
  EXPECT_EQ(pool.Count(), 0u);
}

TEST_F(ResourceLoaderTest, ThePackagedConfigStandsInForWhatDoesNotLoad) {
  for (const char* liveId : {"none", "far"}) {
    const auto resolve = [&](const GameData& data) {
      return Record(&data == &Config::Shared() ? liveId : "crate");
    };
    EXPECT_EQ(loader.LoadWithFallback(resolve), loader.Load("crate"));
  }
}

TEST_F(ResourceLoaderTest, SlowLoadsKeepToTheBudget) {
  const auto grantsThisFrame = [&] {
    int grants = 0;
    while (loader.TrySlowLoad()) ++grants;
    RunFrames();
    return grants;
  };
  AllowSlowLoads(-1);
  EXPECT_EQ(grantsThisFrame(), 1);
  loader.Load("dawn");
  EXPECT_EQ(grantsThisFrame(), 0);

  AllowSlowLoads(3);
  loader.BlockSlowLoads(2);
  for (const int expected : {0, 0, 3, 3}) EXPECT_EQ(grantsThisFrame(), expected);
}

TEST_F(ResourceLoaderTest, FramesGoOnWhileTheWorkerDecodes) {
  ServeFar();
  Finish(loader.LoadBundleAsync("far.assetbundle"));
  std::vector<Texture*> arrived;
  {
    const BusyDecoder busy;
    for (const char* id : {"far", "far-photo", "dawn"}) {
      loader.LoadAsync(id, [&](Asset* asset) { arrived.push_back(dynamic_cast<Texture*>(asset)); });
    }
    RunFrames(20);
    EXPECT_TRUE(arrived.empty());
    EXPECT_EQ(pool.Count(), 0u);
  }
  RunUntil([&] { return arrived.size() == 3; });
  EXPECT_EQ(arrived[0]->Pixels().At(1, 1), (Color{1, 0, 0, 1}));
  EXPECT_EQ(pool.Count(), 2u);
}

TEST_F(ResourceLoaderTest, WhoNeedsPixelsSoonerGetsThemOrHearsOfDamage) {
  const BusyDecoder busy;
  builtIn.Write("cut.png", PictureFile(4, 4).substr(0, 45));
  EXPECT_EQ(loader.Load<Texture>("sheet")->Pixels().At(31, 15), kWhite);
  EXPECT_EQ(loader.Load<Texture>("cut")->Pixels().At(0, 0).a, 0);
  EXPECT_TRUE(client.Logged("Could not decode cut"));
}

TEST_F(ResourceLoaderTest, AnAssetOfABundleHasNoBuiltInFallback) {
  Link("far", "resource='sheet'");
  ServeFar();
  EXPECT_EQ(loader.Load("far"), nullptr);
  Finish(loader.PreloadBySingleAssetId(
      [](const GameData& data) { return &data == &Config::Shared() ? "crate" : "far"; }));
  EXPECT_EQ(loader.Load("far")->Name(), "far");
}

TEST_F(ResourceLoaderTest, ALoadWhoseBundleGoesEndsWithAnError) {
  ServeFar();
  Finish(loader.LoadBundleAsync("far.assetbundle"));
  RoutineHandle load;
  {
    const BusyDecoder busy;
    load = loader.LoadAsync(
        "far", [](Asset*) { ADD_FAILURE(); }, {}, collectError);
    loader.UnloadAllAssetBundles();
  }
  Finish(load);
  EXPECT_EQ(errors, std::vector<std::string>{"The bundle of far was unloaded meanwhile"});
}

TEST_F(ResourceLoaderTest, TheCurtainIsDownForJustAsLongAsTheLoadTakes) {
  loader.ports.showQuickLoadCurtain = client.Online().ports.showQuickLoadCurtain;
  Serve({{"far.assetbundle",
          {"far", "far-photo"},
          {{FarLink("far"), "<link resource='models/crate'/>"}}},
         {"lost.assetbundle", {"keep"}}});
  const struct {
    const char* id;
    int locksAtFirst;
    std::string outcome;
  } cases[] = {
      {"far", 1, "loaded"}, {"none", 0, "null"}, {"keep", 1, "error"}, {"far-photo", 0, "error"}};
  for (const auto& row : cases) {
    SCOPED_TRACE(row.id);
    std::string outcome;
    const RoutineHandle load =
        loader.LoadAsyncWithTransition([&](const GameData&) { return Record(row.id); },
                                       [&](Asset* asset) { outcome = asset ? "loaded" : "null"; },
                                       {}, [&](const std::string&) { outcome = "error"; });
    EXPECT_EQ(client.curtainLocks, row.locksAtFirst);
    Finish(load);
    EXPECT_EQ(outcome, row.outcome);
    EXPECT_EQ(client.curtainLocks, 0);
  }
}

TEST_F(ResourceLoaderTest, ASceneComesFromTheBundleForTheDevice) {
  const auto bundleOf = [](const std::string& name, const std::string& path) {
    return Served{name, {}, {{"scenes.txt", path}, {path + ".xml", "<object><object/></object>"}}};
  };
  Serve({bundleOf("scene_canvas-lod.assetbundle.high", "high/Canvas"),
         bundleOf("scene_canvas-lod.assetbundle.low", "low/Canvas"),
         bundleOf("scene_field.assetbundle", "all/Field")});
  const std::tuple<const char*, bool, const char*> cases[] = {
      {"Assets/any/Canvas.xml", false, "high/Canvas"},
      {"Assets/any/Canvas.xml", true, "low/Canvas"},
      {"Field", true, "all/Field"},
      {"Assets/models/crate.xml", false, "models/crate"},
      {"Nowhere", false, "models/crate"}};
  for (const auto& [path, isLow, loaded] : cases) {
    SCOPED_TRACE(path);
    device.isLowPerformance = isLow;
    std::vector<float> progress;
    Finish(loader.LoadSceneAsync(
        path, [&](float fraction) { progress.push_back(fraction); }, collectError));
    EXPECT_EQ(scene.LoadedName(), loaded);
    if (!errors.empty()) continue;
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_EQ(progress.back(), 0.875f);
  }
  EXPECT_EQ(errors, std::vector<std::string>{"Could not load the scene Nowhere"});
}

TEST_F(ResourceLoaderTest, ASessionsWishesReachTheBundles) {
  const ZipFiles files{{"a.xml", "<object/>"}};
  Serve({{"far.assetbundle", {"far"}, {{FarLink("far"), "<link resource='sheet'/>"}}},
         {"powercores.assetbundle", {}, files},
         {"war.assetbundle", {}, files}});
  OnlineState& online = client.Online();
  const Subscription connection = ConnectLoads(online);

  Finish(loader.Start(online.ports.loadAsset(*Record("far"))));
  EXPECT_TRUE(bundles.GetBundleStatus("far.assetbundle")->IsLoaded());
  online.Context().events.bundleWanted.Raise("powercores.assetbundle");
  RunUntil([&] { return bundles.GetBundleStatus("powercores.assetbundle")->IsLoaded(); });

  const RoutineHandle first = loader.LoadAutoDownloadBundles();
  ASSERT_TRUE(first.IsRunning());
  online.Host().Home().LoadAutoDownloadBundles(collectError);
  EXPECT_FALSE(first.IsRunning());
  RunUntil([&] { return bundles.GetBundleStatus("war.assetbundle")->IsCached(); });
}

TEST_F(ResourceLoaderTest, AHundredRoundsOfLoadingAndReleasingLeaveNothingBehind) {
  const std::string url = "http://example.invalid/news.png";
  client.machine.persistentData.Write("imgs/" + CachedURLImageLoader::GetFileName(url),
                                      PictureFile(2, 2));
  Service<CachedURLImageLoader>().Connect(client.process);
  ServeFar();
  AllowSlowLoads(10);
  const auto counts = [&] {
    return std::tuple(scene.Roots().size(), scene.FindAll<Component>(Inactive::kInclude).size(),
                      pool.Count(), Service<Assets>().LoadedCount());
  };
  Sprite& lasting = NewSprite();

  const auto playRound = [&] {
    std::vector<Handle<Texture>> textures;
    SceneObject& screen = SceneObject::Create("screen");
    const auto newSprite = [&] { return &SceneObject::Create("s", &screen).Add<Sprite>(); };
    for (Sprite* sprite : {newSprite(), &lasting}) {
      for (const char* id : {"dawn", "dawn", "far", "far-photo"}) {
        Finish(LoadInto(sprite, id));
        textures.emplace_back(Shown(*sprite));
      }
      Finish(LoadUrlOrAssetInto(sprite, url, "", /*forceLoad=*/true));
      textures.emplace_back(Shown(*sprite));
    }
    LoadInto(&lasting, "coin");

    Picture& picture = SceneObject::Create("p", &screen).Add<Picture>();
    LoadInto(&picture, "dusk");
    auto material = std::make_unique<Material>();
    LoadTextureIntoMaterial(Record("dusk"), material.get());
    Sprite& linked = *newSprite();
    auto& link = linked.Object().Add<WeakTextureUISpriteLink>();
    link.mainTextureGUID = "dawn";
    link.mainTextureAlphaGUID = "dusk";
    RunUntil([&] {
      return Shown(linked) && picture.GetTexture() && material->GetTexture(kMainTexture);
    });
    textures.insert(textures.end(), {Shown(linked), picture.GetTexture()});

    Pool& crates = Pool::Create(&loader.Load<ObjectTemplate>("crate")->Root(), &screen);
    crates.Allocate(3);
    crates.Get()->Object().SetParent(nullptr);
    const RoutineHandle tooLate = LoadInto(newSprite(), "dawn");
    screen.Destroy();
    material.reset();
    Finish(tooLate);
    loader.UnloadAllAssetBundles();
    RunFrames(2);
    return std::ranges::count_if(textures, [](const Texture* texture) { return texture; });
  };

  playRound();  // loads what is built in, which stays
  const auto before = counts();
  for (int round = 0; round < 100; ++round) {
    ASSERT_EQ(playRound(), 0) << "textures are left after round " << round;
    ASSERT_EQ(counts(), before);
  }
  EXPECT_EQ(pool.Count(), 0u);
  EXPECT_EQ(server->Requests(), 1);
}

}  // namespace
}  // namespace vorn

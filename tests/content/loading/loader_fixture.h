// A scene on a headless client, with built-in assets that a test writes and bundles that it serves.
// The game config knows the asset ids of kLoaderAssets; their links are the test's to write.
#pragma once

#include <gtest/gtest.h>

#include <future>
#include <optional>
#include <thread>

#include "content/bundles/bundle_archive.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "engine/assets/assets.h"
#include "engine/assets/decoder.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/scene/scene.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "net/support/test_client.h"
#include "system/network/http_server.h"

namespace vorn {

// Records without a bundle_id are built in. The path matters to the tests: loaded photos are named
// by it, as in art/dawn.jpg, and so are some logged errors.
inline constexpr char kLoaderAssets[] = R"(
  mavelAssetBundles { id: "far.assetbundle" }
  mavelAssets { id: "dawn" path: "art/dawn.jpg" }
  mavelAssets { id: "dusk" path: "art/dusk.jpg" }
  mavelAssets { id: "coin" path: "ui/coin" }
  mavelAssets { id: "crate" path: "models/crate" }
  mavelAssets { id: "plain" path: "art/plain.png" }
  mavelAssets { id: "keep" hasLODs: true }
  mavelAssets { id: "far" path: "far" bundle_id: "far.assetbundle" }
  mavelAssets { id: "far-photo" path: "far.jpg" bundle_id: "far.assetbundle" })";

// A file's bytes. The decoder goes by those and not by the name, and a PNG keeps its colours.
inline std::string PictureFile(int width, int height, Color color = kWhite) {
  Image image(width, height);
  // Pixels are counted row by row: at a width of 4, i = 5 is column 1 of row 1.
  for (int i = 0; i < width * height; ++i) image.Set(i % width, i / width, color);
  return EncodePng(image);
}

// The decoder's thread does nothing else for as long as this lives.
class BusyDecoder {
 public:
  BusyDecoder() {
    // Nothing sets the promise. Destroying it makes the future ready with a broken promise, and
    // since wait doesn't throw, the job simply ends and the decoder goes on with its queue.
    Service<Decoder>().Start([end = end_.get_future()] { end.wait(); });
  }

 private:
  std::promise<void> end_;
};

// Tests write assets and links into builtIn or serve bundles, start a load, and then run frames
// until it ends. Time stands still between those calls, so a test decides how far a load gets.
class LoaderFixture : public testing::Test {
 protected:
  struct Served {
    std::string name;
    std::vector<std::string> assetIds;
    ZipFiles files;
  };

  LoaderFixture() {
    Service<Assets>().Mount(std::make_unique<AssetFolder>(builtIn));
    AllowSlowLoads(1);
    WritePhoto("dawn", PictureFile(4, 2));
    WritePhoto("dusk", PictureFile(8, 2));
    builtIn.Write("sheet.png", PictureFile(32, 16));
    // The sheet is 32 by 16 pixels, and gold is 4 by 6 of them at (8, 2).
    builtIn.Write("sprites.xml",
                  "<atlas texture='sheet'><sprite name='gold' rect='8 2 4 6'/></atlas>");
    Link("coin", "resource='sprites' sprite='gold'");
    Link("plain", "resource='sheet'");
    // The turn and the nested object let a test see what placing a copy does to its rotation and
    // its children.
    builtIn.Write("models/crate.xml", "<object name='crate' rotation='0 90 0'><object/></object>");
    Link("crate", "resource='models/crate'");
  }

  void AllowSlowLoads(int32_t perFrame) {
    config::GameConfig config;
    config.deviceProfiles.emplace_back().maxSlowLoadsPerTick = perFrame;
    // The config moves into a member, so the profile's data lives on after this call, until the
    // next one replaces it.
    device.GetAndApplyProfile(profiles.emplace(std::move(config)), {"any", 4096});
  }

  // ---- Assets ----
  void Link(const std::string& id, const std::string& attributes) {
    builtIn.Write("Managed/" + id + ".xml", "<link " + attributes + "/>");
  }
  void WritePhoto(const std::string& id, const std::string& colour, const std::string& alpha = {}) {
    // Without an alpha argument the file is still written, but empty, and the photo counts as
    // opaque.
    builtIn.Write(id + "-colour.jpegdata", colour);
    builtIn.Write(id + "-alpha.jpegdata", alpha);
    Link(id, "jpeg='" + id + "-colour' alphaJpeg='" + id + "-alpha' jpegWrap='repeat'");
  }
  static const config::MavelAsset* Record(std::string_view id) {
    return ResourceLoader::FindRecord(id);
  }

  // ---- Bundles. One without files is listed, but the server doesn't have it ----
  static std::string FarLink(std::string_view id) {
    return BundleArchive::LinkName("far.assetbundle", id) + ".xml";
  }
  void ServeFar() {
    // One asset of each kind: far is a plain PNG and far-photo goes through the decoder.
    Serve({{"far.assetbundle",
            {"far", "far-photo"},
            {{FarLink("far"), "<link resource='far'/>"},
             {"far.png", PictureFile(2, 2, {1, 0, 0, 1})},
             {FarLink("far-photo"), "<link jpeg='far-colour'/>"},
             {"far-colour.jpegdata", PictureFile(6, 6)}}}});
  }
  // Publishes the bundles on a new local server and points the client at it. Size and checksum in
  // the manifest are taken from the very bytes that are served, so a download passes for complete.
  // Calling it again replaces the server and the manifest.
  void Serve(const std::vector<Served>& served) {
    assetbundlesconfig::AssetBundlesConfig manifest;
    std::map<std::string, std::string> answers;
    for (const auto& [name, assetIds, files] : served) {
      const std::string zip = files.empty() ? "" : Zip(files);
      manifest.bundles_Android.push_back({.id = name,
                                          .bundleSize = std::ssize(zip),
                                          .mavelHash = "h",
                                          .mavelCRC = Crc32(zip),
                                          .assetGUIDs = assetIds});
      // The path is derived from the manifest entry, which must therefore be filled in first.
      answers["/" + PublishedPath(client.app.Selected().name, manifest.bundles_Android.back())] =
          HttpAnswer(files.empty() ? "404 Not Found" : "200 OK", zip);
    }
    server.emplace(answers);
    // The server has to be running by now, because its address is part of the assets root.
    for (auto& environment : client.app.environments) environment.assetsRoot = server->Url("");
    client.app.assetBundles = true;
    client.config.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::StreamingAssetBundles,
                                                          true);
    client.config.assetBundlesHandle.Set(manifest);
    // Comes last, once the addresses, the switches and the manifest that the bundle states are
    // built from are in place.
    bundles.Connect(client.process);
    bundles.SyncApplied();
    bundles.InitializeBundleStates();
  }

  // ---- Frames, of 0.05 s ----
  void RunFrames(int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      // The clock moves before the scene runs, so the frame sees the new time.
      client.frameTime += TestClient::kFrame;
      scene.RunFrame();
    }
  }
  // The condition is tested first, so nothing runs if it already holds. The limit is 30 s of real
  // time, after which the exception fails the test instead of letting it hang.
  void RunUntil(const std::function<bool()>& holds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!holds()) {
      if (std::chrono::steady_clock::now() > end) throw std::runtime_error("It never happened.");
      // Downloads and decoding happen on other threads and need real time. Game time passes much
      // faster, by 0.05 s for each 200 microseconds of sleep or more.
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      RunFrames();
    }
  }
  // Waits for the end of the routine, not for its success; a failed or stopped load ends it too.
  void Finish(const RoutineHandle& routine) {
    RunUntil([&] { return !routine.IsRunning(); });
  }

  static UIScalingSprite& NewSprite() { return SceneObject::Create("s").Add<UIScalingSprite>(); }
  static Texture* Shown(const Sprite& sprite) {
    // A sprite without an atlas shows nothing, which is reported as null.
    return sprite.GetAtlas() ? sprite.GetAtlas()->texture.Get() : nullptr;
  }

  std::optional<HttpServer> server;
  // The order of these members matters: the folder, the scene and the references below are built
  // from the client or from each other. Destruction runs backwards, so the scene goes before the
  // client, and the server goes last.
  TestClient client{{.moreConfig = kLoaderAssets, .start = Start::LoggedOut}};
  Folder builtIn = client.folder.Below("assets");
  std::optional<GameData> profiles;
  Scene scene{client.machine.clock, client.machine.routines};
  ResourceLoader& loader = Service<ResourceLoader>();
  BundleLoader& bundles = Service<BundleLoader>();
  VornDevice& device = Service<VornDevice>();
  ResourcePool& pool = loader.Pool();
};

}  // namespace vorn

/*
 * Builds a small game in a temporary folder, from source files through made assets to packed
 * bundles, and looks at what comes out. A test changes the sources, the list of places or the
 * config of a Project and calls Build, which gives the mistakes as text. The results are then read
 * back through the manifest and the bundles' zip files. Building the same Project again reuses its
 * folder, which is how the incremental build is tested.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "asset_packer/make_assets/asset_list.h"
#include "asset_packer/make_assets/make_assets.h"
#include "asset_packer/pack_assets/pack_assets.h"
#include "config/game_data.h"
#include "content/bundles/bundle_manifest.h"
#include "content/bundles/zip.h"
#include "records/support/text_records.h"
#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

using Names = std::vector<std::string>;

constexpr char kSquare[] =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><rect width="8" height="8"/></svg>)";

// A small game, which a test changes before it builds.
struct Project {
  // Gives the mistakes, one on each line.
  std::string Build() {
    // Only the sources are cleared, so a file erased from the map is gone from the disk too. The
    // made and packed files stay, and the next build can reuse them.
    std::filesystem::remove_all(folder.PathOf("sources"));
    for (const auto& [file, bytes] : sources) folder.Write("sources/" + file, bytes);
    try {
      const AssetList list("<assets>\n" + places + "</assets>", "list.xml");
      made = MakeAssets(list,
                        {folder.PathOf("sources"), folder.PathOf("assets"), folder.PathOf("made")});
      const GameData data(
          FromText<config::GameConfig>(R"(mavelAssetBundles { id: "extra" })" + config));
      packed = PackAssets(
          list, data, "local",
          {folder.PathOf("assets"), folder.PathOf("resources"), folder.PathOf("content")});
    } catch (const std::runtime_error& error) {
      // Mistakes that throw come back the same way as those that packing collects, so a caller has
      // one text to search.
      return error.what();
    }
    return fmt::to_string(fmt::join(packed.mistakes, "\n"));
  }

  AssetBundlesDescription Manifest() const {
    return AssetBundlesDescription::LoadBaked(folder.Below("resources"));
  }
  ZipFiles Bundle(const std::string& name) const {
    // The manifest knows under which path a bundle was published. The name must be in it, as the
    // result of Find is used unchecked.
    return Unzip(folder.ReadRequired("content/" + PublishedPath("local", *Manifest().Find(name))));
  }
  // Gives the packed files by path with their bytes, so that two builds can be compared whole, or
  // a failed one shown to have left nothing.
  Files Output() const {
    Files files;
    for (const std::string top : {"resources/", "content/"}) {
      for (const std::string& file : FilesBelow(folder.PathOf(top))) {
        files[top + file] = folder.ReadRequired(top + file);
      }
    }
    return files;
  }

  // The scene uses the tree, and the tree uses the stone in both its variants. This chain gives
  // the bundles their dependencies.
  Files sources = {
      {"ui/curtain.xml", "<object/>"},
      {"ui/curtain.low.xml", "<object/>"},
      {"ui/marks/dot.svg", kSquare},
      {"icons/gold.svg", kSquare},
      {"sounds/tap.sox", "synth 0.05 pinknoise vol 0.2  # a tick\nsynth 0.1 sine C#5 vol 0.2"},
      {"models/stone.xml", "<object/>"},
      {"models/tree.xml", R"(<object name="leafy"><use template="models/stone"/></object>)"},
      {"models/tree.low.xml", R"(<object name="bare"><use template="models/stone"/></object>)"},
      {"scenes/Home.xml", R"(<object><use template="models/tree"/></object>)"},
      {"samples/try.xml", "<object/>"}};
  // The star takes what no other line names, here the sounds and the stone. The samples belong to
  // no bundle.
  std::string places = R"(<builtIn holds="ui"/>
    <bundle name="shared" preload="true" holds="*"/>
    <bundle name="nature-lod" variants="true" holds="models/tree icons"/>
    <bundle scene="scenes/Home" variants="true"/>
    <leftOut holds="samples"/>
  )";
  // The path may have its extension, as for gold, or leave it out, as for the tree.
  std::string config = R"(
    mavelAssets { id: "curtain" path: "ui/curtain" hasLODs: true }
    mavelAssets { id: "gold" path: "icons/gold.svg" }
    mavelAssets { id: "tree" path: "models/tree" }
  )";

  TemporaryFolder folder;
  MadeAssets made;
  PackedAssets packed;
};

TEST(AssetPacker, DealsTheAssetsOutAsTheListSays) {
  Project project;
  ASSERT_EQ(project.Build(), "");

  // An asset with an id gets a small link under Managed, and the curtain, having LODs, one more
  // each in high and low. The pictures in ui/marks are joined into a sheet, with a low version
  // beside it.
  EXPECT_EQ(FilesBelow(project.folder.PathOf("resources/assets")),
            (std::set<std::string>{"Managed/curtain.xml", "Managed/high/curtain.xml",
                                   "Managed/low/curtain.xml", "ui/curtain.low.xml",
                                   "ui/curtain.xml", "ui/marks.low.xml", "ui/marks.xml",
                                   "ui/marks_sheet.low.png", "ui/marks_sheet.png"}));
  EXPECT_EQ(project.folder.Read("resources/assets/Managed/low/curtain.xml"),
            "<link resource=\"ui/curtain.low\" />\n");

  const AssetBundlesDescription manifest = project.Manifest();
  EXPECT_TRUE(manifest.Find("shared.assetbundle")->preload);
  // A bundle with variants is listed once for each, with .low or .high at the end. Its assets go
  // by the ids of the config, not by their paths.
  EXPECT_EQ(manifest.Find("nature-lod.assetbundle.low")->assetGUIDs, (Names{"gold", "tree"}));
  // The stone is needed by way of the tree.
  EXPECT_EQ(manifest.Find("scene_home-lod.assetbundle.low")->bundleDependencies,
            (Names{"shared.assetbundle", "nature-lod.assetbundle.low"}));
  EXPECT_EQ(project.Bundle("scene_home-lod.assetbundle.high")["scenes.txt"], "scenes/Home\n");
  // The recipe of the sound has become a WAV file, which starts with RIFF.
  EXPECT_TRUE(project.Bundle("shared.assetbundle")["sounds/tap.wav"].starts_with("RIFF"));

  ZipFiles low = project.Bundle("nature-lod.assetbundle.low");
  ZipFiles high = project.Bundle("nature-lod.assetbundle.high");
  // Both variants hold the tree under the same name, so whatever uses it needn't know which one is
  // loaded.
  EXPECT_EQ(low["models/tree.xml"], project.sources["models/tree.low.xml"]);
  EXPECT_EQ(high["models/tree.xml"], project.sources["models/tree.xml"]);
  // Both come from the same drawing of 8 by 8; the numbers for high are twice those for low.
  EXPECT_TRUE(low["icons.xml"].find("16 16\"") != std::string::npos) << low["icons.xml"];
  EXPECT_TRUE(high["icons.xml"].find("32 32\"") != std::string::npos) << high["icons.xml"];
  EXPECT_EQ(low["Managed/nature-lod.assetbundle.low/gold.xml"],
            "<link resource=\"icons\" sprite=\"gold\" />\n");
  EXPECT_TRUE(project.folder.Has("assets/Managed/tree.xml"));
}

TEST(AssetPacker, PacksOnlyWhatHasChangedAndGivesTheBytesOfAFreshBuild) {
  Project project;
  ASSERT_EQ(project.Build(), "");
  const std::string digest = project.made.digest;
  // With nothing changed, the second build must neither make nor pack anything again.
  ASSERT_EQ(project.Build(), "");
  EXPECT_EQ(project.made.digest, digest);
  EXPECT_EQ(project.made.remade, Names());
  EXPECT_EQ(project.packed.repacked, Names());

  project.sources["sounds/tap.sox"] += "\nall lowpass 900";
  project.sources.erase("ui/curtain.low.xml");
  ASSERT_EQ(project.Build(), "");
  EXPECT_NE(project.made.digest, digest);
  // The erased curtain file causes no remake, and as the curtain is built in, no bundle is
  // repacked for it. Only the sound and the bundle that holds it are done again.
  EXPECT_EQ(project.made.remade, Names{"sounds/tap"});
  EXPECT_EQ(project.packed.repacked, Names{"shared.assetbundle"});

  Project fresh;
  fresh.sources = project.sources;
  ASSERT_EQ(fresh.Build(), "");
  // The fresh project has never seen the old sources, so equal bytes prove that no stale file,
  // such as the low curtain, was left behind.
  EXPECT_TRUE(fresh.Output() == project.Output());
}

TEST(AssetPacker, AMistakeFailsTheBuildAndSaysWhereItIs) {
  // What a case leaves out stays empty and changes nothing in the project, so the mistake can only
  // come from what it does give.
  const struct {
    Files sources;
    std::string places, config, said;
  } cases[] = {
      {.sources = {{"models/stone.xml", "<object>\n<Nothing/></object>"}},
       .said = "models/stone.xml:2: "},
      {.sources = {{"samples/try.xml", "<object size='1'/>"}}, .said = "samples/try.xml:1: "},
      {.sources = {{"models/tree.low.xml", "<use template='gone'/>"}}, .said = "gone"},
      {.sources = {{"models/stone.glsl", ""}}, .said = "models/stone: two files have this name"},
      {.sources = {{"icons/gold.svg", "<svg/>"}}, .said = "icons: gold.svg: "},
      {.sources = {{"sounds/tap.sox", "\nsynth 0.1 sine 440 wobble"}},
       .said = "sounds/tap.sox:2: "},
      {.sources = {{"sounds/tap.sox", "synth 0.1 sine 440\nsynth 0.1 sine 440"}},
       .said = "clipped"},

      {.config = R"(mavelAssets { id: "x" path: "models/none" })",
       .said = "mavelAssets x: there is no asset \"models/none\""},
      {.config = R"(mavelAssets { id: "x" path: "icons/silver" })", .said = "no asset"},
      {.config = R"(mavelAssets { id: "x" path: "samples/try" })", .said = "left out"},
      {.config = R"(canvases { id: "home" sceneBundle { scene: "scenes/none" } })",
       .said = "canvases home: there is no asset"},
      {.config = R"(effects { id: "glow" overlay_id: "none" })",
       .said = "overlay_id names \"none\""},

      {.sources = {{"ui/curtain.xml", "<use template='models/stone'/>"}},
       .said = "ui/curtain is built in and needs models/stone.xml"},
      {.sources = {{"models/stone.xml", "<use template='samples/try'/>"}}, .said = "left out"},
      {.sources = {{"models/hut.xml", "<use template='models/tree'/>"}}, .said = "needs variants"},
      {.sources = {{"models/stone.low.xml", "<object/>"}}, .said = "needs a bundle with variants"},
      {.places = R"(<bundle name="x" holds="gone"/>)", .said = "there is no \"gone\""},
      {.places = R"(<bundle name="x" holds="ui"/>)", .said = "line 2 holds \"ui\" already"},
      {.places = R"(<bundle name="x" hold="models"/>)", .said = "list.xml:7: <bundle> has no"},
  };
  // Some cases need the default project to make sense. The hut falls to the shared bundle, which
  // has no variants, but uses the tree, which has them; stone.glsl clashes with the stone.xml
  // already there.
  for (const auto& [sources, places, config, said] : cases) {
    Project project;
    // Replaces a source of the same name or adds a new one.
    for (const auto& [file, bytes] : sources) project.sources[file] = bytes;
    project.places += places;
    project.config += config;
    const std::string mistakes = project.Build();
    EXPECT_NE(mistakes.find(said), std::string::npos) << said << " in: " << mistakes;
    // A build with a mistake must leave no output at all, not even the bundles without one.
    EXPECT_TRUE(project.Output().empty()) << said;
  }
}

}  // namespace
}  // namespace vorn

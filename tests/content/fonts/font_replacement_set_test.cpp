/*
 * Checks what the default UI fonts draw with while a replacement set is in force, be it built in
 * or fetched in a bundle. The fixture redirects the default fonts to 'own'; a set puts its own
 * fonts there by position, and Drawn reads the first two redirects back. A set takes effect when
 * Replace runs or a custom load ends, and gives way to another set, to Clear or to the unloading
 * of its bundle.
 */
#include "content/fonts/font_replacement_set.h"

#include "content/fonts/font_replacement_set_loader.h"
#include "content/loading/loader_fixture.h"

namespace vorn {
namespace {

struct FontReplacementTest : LoaderFixture {
  FontReplacementTest() {
    const GameData& baked = Config::SharedBaked();
    ids = baked.UIConfig().defaultUIFonts_id;
    for (const char* name : {"own", "ja0", "ja1", "ko0"}) {
      builtIn.Write(std::string(name) + ".xml", "<font/>");
    }
    for (const std::string& id : ids) {
      builtIn.Write("default/" + id + ".xml", "<font redirect='own'/>");
      Link(id, "resource='default/" + id + "'");
    }
    builtIn.Write("ja.xml", "<fontReplacementSet fonts='ja0, ja1'/>");
    builtIn.Write("ko.xml", "<fontReplacementSet fonts='ko0'/>");
  }

  // What the first two default fonts draw with.
  std::string Drawn() {
    const auto nameOf = [&](int i) { return loader.Load<Font>(ids.at(i))->Redirect()->Name(); };
    return nameOf(0) + " " + nameOf(1);
  }
  int LoadCustomFont() {
    int completions = 0;
    FontReplacementSetLoader::Load(Record("far"), [&] { ++completions; });
    EXPECT_EQ(client.curtainLocks, 1);
    RunUntil([&] { return completions > 0; });
    EXPECT_EQ(client.curtainLocks, 0);
    // Three more frames give a second completion the chance to be counted, so a result of 1 means
    // exactly once.
    RunFrames(3);
    return completions;
  }
  void SetUp() override {
    loader.ports.showLoadingCurtain = client.Online().ports.showQuickLoadCurtain;
  }

  std::vector<std::string> ids;
};

TEST_F(FontReplacementTest, ASetReplacesFontsByPositionUntilAnotherOrNoneIsInForce) {
  loader.Load<FontReplacementSet>("ja")->Replace();
  loader.Load<FontReplacementSet>("ja")->Replace();
  EXPECT_EQ(Drawn(), "ja0 ja1");
  // This set has a single font, so the second position goes back to 'own' instead of keeping ja1.
  loader.Load<FontReplacementSet>("ko")->Replace();
  EXPECT_EQ(Drawn(), "ko0 own");

  client.config.gameHandle.Set({});  // a new config that names other fonts, or none
  // The client's config is already empty here, so Clear can't rely on it to find the fonts to
  // restore.
  FontReplacementSet::Clear();
  EXPECT_EQ(Drawn(), "own own");
}

TEST_F(FontReplacementTest, ACustomFontIsFetchedBehindTheCurtainAndGoesWithItsBundle) {
  Serve({{"far.assetbundle",
          {"far"},
          {{FarLink("far"), "<link resource='FontReplacementSet'/>"},
           {"FontReplacementSet.xml", "<fontReplacementSet fonts='custom'/>"},
           {"custom.xml", "<font/>"}}}});
  // Later reports overwrite earlier ones, so this ends up as the last key and progress.
  std::pair<std::string, float> told;
  loader.ports.showCurtainProgress = [&](std::string_view key, float done) {
    told = {std::string(key), done};
  };
  EXPECT_EQ(LoadCustomFont(), 1);
  EXPECT_EQ(told, std::pair(std::string("downloading-font"), 1.0f));
  EXPECT_EQ(Drawn(), "custom own");

  loader.UnloadAllAssetBundles();
  EXPECT_EQ(Drawn(), "own own");
}

TEST_F(FontReplacementTest, AFontThatDoesNotComeChangesNothingButCompletes) {
  Serve({{"far.assetbundle", {"far"}}});
  EXPECT_EQ(LoadCustomFont(), 1);
  EXPECT_TRUE(client.Logged("Error downloading auto bundles"));
  EXPECT_EQ(Drawn(), "own own");
}

}  // namespace
}  // namespace vorn

/*
 * Runs the web image cache against a local HTTP server whose answers include good, empty, missing,
 * oversized and non-picture files. Load reports success through a callback, while LoadTask is a
 * routine that a test can wait on, and the two share one download for an address. The server's
 * request count tells a cached picture from a new download.
 */
#include "content/images/cached_url_image_loader.h"

#include "content/loading/loader_fixture.h"

namespace vorn {
namespace {

struct WebImagesTest : LoaderFixture {
  WebImagesTest() {
    server.emplace(std::map<std::string, std::string>{
        {"/a.png", HttpAnswer("200 OK", PictureFile(3, 5))},
        {"/empty", HttpAnswer("200 OK", "")},
        {"/login", HttpAnswer("200 OK", "<html>")},
        {"/wide.png", HttpAnswer("200 OK", PictureFile(2560, 4))},
        {"/huge.png", HttpAnswer("200 OK", PictureFile(4097, 1))},
        {"/gone", HttpAnswer("404 Not Found", "sorry")}});
    images.Connect(client.process);
  }

  CachedURLImageLoader& images = Service<CachedURLImageLoader>();
  int loaded = 0;
  CachedURLImageLoader::OnLoaded count = [this](const std::string&) { ++loaded; };
};

TEST(WebImageNameTest, ItIsTheEndOfWhatIsHarmlessInTheAddress) {
  // Letters, digits, dots, underscores and hyphens stay; slashes, colons, spaces and the like go.
  // The last case shows the limit of 128 characters, taken from the end: 127 x's and one é, which
  // counts once though UTF-8 gives it two bytes.
  const std::pair<std::string, std::string> cases[] = {
      {"https://a.b/c d_e-f.png?x=1", "httpsa.bcd_e-f.pngx1"},
      {"../../Größe", "....Größe"},
      {"http://first/" + std::string(127, 'x') + "/é", std::string(127, 'x') + "é"}};
  for (const auto& [url, name] : cases) EXPECT_EQ(CachedURLImageLoader::GetFileName(url), name);
}

TEST_F(WebImagesTest, APictureIsDownloadedOnceUntilAllAreDeleted) {
  const std::string url = server->Url("/a.png");
  EXPECT_EQ(images.GetTexture(url), nullptr);
  images.Load(url, count);
  images.Load(url, count);
  RunUntil([&] { return loaded == 2; });
  // With the picture at hand the callback runs inside Load, before another frame passes.
  images.Load(url, count);
  EXPECT_EQ(loaded, 3);
  EXPECT_EQ(server->Requests(), 1);
  EXPECT_EQ(images.GetTexture(url)->Size(), (Vector2{3, 5}));

  images.DeleteAllCachedImages();
  EXPECT_FALSE(images.IsLoaded(url));
  Finish(loader.Start(images.LoadTask(url)));
  EXPECT_TRUE(images.IsLoaded(url));
  EXPECT_EQ(server->Requests(), 2);
}

TEST_F(WebImagesTest, AFailedDownloadEndsTheWaitAndLeavesNoFile) {
  // The address names a picture that exists on disk, so a missing file can't be what makes this
  // load fail.
  const std::string secret = "file://" + builtIn.PathOf("sheet.png").string();
  // The last three shrink to '..', '.' and an empty name, none of which can name a file.
  for (const std::string& url : {server->Url("/gone"), server->Url("/empty"), secret,
                                 std::string("/../"), std::string("."), std::string("://")}) {
    SCOPED_TRACE(url);
    Logger::Clear();
    images.Load(url, count);
    Finish(loader.Start(images.LoadTask(url)));
    EXPECT_TRUE(client.Logged("Failed to download cached image"));
    EXPECT_FALSE(images.IsLoaded(url));
  }
  EXPECT_EQ(loaded, 0);
}

TEST_F(WebImagesTest, WhatCannotBeShownIsNeitherKeptNorFetchedAgain) {
  for (const char* path : {"/login", "/huge.png"}) {
    images.Load(server->Url(path), count);
    Finish(loader.Start(images.LoadTask(server->Url(path))));
    EXPECT_FALSE(images.IsLoaded(server->Url(path))) << path;
  }
  EXPECT_EQ(loaded, 0);
  // Each path was loaded twice but requested once.
  EXPECT_EQ(server->Requests(), 2);
}

TEST_F(WebImagesTest, ABannerThatIsTooWideIsShownSmaller) {
  const std::string url = server->Url("/wide.png");
  Finish(loader.Start(images.LoadTask(url)));
  EXPECT_EQ(images.GetTexture(url)->Size(), (Vector2{1280, 2}));
}

TEST_F(WebImagesTest, AFileThatCannotBeWrittenFreesTheQueue) {
  client.machine.persistentData.Write("imgs", "a file where the folder belongs");
  images.Load(server->Url("/a.png"), count);
  Finish(loader.Start(images.LoadTask(server->Url("/a.png"))));
  EXPECT_TRUE(client.Logged("Writing stream failed."));
  EXPECT_EQ(loaded, 0);
}

}  // namespace
}  // namespace vorn

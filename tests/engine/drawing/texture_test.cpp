#include <gtest/gtest.h>

#include "engine/assets/decoder.h"
#include "engine/drawing/drawn_scene.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/drawing/textures/target_pool.h"
#include "source_tree.h"

namespace vorn {
namespace {

std::string RedOverBlueJpeg() {
  return Folder(SourceTree()).ReadRequired("tests/engine/drawing/red_over_blue.jpg");
}

TEST(ImageFile, RowsGoUpwardsAndPngKeepsEveryByte) {
  const Image jpeg = DecodeImage(RedOverBlueJpeg());
  EXPECT_EQ(jpeg.format, PixelFormat::kRgb);
  EXPECT_EQ(SketchOf(jpeg), "RRRR RRRR BBBB BBBB");
  EXPECT_NEAR(jpeg.As(PixelFormat::kAlpha).At(0, 0).a, 0, 0.02f);

  Image image(3, 5);
  for (size_t i = 0; i < image.bytes.size(); ++i) image.bytes[i] = i * 37;
  EXPECT_EQ(DecodeImage(EncodePng(image)), image);
}

TEST(ImageFile, ADamagedOneGivesAnErrorWithItsName) {
  const std::string jpeg = RedOverBlueJpeg(), png = EncodePng(DecodeImage(jpeg));
  TestScene test;
  const auto errorFor = [&](const std::string& bytes) -> std::string {
    static int count = 0;
    const std::string name = "art/" + std::to_string(++count);
    test.Write(name + ".png", bytes);
    try {
      Service<Assets>().Load<Texture>(name);
      return "";
    } catch (const AssetError& error) {
      EXPECT_TRUE(std::string(error.what()).starts_with(name + ".png: ")) << error.what();
      return error.what();
    }
  };
  testing::internal::CaptureStderr();  // the decoder's own complaints
  for (const std::string& whole : {jpeg, png}) {
    constexpr size_t kAfterThePixels = 20;
    for (size_t i = 0; i < whole.size(); ++i) {
      if (i + kAfterThePixels < whole.size()) {
        EXPECT_NE(errorFor(whole.substr(0, i)), "") << i;
      }
      errorFor(std::string(whole).replace(i, 1, 1, ~whole[i]));  // some of these are pictures still
    }
  }
  testing::internal::GetCapturedStderr();
  EXPECT_NE(errorFor(std::string(png).replace(17, 1, "\x7f")).find("no image can have"),
            std::string::npos);
}

TEST(Texture, ForgottenPixelsOfAFileComeBackButEditedOnesStay) {
  TestScene test;
  Service<Decoder>().takesFiles = true;
  test.Write("flag.png", EncodePng(DecodeImage(RedOverBlueJpeg())));
  auto& flag = Service<Assets>().Load<Texture>("flag");
  const Image pixels = flag.Pixels();
  flag.ForgetPixels();
  EXPECT_EQ(flag.Width(), pixels.width);
  EXPECT_EQ(flag.Pixels(), pixels);
  flag.EditPixels().Set(0, 0, kBlack);
  flag.ForgetPixels();
  EXPECT_EQ(flag.Pixels().At(0, 0), kBlack);
}

TEST(TargetPool, LendsEachTargetToOneAtATimeAndDropsTheIdle) {
  TestScene test;
  TargetPool& pool = Service<TargetPool>();
  const auto kept = pool.Borrow({8, 8});
  const Handle<Texture> returned = pool.Borrow({8, 8}).get();
  EXPECT_NE(returned, kept.get());
  EXPECT_NE(returned, pool.Borrow({8, 4}).get());
  EXPECT_EQ(returned, pool.Borrow({8, 8}).get());
  test.RunFrames(40);
  EXPECT_EQ(pool.Count(), 1);
}

}  // namespace
}  // namespace vorn

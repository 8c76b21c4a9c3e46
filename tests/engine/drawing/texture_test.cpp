/*
 * Checks how pictures are decoded and encoded, and how textures keep or lend their pixels. A small
 * JPEG, red above blue, serves as the known picture. Damaged and contradictory files are built
 * byte by byte from it or from literals, and must end in an error instead of a wrong picture or a
 * long wait. The last tests cover pixels that are dropped and read again, and render targets that
 * are borrowed and given back.
 */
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
  // The sketch starts at the top while row 0 is the bottom one, so red comes first only if the
  // rows go upwards.
  EXPECT_EQ(SketchOf(jpeg), "RRRR RRRR BBBB BBBB");
  EXPECT_NEAR(jpeg.As(PixelFormat::kAlpha).At(0, 0).a, 0, 0.02f);

  Image image(3, 5);
  // The product wraps around in a byte, and as 37 is odd, no value repeats within 256 bytes.
  for (size_t i = 0; i < image.bytes.size(); ++i) image.bytes[i] = i * 37;
  EXPECT_EQ(DecodeImage(EncodePng(image)), image);
}

TEST(ImageFile, ADamagedOneGivesAnErrorWithItsName) {
  const std::string jpeg = RedOverBlueJpeg(), png = EncodePng(DecodeImage(jpeg));
  TestScene test;
  // Returns the message, or nothing if the picture loads. Any other kind of exception escapes and
  // fails the test. Each attempt gets a new name, so that it can't meet a texture loaded before.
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
    // A file cut within its last 20 bytes may still hold all its pixels, so no error is demanded
    // there.
    constexpr size_t kAfterThePixels = 20;
    for (size_t i = 0; i < whole.size(); ++i) {
      if (i + kAfterThePixels < whole.size()) {
        EXPECT_NE(errorFor(whole.substr(0, i)), "") << i;
      }
      errorFor(std::string(whole).replace(i, 1, 1, ~whole[i]));  // some of these are pictures still
    }
  }
  testing::internal::GetCapturedStderr();
}

// Before the true header stands one of another size, which its decoder passes over.
TEST(ImageFile, TheSizeIsWhatTheDecoderGoesBy) {
  Image image(64, 65);
  std::ranges::fill(image.bytes, 0x7f);
  std::string png = EncodePng(image);
  // The signature of a PNG takes 8 bytes, and the first chunk follows it.
  png.insert(8,
             std::string("\0\0\0\x0dsiZe\0\0\0\x40\0\0\0\x40\x08\x06\0\0\0\x7f\xea\x86\xa2", 25));
  EXPECT_EQ(DecodeImage(png), image);

  const auto frame = [](char kind, std::string_view side) {
    return std::string("\xff") + kind + std::string("\0\x11\x08", 3) + std::string(side) +
           std::string(side) + std::string("\x03\x01\x22\0\x02\x11\x01\x03\x11\x01", 10);
  };
  const std::string scan("\xff\xda\0\x0c\x03\x01\0\x02\x11\x03\x11\0\x3f\0", 14);
  // The file holds two frame headers, first one of 20000 x 20000 and then one of 8 x 8. The error
  // must come from the first, whatever padding stands before it.
  const auto errorOf = [&](const std::string& padding, char kind) -> std::string {
    try {
      DecodeImage("\xff\xd8" + padding + frame(kind, "\x4e\x20") + scan +
                  frame('\xc0', {"\0\x08", 2}) + "\xff\xd9");
      return "";
    } catch (const std::runtime_error& error) {
      return error.what();
    }
  };
  const std::string tooLarge = "no image can have 20000 x 20000 pixels";
  EXPECT_EQ(errorOf("", '\xc9'), tooLarge);
  EXPECT_EQ(errorOf({"\0\0\0\x23", 4}, '\xc0'), tooLarge);
  EXPECT_EQ(errorOf({"\xff\x01\0\x23", 4}, '\xc0'), tooLarge);

  // A pass of a few bytes costs as much time as one that brings something.
  const std::string ones(64, '\1');
  std::string passes = "\xff\xd8" + frame('\xc2', {"\0\x08", 2}) +
                       std::string("\xff\xdb\0\x84\0", 5) + ones + '\1' + ones +
                       std::string("\xff\xc4\0\x14\0\x01", 6) + std::string(16, '\0');
  // 200 passes take only 3000 bytes, for a picture of 8 x 8.
  for (int i = 0; i < 200; ++i) {
    passes += std::string("\xff\xda\0\x0c\x03\x01\0\x02\0\x03\0\0\0\0\x03", 15);
  }
  EXPECT_THROW(DecodeImage(passes + "\xff\xd9"), std::runtime_error);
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
  // The file is blue here, so black can only be the edit.
  flag.EditPixels().Set(0, 0, kBlack);
  flag.ForgetPixels();
  EXPECT_EQ(flag.Pixels().At(0, 0), kBlack);
}

TEST(TargetPool, LendsEachTargetToOneAtATimeAndDropsTheIdle) {
  TestScene test;
  TargetPool& pool = Service<TargetPool>();
  const auto kept = pool.Borrow({8, 8});
  // The loan ends with this statement, so the target is free again while the handle still tells
  // which one it was.
  const Handle<Texture> returned = pool.Borrow({8, 8}).get();
  EXPECT_NE(returned, kept.get());
  EXPECT_NE(returned, pool.Borrow({8, 4}).get());
  EXPECT_EQ(returned, pool.Borrow({8, 8}).get());
  // Long enough for the idle targets to be dropped; the one still on loan stays.
  test.RunFrames(40);
  EXPECT_EQ(pool.Count(), 1);
}

}  // namespace
}  // namespace vorn

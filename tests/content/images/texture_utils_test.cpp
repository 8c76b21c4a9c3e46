/*
 * Decodes photos made of a colour JPEG and an optional grey one into textures, and checks size,
 * pixels and format under the device's two weakness flags. Jpeg builds real files through SDL,
 * WritePhoto stores them with a link, and Create decodes from that link into a new texture that
 * the caller owns.
 */
#include "content/images/texture_utils.h"

#include <SDL2/SDL_image.h>

#include "content/loading/loader_fixture.h"

namespace vorn {
namespace {

struct TextureUtilsTest : LoaderFixture {
  // A true JPEG: the left half in one grey, the right in another.
  std::string Jpeg(int width, int height, uint8_t left, uint8_t right) {
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 0, SDL_PIXELFORMAT_RGB24);
    const SDL_Rect leftHalf{0, 0, width / 2, height};
    // The grey byte is repeated in three channels, so 51 gives 0x333333. The right shade fills the
    // whole surface before the left half is painted over it.
    SDL_FillRect(surface, nullptr, right * 0x010101);
    SDL_FillRect(surface, &leftHalf, left * 0x010101);
    IMG_SaveJPG(surface, builtIn.PathOf("made").c_str(), 95);
    SDL_FreeSurface(surface);
    return builtIn.ReadRequired("made");
  }
  std::unique_ptr<Texture> Create(const char* id) {
    return TextureUtils::CreateTexture2D(*loader.GetResourceLink(id));
  }
};

TEST_F(TextureUtilsTest, AGreyPictureGivesTheTransparencyAndOnlyAWeakDeviceHalvesIt) {
  // The transparency picture has another size than the colour one, so it must be stretched to fit.
  WritePhoto("dawn", Jpeg(301, 200, 51, 204), Jpeg(64, 64, 255, 0));
  WritePhoto("dusk", Jpeg(301, 200, 0, 0));
  // Both flags together halve the size, rounding up: 301 by 200 becomes 151 by 100.
  const std::tuple<bool, bool, Vector2> cases[] = {
      {true, false, {301, 200}}, {false, true, {301, 200}}, {true, true, {151, 100}}};
  for (const auto& [isLowPerformance, isLowMemory, size] : cases) {
    device.isLowPerformance = isLowPerformance;
    device.isLowMemory = isLowMemory;
    const auto texture = Create("dawn");
    EXPECT_EQ(texture->Size(), size);
    EXPECT_EQ(texture->Name(), "dawn");
    EXPECT_EQ(texture->wrap, TextureWrap::kRepeat);
    const Color left = texture->Pixels().At(5, 50);
    const Color right = texture->Pixels().At(texture->Width() - 1, texture->Height() - 1);
    // 51 / 255 is 0.2 and 204 / 255 is 0.8; the tolerance allows for JPEG loss.
    EXPECT_NEAR(left.g, 0.2, 0.02);
    EXPECT_NEAR(left.a, 1, 0.02);
    EXPECT_NEAR(right.g, 0.8, 0.02);
    EXPECT_NEAR(right.a, 0, 0.02);

    const auto opaque = Create("dusk");
    EXPECT_EQ(opaque->Size(), (Vector2{301, 200}));
    EXPECT_EQ(opaque->Pixels().format, PixelFormat::kRgb);
  }
}

TEST_F(TextureUtilsTest, BadDataGivesOnePixelAndNoDataNothing) {
  WritePhoto("dawn", "no picture");
  EXPECT_EQ(Create("dawn")->Size(), (Vector2{1, 1}));
  EXPECT_TRUE(client.Logged("Invalid JPEG data"));
  EXPECT_EQ(Create("coin"), nullptr);
}

}  // namespace
}  // namespace vorn

// A small scene that is really drawn, with the demo's shaders.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "engine/support/test_scene.h"
#include "system/files/packaged_resources.h"

namespace vorn {

inline void MountDemoAssets() {
  Service<Assets>().Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
}

// A letter for the nearest of the colours whose channels are 0 or 1; "." for black.
inline char LetterOf(Color color) {
  return ".RGYBMCW"[(color.r > 0.5f) + 2 * (color.g > 0.5f) + 4 * (color.b > 0.5f)];
}

// The middles of four by four squares, from the top: "R... .... .... ...B".
inline std::string SketchOf(const Image& image) {
  std::string sketch;
  for (int row = 3; row >= 0; --row) {
    for (int column = 0; column < 4; ++column) {
      sketch +=
          LetterOf(image.At((2 * column + 1) * image.width / 8, (2 * row + 1) * image.height / 8));
    }
    if (row > 0) sketch += ' ';
  }
  return sketch;
}

// Its camera looks along z, and sees x and y from -2 to 2.
class DrawnScene : public testing::Test, public TestScene {
 protected:
  DrawnScene() {
    MountDemoAssets();
    Service<Screen>().Resize(64, 64);
    drawing.Start(Gpu::OpenOffScreen());
  }
  ~DrawnScene() override {
    EXPECT_EQ(log.Lines().size(), expectedErrors) << testing::PrintToString(log.Lines());
  }

  Image Picture() { return RunFrames(), drawing.ReadScreen(); }
  std::string Sketch() { return SketchOf(Picture()); }

  Drawing& drawing = Service<Drawing>();
  Camera& camera =
      *Make(R"(<camera position="0 0 -10" orthographic="true" halfHeight="2"/>)").Get<Camera>();
  size_t expectedErrors = 0;
};

}  // namespace vorn

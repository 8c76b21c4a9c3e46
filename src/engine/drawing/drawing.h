// The scene's service that has the cameras draw in each frame. Until it is given a Gpu nothing is
// drawn, and everything else runs all the same.
#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/cameras/shown_draws.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/materials/material.h"
#include "engine/drawing/meshes/mesh.h"
#include "engine/drawing/textures/texture.h"
#include "foundation/collections/event.h"

namespace vorn {

class Camera;
class CameraPass;

class Drawing {
 public:
  Drawing();
  ~Drawing();

  // Start(Gpu::OpenOffScreen()), or open a Window.
  void Start(std::unique_ptr<Gpu> gpu);
  void Stop();
  bool IsOn() const { return gpu_ != nullptr; }
  const Gpu* Device() const { return gpu_.get(); }

  // Smooth edges and fine shadows, where they are cheap: not in software. Start says yes.
  void SetFine(bool fine);

  Properties globals;       // for all shaders
  int samples = 1;          // for each pixel of the screen; Start makes it 4 where that is cheap
  bool drawsFrames = true;  // a test that wants one picture in a thousand frames calls DrawFrame

  // Those with more than two texels a unit that are loaded from now on, for a plain screen.
  bool halvesFineAtlases = false;

  void DrawFrame();
  void WarmUpShaders();  // all that are loaded

  // The next frame is drawn even if it would be the same as the last.
  void Redraw() { shown_.Forget(); }

  // Stretches a texture over a target, which is cleared first. A material sees it as its main
  // texture.
  void Copy(const Texture& from, Texture& target, const Material* through = nullptr);

  // What was drawn into a target, as RGBA; or the screen, as RGB. Without a Gpu all bytes are 0.
  Image ReadBack(const Texture& texture);
  Image ReadScreen();

 private:
  friend Camera;

  // What a camera has drawn that stands still.
  struct StillPicture {
    Handle<const Camera> camera;
    Matrix4 worldToClip;
    std::unique_ptr<Texture> texture;
  };

  static void ListCameras(std::vector<Camera*>& byOrder);
  bool RepeatsLastFrame();
  bool HasStill(const Camera& camera);
  void DrawView(const Camera& camera);
  void DrawStill(const Camera& camera);
  void RunPass(const Camera& camera, const Texture& target);
  void Stretch(const Texture& from, const Texture& target, const Material* through);
  const Texture& ScreenTarget();

  std::unique_ptr<Gpu> gpu_;
  std::unique_ptr<Texture> screen_;
  std::vector<Camera*> cameras_;
  std::vector<std::unique_ptr<CameraPass>> idlePasses_;  // one is taken for each view under way
  StillPicture still_;
  ShownDraws shown_;         // over that
  bool drewAside_ = false;   // since the last frame, into a texture that may be on the screen
  bool isRepeated_ = false;  // the frame under way
  Subscription onFrame_;
};

}  // namespace vorn

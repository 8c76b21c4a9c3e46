#include "engine/window/frame_pacer.h"

#include <algorithm>
#include <thread>

#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"

namespace vorn {

void FramePacer::RunFrame(Scene& scene) {
  const int hurry = scene.Service<FrameHurry>().factor;
  bool& draws = scene.Service<Drawing>().drawsFrames;
  const bool skipsPicture = draws && scene.Clock().FrameNumber() % hurry != 0;
  if (skipsPicture) draws = false;
  scene.RunFrame();
  if (skipsPicture) draws = true;

  const int rate = std::max(scene.targetFrameRate, 1) * hurry;
  due_ = std::max(due_ + Clock::duration(std::chrono::seconds(1)) / rate, Clock::now());
  std::this_thread::sleep_until(due_);
}

}  // namespace vorn

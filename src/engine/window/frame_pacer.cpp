/*
 * Runs one frame of the scene, leaves out its picture if hurried frames come too soon after the
 * last one, then sleeps until the next is due.
 */
#include "engine/window/frame_pacer.h"

#include <algorithm>
#include <thread>

#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"

namespace vorn {

void FramePacer::RunFrame(Scene& scene) {
  const int hurry = scene.Service<FrameHurry>().factor;
  bool& draws = scene.Service<Drawing>().drawsFrames;
  const auto start = Clock::now();
  const bool skipsPicture = draws && hurry > 1 && start < nextPicture_;
  if (skipsPicture) draws = false;
  scene.RunFrame();
  // Restored only if it was switched off above, so drawing that was already off stays off.
  if (skipsPicture) draws = true;
  if (!skipsPicture) nextPicture_ = Clock::now() + PauseAfterPicture(Clock::now() - start);

  const int rate = std::max(scene.targetFrameRate, 1) * hurry;
  due_ = std::max(due_ + Clock::duration(std::chrono::seconds(1)) / rate, Clock::now());
  std::this_thread::sleep_until(due_);
}

// Where the processor draws, a picture takes long: most of the time is left to the work.
FramePacer::Clock::duration FramePacer::PauseAfterPicture(Clock::duration taken) {
  using std::chrono::milliseconds;
  // A picture of 5 ms gives 30 ms, one of 20 ms gives 80, and one of 40 ms gives 100.
  return std::clamp<Clock::duration>(4 * taken, milliseconds(30), milliseconds(100));
}

}  // namespace vorn

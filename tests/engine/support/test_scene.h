// A scene on a clock of its own, with assets that a test writes as text.
#pragma once

#include <chrono>
#include <map>
#include <string>
#include <string_view>

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/captured_log.h"

namespace vorn {

class TestScene {
 public:
  TestScene();

  void RunFrames(int frames = 1);
  void RunSeconds(float seconds);

  // A file for the assets: Write("parts/box.xml", "<object/>").
  void Write(std::string file, std::string content);
  // An instance of a template that has no file. Mistakes are said to be in "test1.xml" and so on.
  SceneObject& Make(std::string xml, SceneObject* parent = nullptr);
  std::string MistakeIn(std::string xml);  // what loading it as "bad.xml" throws; empty if nothing

  CapturedLog log;
  std::chrono::microseconds frameTime{100'000};

 private:
  class Files;

  std::map<std::string, std::string, std::less<>> files_;
  int made_ = 0;
  std::chrono::steady_clock::time_point now_;
  FrameClock clock_{[this] { return now_; }};
  RoutineScheduler routines_{clock_};

 public:
  Scene scene{clock_, routines_};
};

}  // namespace vorn

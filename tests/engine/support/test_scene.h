// A scene on a clock of its own, with assets that a test writes as text.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/assets.h"
#include "engine/scene/stepped_scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/captured_log.h"

namespace vorn {

// A base before the scene, so that it also hears what is logged while that ends.
struct WithCapturedLog {
  CapturedLog log;
};

// Assets that a test writes, for the scene that there is.
class WrittenAssets {
 public:
  WrittenAssets();

  // A file for the assets: Write("parts/box.xml", "<object/>").
  void Write(std::string file, std::string content);
  const ObjectTemplate& WriteTemplate(std::string xml);
  // An instance of a template that has no file. Mistakes are said to be in "test1.xml" and so on.
  SceneObject& Make(std::string xml, SceneObject* parent = nullptr);
  std::string MistakeIn(std::string xml);  // what loading it as "bad.xml" throws; empty if nothing

 private:
  class Files;
  using Texts = std::map<std::string, std::string, std::less<>>;

  std::shared_ptr<Texts> files_ = std::make_shared<Texts>();  // with the scene, which ends later
  int made_ = 0;
};

// Its frames take 0.1 s.
class TestScene : public WithCapturedLog, public SteppedScene, public WrittenAssets {
 public:
  TestScene() { frameTime = std::chrono::milliseconds(100); }

  void RunSeconds(float seconds);
};

}  // namespace vorn

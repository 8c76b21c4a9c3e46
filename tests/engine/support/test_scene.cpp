/*
 * Keeps assets as texts in memory and serves them to the engine through a mounted source. Make
 * writes its XML under a new name, loads it as a template and makes an instance, while MistakeIn
 * loads a text just for the error it gives.
 */
#include "engine/support/test_scene.h"

#include "foundation/math/rounding.h"

namespace vorn {

class WrittenAssets::Files : public AssetSource {
 public:
  explicit Files(const WrittenAssets& owner) : texts_(owner.files_) {}

  std::optional<std::string> Read(std::string_view file) const override {
    const auto found = texts_->find(file);
    return found == texts_->end() ? std::nullopt : std::optional(found->second);
  }

 private:
  // The same map that Write fills, so files written after mounting are found too.
  std::shared_ptr<const Texts> texts_;
};

WrittenAssets::WrittenAssets() {
  Service<Assets>().Mount(std::make_unique<Files>(*this));
}

void TestScene::RunSeconds(float seconds) {
  // Rounded, since 0.7f is a little less than 0.7 and would be cut to 6 frames of 0.1 s instead of
  // 7.
  RunFrames(RoundToInt(std::chrono::duration<double>(seconds) / frameTime));
}

void WrittenAssets::Write(std::string file, std::string content) {
  (*files_)[std::move(file)] = std::move(content);
}

const ObjectTemplate& WrittenAssets::WriteTemplate(std::string xml) {
  const std::string name = "test" + std::to_string(++made_);
  Write(name + ".xml", std::move(xml));
  return Service<Assets>().Load<ObjectTemplate>(name);
}

SceneObject& WrittenAssets::Make(std::string xml, SceneObject* parent) {
  return WriteTemplate(std::move(xml)).Instantiate(parent);
}

std::string WrittenAssets::MistakeIn(std::string xml) {
  Assets& assets = Service<Assets>();
  // A source for this one call. Unmounting it ends the assets loaded from it, so the next call can
  // load another "bad".
  const AssetSource& source = assets.Mount(std::make_unique<Files>(*this));
  Write("bad.xml", std::move(xml));
  std::string mistake;
  try {
    assets.LoadAny("bad");
  } catch (const AssetError& error) {
    mistake = error.what();
  }
  assets.Unmount(source);
  return mistake;
}

}  // namespace vorn

// The rows of the tunables screen.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/features/game_features.h"
#include "devtools/tools/feature_flags_ui.h"

namespace vorn {

class ButtonSymbol;
class Label;
class TextInput;

class FeatureCategoryCell : public Component {
 public:
  void Show(FeatureFlagsUI& screen, const std::string& category, bool unfolded);

  void Declare(Settings& settings) override;

 private:
  void Clicked() { screen_->SwitchCategory(category_); }

  Handle<FeatureFlagsUI> screen_;
  std::string category_;
  std::vector<Handle<Label>> labels_;
  Handle<SceneObject> whenFolded_, whenUnfolded_;
};

// What the other two begin with: "Deploy_" and "EdgeWidth".
class FeatureCell : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  void ShowName(FeatureFlagsUI& screen, const Tunable& tunable, std::string_view ending = {});

  Handle<FeatureFlagsUI> screen_;
  const Tunable* tunable_ = nullptr;

 private:
  Handle<Label> group_, name_;
  Handle<SceneObject> whenUnused_;
};

// Steps down, the value, steps up; or the field in which it is typed.
class FeatureNumberCell : public FeatureCell {
 public:
  void Show(FeatureFlagsUI& screen, const Tunable& tunable, size_t axis);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void StepClicked(int32_t step);  // from 1 up, and from -1 down
  void AdjustClicked();
  void DoneClicked() { screen_->Edit(nullptr); }
  void Typed();

  size_t axis_ = 0;
  std::array<double, 4> steps_{};
  std::vector<Handle<Label>> downLabels_, upLabels_;  // the smallest step first
  Handle<Label> value_;
  Handle<SceneObject> stepping_, typing_;
  Handle<TextInput> field_;
};

// A switch, or a choice of three.
class FeatureChoiceCell : public FeatureCell {
 public:
  void Show(FeatureFlagsUI& screen, const Tunable& tunable);

  void Declare(Settings& settings) override;

 private:
  void ChoiceClicked(int32_t choice);

  std::vector<Handle<ButtonSymbol>> choices_;
};

}  // namespace vorn

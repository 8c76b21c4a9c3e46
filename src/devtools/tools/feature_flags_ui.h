// The screen of the tunables, beside the game that they change: ui/devtools/tunables. Each change
// counts at once and is kept; three presets can be saved and loaded.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/features/game_features.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/object_template.h"

namespace vorn {

class Label;
class QVPooledUITable;
template <class Item>
class QVTableScalablePopulator;

class FeatureFlagsUI : public Component {
 public:
  static FeatureFlagsUI& Create();  // or the open one
  static bool Toggle();             // gives whether it is open now

  void Close() { Object().Destroy(); }

  // ---- For its cells ----
  void SwitchCategory(const std::string& category);
  void Changed(const Tunable& tunable);  // by the developer: keeps it
  // The number that is being typed, if it is one of this tunable's.
  bool IsEditing(const Tunable& tunable, size_t axis) const;
  void Edit(const Tunable* tunable, size_t axis = 0);  // null: it is done

  void Declare(Settings& settings) override;

 private:
  // What outlasts the screen.
  struct Memory;

  struct Row {
    std::string category;  // its heading, if there is no tunable
    const Tunable* tunable = nullptr;
    size_t axis = 0;
  };

  void OnCreated() override;
  std::vector<Row> Rows() const;
  void ShowInfo(std::string text);
  void SavePreset(const std::string& name);
  void LoadPreset(const std::string& name);
  void Reset();

  Handle<QVPooledUITable> table_;
  Handle<const ObjectTemplate> categoryCell_, numberCell_, choiceCell_;
  Handle<Label> saveInfo_;
  std::shared_ptr<QVTableScalablePopulator<Row>> rows_;
  const Tunable* editingField_ = nullptr;
  size_t editingAxis_ = 0;
};

}  // namespace vorn

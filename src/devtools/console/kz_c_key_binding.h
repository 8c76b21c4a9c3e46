// Combinations of keys for developers, in a run of their own: `isEditor` of the console. Of those
// that share keys, only the longest fires when it goes down.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class KzConsole;

class KzCKeyBinding : public Component {
 public:
  enum class BindType : uint8_t { Down, Hold, Up };
  using Keys = std::vector<std::string>;  // by the names on them, see Input

  // Gives a number for Unbind. A combination has one action of each type, the last that was bound.
  int32_t Bind(BindType type, const Keys& keysCombo, std::function<void()> callback,
               const std::string& description, const std::vector<Keys>& aliases = {});
  void Unbind(int32_t action);
  std::function<bool()> canTriggerHandle;  // while it says no, nothing fires

  // ---- What is bound, beside the console's log ----
  void ToggleShowBindings();
  void ShowBindings(bool withAliases);
  void HideBindings();
  bool ShowingMap() const;

 private:
  struct Binding {
    BindType type;
    Keys keysCombo;
    std::function<void()> callback;
    std::string description;
    int32_t action;
    bool isAlias = false;
    bool wasPressed = false;

    std::string MapText() const;  // "DOWN Left Control+K = Toggle fog"
  };

  void OnFrame() override;
  void Put(Binding binding);
  bool SharesKeyWithPressed(const Binding& binding) const;
  KzConsole& Console() const;

  std::vector<Binding> bindings_;  // those of fewer keys first
  int32_t lastAction_ = 0;
  bool wasConsoleVisibleBeforeToggle_ = false;
};

}  // namespace vorn

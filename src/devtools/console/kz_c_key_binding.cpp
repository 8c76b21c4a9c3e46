/*
 * Compares a list of key combinations with the held keys once a frame and calls what has become
 * due. Bind enters the combination and its aliases through Put under one number, by which Unbind
 * removes them together. The list is sorted by length and OnFrame walks it backward, so a longer
 * combination is tried before the shorter ones that share its keys. The same list gives the text
 * of the map shown in the console.
 */
#include "devtools/console/kz_c_key_binding.h"

#include <algorithm>
#include <array>
#include <utility>

#include "devtools/console/kz_console.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr char kMapTitle[] = "Key bindings";

}  // namespace

KzConsole& KzCKeyBinding::Console() const {
  return *Object().Get<KzConsole>();
}

int32_t KzCKeyBinding::Bind(BindType type, const Keys& keysCombo, std::function<void()> callback,
                            const std::string& description, const std::vector<Keys>& aliases) {
  if (!Console().isEditor) return 0;
  if (keysCombo.empty()) {
    Logger::Error(0, "Key combo can not be blank.");
    return 0;
  }
  // Counting up first makes 1 the lowest number given, which leaves 0 to mean that nothing was
  // bound.
  ++lastAction_;
  Put({type, keysCombo, callback, description, lastAction_});
  for (const Keys& alias : aliases) {
    if (!alias.empty()) Put({type, alias, callback, description, lastAction_, /*isAlias=*/true});
  }
  return lastAction_;
}

void KzCKeyBinding::Put(Binding binding) {
  // Only the same type and the same keys are replaced, so one combination can have both Down and
  // Up. The keys are compared in order: A+B and B+A are two combinations.
  std::erase_if(bindings_, [&](const Binding& other) {
    return other.type == binding.type && other.keysCombo == binding.keysCombo;
  });
  bindings_.push_back(std::move(binding));
  // Being stable, the sort keeps the latest of equally long combinations last, where OnFrame comes
  // to it first.
  std::ranges::stable_sort(bindings_, {},
                           [](const Binding& each) { return each.keysCombo.size(); });
}

void KzCKeyBinding::Unbind(int32_t action) {
  std::erase_if(bindings_, [action](const Binding& binding) { return binding.action == action; });
}

void KzCKeyBinding::OnFrame() {
  if (!Console().isEditor || (canTriggerHandle && !canTriggerHandle())) return;
  const Input& input = Service<Input>();
  std::vector<std::function<void()>> due;  // they may bind others
  for (auto binding = bindings_.rbegin(); binding != bindings_.rend(); ++binding) {
    const bool held = std::ranges::all_of(
        binding->keysCombo, [&](const std::string& key) { return input.KeyHeld(key); });
    // Stores the new state and gives the old one. Held in both frames is Hold, and held only
    // before is Up, so Hold first fires in the frame after the press.
    const bool before = std::exchange(binding->wasPressed, held);
    if (before && binding->type == (held ? BindType::Hold : BindType::Up)) {
      due.push_back(binding->callback);
    } else if (!before && held && binding->type == BindType::Down &&
               !SharesKeyWithPressed(*binding)) {
      due.push_back(binding->callback);
      // Shorter combinations aren't looked at in this frame. When Control and K go down together,
      // Control+K fires and the walk ends; in the next frame K alone counts as newly held, but
      // SharesKeyWithPressed keeps it silent.
      break;
    }
  }
  for (const auto& callback : due) callback();
}

bool KzCKeyBinding::SharesKeyWithPressed(const Binding& binding) const {
  return std::ranges::any_of(bindings_, [&](const Binding& other) {
    return &other != &binding && other.type == BindType::Down && other.wasPressed &&
           std::ranges::find_first_of(other.keysCombo, binding.keysCombo) != other.keysCombo.end();
  });
}

// ---- The map ----

std::string KzCKeyBinding::Binding::MapText() const {
  // Indexed by the value of BindType, so the order must be the same as there.
  constexpr std::array kTypes{"DOWN ", "HOLD ", "UP "};
  std::string text = kTypes[static_cast<size_t>(type)];
  for (size_t i = 0; i < keysCombo.size(); ++i) text += (i > 0 ? "+" : "") + keysCombo[i];
  return description.empty() ? text : text + " = " + description;
}

bool KzCKeyBinding::ShowingMap() const {
  return Console().Focus() && Console().Focus()->title == kMapTitle;
}

void KzCKeyBinding::ShowBindings(bool withAliases) {
  std::string map;
  for (const Binding& binding : bindings_) {
    if (withAliases || !binding.isAlias) map += binding.MapText() + "\n";
  }
  Console().SetVisible(true);
  // The text is built once, so what is bound later appears only when this is called again.
  Console().SetFocus(KzConsole::Focused{.title = kMapTitle, .body = map, .toCopy = map});
}

void KzCKeyBinding::HideBindings() {
  if (ShowingMap()) Console().SetFocus({});
}

void KzCKeyBinding::ToggleShowBindings() {
  // Both are tested because the map can be in focus while the console is hidden; toggling then
  // shows it.
  if (ShowingMap() && Console().Visible()) {
    HideBindings();
    Console().SetVisible(wasConsoleVisibleBeforeToggle_);
  } else {
    wasConsoleVisibleBeforeToggle_ = Console().Visible();
    ShowBindings(/*withAliases=*/false);
  }
}

REGISTER_COMPONENT(KzCKeyBinding);

}  // namespace vorn

// The developer commands of the console, by path: "hack/Hack Time + 2m", "gfx/Debug Cam", "Clear".
// Folders come with their first entry and go with their last.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/logging/log_part.h"

namespace vorn {

struct MenuItem {
  enum class Type { kFolder, kButton, kToggle, kEnum };

  std::string name;
  Type type = Type::kFolder;
  std::function<void()> activate;      // empty: a press opens it
  std::function<bool()> isOn;          // of a toggle
  std::function<std::string()> value;  // of one that goes through several
  MenuItem* parent = nullptr;
  std::vector<std::unique_ptr<MenuItem>> children;

  std::string LinkName() const;  // "Spawn /"
  MenuItem* FindChild(std::string_view childName) const;
};

class KzCustomMenu {
 public:
  // ---- At a path. Blanks around its slashes don't count. What is there already stays ----
  void AddButton(std::string_view path, std::function<void()> activate);
  void AddToggle(std::string_view path, std::function<void()> activate, std::function<bool()> isOn);
  // A press goes on to the next of the items, and from the last to the first.
  template <class T>
  void AddArray(std::string_view path, std::vector<T> items, std::function<void(const T&)> set,
                std::function<T()> get);
  void Remove(std::string_view path);    // with all below it, and the folders that it leaves empty
  bool Activate(std::string_view path);  // false if there is nothing

  // ---- Browsing ----
  void PopToRoot() { current_ = root_.get(); }
  const MenuItem& Current() const { return *current_; }

  struct Link {
    enum class Visual { kButton, kToggle, kFolder, kParentFolder };
    std::string text;
    Visual visual = Visual::kButton;
    bool isOn = false;
    std::string value;  // "> High", of an entry that goes through several
  };
  std::vector<Link> Links() const;  // "<<" comes first in a folder below the root
  void OnCurrentLinkClicked(int32_t index);

 private:
  void Add(std::string_view path, std::unique_ptr<MenuItem> item);

  std::unique_ptr<MenuItem> root_ = std::make_unique<MenuItem>();
  MenuItem* current_ = root_.get();
};

template <class T>
void KzCustomMenu::AddArray(std::string_view path, std::vector<T> items,
                            std::function<void(const T&)> set, std::function<T()> get) {
  auto item = std::make_unique<MenuItem>();
  item->type = MenuItem::Type::kEnum;
  item->value = [get] {
    CharArray text;
    WritePart(text, get());
    return text.ToString();
  };
  item->activate = [items = std::move(items), set = std::move(set), get = std::move(get)] {
    if (items.empty()) return;
    const auto present = std::ranges::find(items, get());
    set(present == items.end() || present + 1 == items.end() ? items.front() : *(present + 1));
  };
  Add(path, std::move(item));
}

}  // namespace vorn

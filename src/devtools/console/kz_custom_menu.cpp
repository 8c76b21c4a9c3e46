/*
 * Keeps the commands as a tree of items and the folder that is being browsed. Paths are split into
 * names and followed from the root by Add, Remove and Activate, while Links and
 * OnCurrentLinkClicked work on the open folder and must agree on how its entries are counted. An
 * item without an action is a folder. Parents own their children, so whatever removes an item has
 * to move current_ out of it first.
 */
#include "devtools/console/kz_custom_menu.h"

#include <utility>

#include "foundation/text/split.h"

namespace vorn {
namespace {

// The names are views into the path and live no longer than it. "gfx / Debug Cam" gives "gfx" and
// "Debug Cam"; a slash at the end adds no name, and an empty path gives none.
std::vector<std::string_view> SplitPath(std::string_view path) {
  std::vector<std::string_view> names;
  while (!path.empty()) {
    const size_t slash = std::min(path.find('/'), path.size());
    names.push_back(Trim(path.substr(0, slash)));
    path.remove_prefix(std::min(slash + 1, path.size()));
  }
  return names;
}

}  // namespace

std::string MenuItem::LinkName() const {
  return type == Type::kFolder ? name + " /" : name;
}

MenuItem* MenuItem::FindChild(std::string_view childName) const {
  const auto child = std::ranges::find(children, childName, &MenuItem::name);
  return child == children.end() ? nullptr : child->get();
}

void KzCustomMenu::AddButton(std::string_view path, std::function<void()> activate) {
  auto item = std::make_unique<MenuItem>();
  item->type = MenuItem::Type::kButton;
  item->activate = std::move(activate);
  Add(path, std::move(item));
}

void KzCustomMenu::AddToggle(std::string_view path, std::function<void()> activate,
                             std::function<bool()> isOn) {
  auto item = std::make_unique<MenuItem>();
  item->type = MenuItem::Type::kToggle;
  item->activate = std::move(activate);
  item->isOn = std::move(isOn);
  Add(path, std::move(item));
}

void KzCustomMenu::Add(std::string_view path, std::unique_ptr<MenuItem> item) {
  const std::vector<std::string_view> names = SplitPath(path);
  MenuItem* parent = root_.get();
  for (size_t i = 0; i < names.size(); ++i) {
    MenuItem* child = parent->FindChild(names[i]);
    if (!child) {
      const bool isLast = i + 1 == names.size();
      // Only the last name takes the item; folders missing on the way are made empty. If the whole
      // path exists already, the item is dropped.
      auto added = isLast ? std::move(item) : std::make_unique<MenuItem>();
      added->name = names[i];
      added->parent = parent;
      // A button that gets a child becomes a folder, because Links and clicks tell folders by the
      // missing action.
      parent->activate = nullptr;
      child = parent->children.emplace_back(std::move(added)).get();
    }
    parent = child;
  }
}

void KzCustomMenu::Remove(std::string_view path) {
  MenuItem* item = root_.get();
  for (const std::string_view name : SplitPath(path)) {
    item = item->FindChild(name);
    if (!item) return;
  }
  if (item == root_.get()) return;
  // Climbs as long as the removal leaves an empty folder below the root: if "hack/time/Add" is the
  // only entry, "time" and "hack" go with it.
  do {
    MenuItem* const parent = item->parent;
    // The open folder may be the item or lie anywhere below it. It moves to the parent before the
    // erase destroys them, or current_ would dangle.
    for (const MenuItem* open = current_; open; open = open->parent) {
      if (open == item) current_ = parent;
    }
    std::erase_if(parent->children, [item](const auto& child) { return child.get() == item; });
    item = parent;
  } while (item->parent && item->children.empty());
}

bool KzCustomMenu::Activate(std::string_view path) {
  const MenuItem* item = root_.get();
  for (const std::string_view name : SplitPath(path)) {
    // If "gfx/Debug Cam" is a button, "gfx/Debug Cam/on" runs it; an unknown name in a folder that
    // has entries fails.
    const MenuItem* child = item->FindChild(name);
    // What would be below an action stands for the action.
    if (!child && (item == root_.get() || !item->children.empty())) return false;
    if (!child) break;
    item = child;
  }
  if (item == root_.get()) return false;
  // A folder has nothing to run, yet counts as found.
  if (const auto activate = item->activate) activate();  // it may remove its own item
  return true;
}

std::vector<KzCustomMenu::Link> KzCustomMenu::Links() const {
  using enum Link::Visual;
  std::vector<Link> links;
  if (current_->parent) links.push_back({"<<", kParentFolder});
  for (const auto& child : current_->children) {
    const bool isFolder = !child->activate;
    const bool isToggle = child->type == MenuItem::Type::kToggle;
    links.push_back({.text = child->LinkName(),
                     .visual = isFolder   ? kFolder
                               : isToggle ? kToggle
                                          : kButton,
                     .isOn = isToggle && child->isOn(),
                     .value = child->value ? "> " + child->value() : ""});
  }
  return links;
}

void KzCustomMenu::OnCurrentLinkClicked(int32_t index) {
  // Below the root "<<" takes index 0: index 2 is the second child, and 0 becomes -1, which leads
  // to the parent as any index out of range does.
  if (current_->parent) --index;
  if (index < 0 || index >= static_cast<int32_t>(current_->children.size())) {
    current_ = current_->parent ? current_->parent : root_.get();
    return;
  }
  MenuItem& child = *current_->children[index];
  if (const auto activate = child.activate) {
    activate();  // it may remove its own item, or this folder
  } else {
    current_ = &child;
  }
}

}  // namespace vorn

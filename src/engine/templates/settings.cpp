/*
 * Finds settings and actions by name and copies declared values from one object to another,
 * working on what an object's Declare reports to a Settings.
 */
#include "engine/templates/settings.h"

#include "foundation/collections/lists.h"
#include "system/logging/call_stack.h"

namespace vorn {

std::string PlainNameOf(const std::type_info& type) {
  const std::string name = Demangled(type.name());
  // Searching back from the first '<' ignores colons in template arguments: "a::B<c::D>" gives
  // "B<c::D>".
  const size_t colon = name.rfind(':', name.find('<'));
  return colon == name.npos ? name : name.substr(colon + 1);
}

const Setting* Settings::Find(std::string_view name) const {
  return vorn::Find(all_, [&](const Setting& setting) { return setting.name == name; });
}

Settings::Call Settings::FindAction(Declared& declared, std::string_view name) {
  Settings settings;
  settings.wantedAction_ = name;
  declared.Declare(settings);
  return std::move(settings.action_);
}

void Settings::Copy(const Settings& from, const Settings& to, const Twins& twins) {
  // Values pair up by index, so both sides must declare the same settings in the same order.
  for (size_t i = 0; i < from.all_.size(); ++i) {
    from.all_[i].kind->copy(to.all_.at(i).value, from.all_[i].value, twins);
  }
}

}  // namespace vorn

/*
 * Keeps a table from names to component classes, which the constants made by the registration
 * macros fill as they are constructed and which Find and All then read.
 */
#include "engine/templates/component_class.h"

#include <map>
#include <set>
#include <stdexcept>
#include <string>

namespace vorn {
namespace {

// Built at the first call, as registrations in other source files run in no fixed order.
std::map<std::string_view, const ComponentClass*>& RegisteredClasses() {
  static std::map<std::string_view, const ComponentClass*> classes;
  return classes;
}

}  // namespace

ComponentClass::ComponentClass(std::string_view className, std::string_view elementName,
                               Component::Maker maker, bool (*isOfClass)(const Component&))
    : make(maker), includes(isOfClass) {
  for (const std::string_view name : {className, elementName}) {
    // An empty element name, as from REGISTER_COMPONENT, is skipped. The keys are views, so the
    // names must outlive the table; the macros pass literals.
    if (!name.empty() && !RegisteredClasses().emplace(name, this).second) {
      throw std::logic_error("Two components are registered as " + std::string(name));
    }
  }
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
  const auto found = RegisteredClasses().find(name);
  return found == RegisteredClasses().end() ? nullptr : found->second;
}

std::vector<const ComponentClass*> ComponentClass::All() {
  std::set<const ComponentClass*> classes;  // an element has two names
  for (const auto& [name, each] : RegisteredClasses()) classes.insert(each);
  return {classes.begin(), classes.end()};
}

}  // namespace vorn

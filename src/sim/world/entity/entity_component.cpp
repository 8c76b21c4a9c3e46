/*
 * Binds a component to its entity, starts tasks on its behalf and writes it as text. SetParent
 * stores the pointer that StartTask relies on, while WriteText also copes with a component that
 * has none.
 */
#include "sim/world/entity/entity_component.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <typeinfo>

#include "config/operations/entity_levels.h"
#include "sim/world/tile_task.h"

namespace vorn {

void EntityComponent::SetParent(TileEntity& parent) {
  // Joining the same entity again is allowed; a different one throws.
  if (entity_ && entity_ != &parent) {
    CharArray text;
    WriteText(text.Write("Component already has parent. "), *this);
    throw std::logic_error(text.ToString());
  }
  entity_ = &parent;
}

TileTask& EntityComponent::StartTask(TickRoutine routine) const {
  return entity_->StartTask(std::move(routine), *this);
}

void WriteText(CharArray& out, const EntityComponent& component) {
  if (!component.HasEntity()) {
    out.Write("NULL");
    return;
  }
  // __cxa_demangle allocates its result with malloc, so it must be released with free, not delete.
  const std::unique_ptr<char, decltype(&std::free)> type(
      abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, nullptr), std::free);
  const TileEntity& entity = component.Entity();
  out.Write('[').Write(type.get()).Write(' ').Write(GetId(&entity.Template()));
  out.Write(':').WriteRaw(entity.Id()).Write("] ");
}

}  // namespace vorn

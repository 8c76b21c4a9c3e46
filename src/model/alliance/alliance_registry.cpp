/*
 * Finds alliances by id or makes them, in a map that leaves each where it is, so that references
 * to them last.
 */
#include "model/alliance/alliance_registry.h"

namespace vorn {

Alliance* AllianceRegistry::Get(std::string_view id) {
  const auto found = alliances_.find(id);
  return found == alliances_.end() ? nullptr : &found->second;
}

Alliance& AllianceRegistry::GetOrCreate(const std::string& id, const std::string& name) {
  // Builds an Alliance only for a new id.
  return alliances_.try_emplace(id, context_, id, name).first->second;
}

Alliance& AllianceRegistry::PopulateFromTO(const model::AllianceTO& to) {
  Alliance& alliance = GetOrCreate(to.id, to.name);
  alliance.PopulateFromTO(to);
  return alliance;
}

}  // namespace vorn

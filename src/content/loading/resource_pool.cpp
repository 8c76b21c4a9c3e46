#include "content/loading/resource_pool.h"

#include <fmt/format.h>

#include "engine/scene/scene.h"
#include "engine/templates/setting_kinds.h"
#include "foundation/logging/logger.h"

namespace vorn {

Asset* ResourcePool::FindRetained(std::string_view id) const {
  const auto found = retainsById_.find(id);
  return found == retainsById_.end() ? nullptr : found->second.Get();
}

void ResourcePool::Retain(std::string id, Asset* resource) {
  if (!resource) return;
  const auto [record, isNew] = retainsByResource_.try_emplace(resource, RetainedResource{id});
  if (!isNew) {
    ++record->second.count;
    return;
  }
  // Nobody can release what has gone with its bundle.
  Handle<Asset>& newest = retainsById_[id];
  if (!newest) retainsByResource_.erase(newest);
  newest = resource;
  Logger::InfoCh(LogChannels::Resource, "Pooled ", resource->Name(), "(", id, ")");
}

Asset& ResourcePool::Retain(std::string id, std::unique_ptr<Asset> made) {
  Asset& resource = *made;
  Retain(std::move(id), &resource);
  retainsByResource_.at(&resource).owned = std::move(made);
  return resource;
}

void ResourcePool::Release(Asset* resource) {
  const auto found = retainsByResource_.find(resource);
  if (found == retainsByResource_.end()) return;
  RetainedResource& record = found->second;
  if (--record.count > 0) return;
  if (FindRetained(record.id) == resource) retainsById_.erase(record.id);
  Logger::InfoCh(LogChannels::Resource, "Released from pool ", resource->Name(), "(", record.id,
                 ").");
  if (record.owned) Scene::Current().Retire(std::move(record.owned));
  retainsByResource_.erase(found);
}

bool ResourcePool::Owns(Asset* resource) const {
  const auto found = retainsByResource_.find(resource);
  return found != retainsByResource_.end() && found->second.owned;
}

std::string ResourcePool::GetDebugReportString() const {
  std::string report = "Resource pool report:\n";
  for (const auto& [handle, record] : retainsByResource_) {
    const Asset* resource = handle;
    report += fmt::format("Res: {} ({}), count: {} name:{}\n", record.id,
                          resource ? PlainNameOf(typeid(*resource)) : "NULL", record.count,
                          resource ? resource->Name() : "");
  }
  return report + fmt::format("Total resources: {}", Count());
}

}  // namespace vorn

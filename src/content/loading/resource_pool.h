// Counts who uses a texture that was made at run time, so that all share it and the last one ends
// it. An asset that belongs to a source can be counted too, but never ends here.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

namespace vorn {

class ResourcePool : public Tracked {
 public:
  Asset* FindRetained(std::string_view id) const;  // the newest of that id; adds no reference

  // Each adds one reference. What is retained already keeps its first id.
  void Retain(std::string id, Asset* resource);
  Asset& Retain(std::string id, std::unique_ptr<Asset> made);  // it is the pool's from now on

  // With the last reference, what is the pool's ends with the frame. What isn't retained is left
  // alone, so the result of any load may be released.
  void Release(Asset* resource);

  bool Owns(Asset* resource) const;
  size_t Count() const { return retainsByResource_.size(); }
  std::string GetDebugReportString() const;

 private:
  struct RetainedResource {
    std::string id;
    int32_t count = 1;
    std::unique_ptr<Asset> owned;
  };

  std::map<std::string, Handle<Asset>, std::less<>> retainsById_;
  std::map<Handle<Asset>, RetainedResource> retainsByResource_;
};

}  // namespace vorn

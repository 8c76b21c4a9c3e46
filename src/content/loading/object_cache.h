// Remembers what loads have given and how long they took, without keeping anything alive.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

namespace vorn {

class HashedObjectCache {
 public:
  Asset* Get(std::string_view id);  // null if there is none, or if it was destroyed
  void Set(std::string id, Asset* asset, float costSeconds);
  void Clean() { entries_.clear(); }  // the figures stay

  // ---- What it is worth ----
  int32_t HitCount() const { return hitCount_; }
  float EstimatedSaving() const { return totalEstimatedSaved_; }  // [s] the costs of the hits
  float EstimatedCost() const { return totalEstimatedCost_; }     // [s] spent in Get

 private:
  struct Entry {
    Handle<Asset> asset;
    float costSeconds;
  };

  std::map<std::string, Entry, std::less<>> entries_;
  int32_t hitCount_ = 0;
  float totalEstimatedSaved_ = 0;
  float totalEstimatedCost_ = 0;
};

}  // namespace vorn

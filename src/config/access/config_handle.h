// Holds one config database for the client: loads it when it is first asked for, takes newer ones
// from the servers, keeps the latest in a cache file and announces every change. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "system/files/folder.h"

namespace vorn {

class GameData;

// Where the databases come from.
struct ConfigFolders {
  Folder cache;
  Folder packaged;
};

struct ConfigSource {
  std::string_view name;      // also of the cache file, with ".bytes"
  std::string_view resource;  // the packaged copy
  uint32_t cmsType;           // the ReqGetCMS::CMSType to request it by
  bool cached = true;
};

// A handle for whoever doesn't need to know the database, such as the downloader.
class ConfigHandleBase {
 public:
  virtual ~ConfigHandleBase() = default;

  std::string_view Name() const { return source_.name; }
  uint32_t CMSType() const { return source_.cmsType; }

  virtual bool HasData() const = 0;          // never loads
  virtual const std::string& Version() = 0;  // loads when needed

  // Throws veskel::WireError for damaged or cut-off data, and then changes nothing.
  virtual void SetAndSave(std::string_view bytes) = 0;

  void DeleteCached();

  // Raised with every new database, and when Data() or Version() first loads what was there.
  Event<> configChanged;

 protected:
  ConfigHandleBase(const ConfigFolders& folders, const ConfigSource& source)
      : folders_(folders), source_(source) {}

  std::string CacheFile() const { return std::string(source_.name) + ".bytes"; }
  void SaveCache(std::string_view bytes);

  ConfigFolders folders_;
  ConfigSource source_;
};

template <class T>
class ConfigHandle : public ConfigHandleBase {
 public:
  using Record = std::conditional_t<std::is_same_v<T, GameData>, config::GameConfig, T>;

  // `game` is the handle of the game config if this database refers to it.
  ConfigHandle(const ConfigFolders& folders, const ConfigSource& source,
               ConfigHandle<GameData>* game = nullptr);
  ~ConfigHandle() override;

  // From the cache file, else the packaged copy, else empty.
  const T& Data() {
    if (!data_) Use(Load());
    return *data_;
  }
  const T& BakedConfig();  // the packaged copy, else empty

  bool HasData() const override { return data_ != nullptr; }
  const std::string& Version() override;

  void Set(Record config);
  void SetAndSave(Record config);
  void SetAndSave(std::string_view bytes) override;

  // Forgets the database, without an announcement; the next use loads it again.
  void Reset() { data_ = nullptr; }

 private:
  const T* Load();
  const T* LoadFrom(const Folder& folder, std::string_view file);
  const T* Keep(Record config);
  void Use(const T* data);

  ConfigHandle<GameData>* game_;
  Subscription onGameConfigChanged_;

  const T* data_ = nullptr;
  const T* baked_ = nullptr;
  // Every database so far. Profiles, open screens and running worlds point into replaced ones, and
  // a client replaces its config only a handful of times in its life.
  std::vector<std::unique_ptr<const T>> databases_;
};

}  // namespace vorn

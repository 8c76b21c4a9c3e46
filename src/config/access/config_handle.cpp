/*
 * Loads, replaces and saves the databases behind the config handles. Data comes from the cache,
 * else from the package, else from an empty record. Each version passes through Keep, which
 * prepares it and stores it in databases_, while data_ and baked_ only point into that store. A
 * change of the game config makes dependent handles link their data anew.
 */
#include "config/access/config_handle.h"

#include "config/complete_record.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "records/config/bundles.h"
#include "records/config/lang.h"
#include "records/config/live.h"
#include "records/config/news.h"

namespace vorn {
namespace {

// Makes a database ready for use: indexed, its references resolved.
std::unique_ptr<const GameData> Prepare(config::GameConfig config, ConfigHandle<GameData>*) {
  return std::make_unique<GameData>(std::move(config));
}

// The data goes to the heap before it is registered and linked, so its address stays the same when
// the pointer is handed on. With a game handle, references can lead into the game config; without
// one, only into this database.
template <class T>
std::unique_ptr<const T> Prepare(T config, ConfigHandle<GameData>* game) {
  auto data = std::make_unique<T>(std::move(config));
  veskel::VeskelRoot root = game ? game->Data().Root() : veskel::VeskelRoot();
  root.Register(*data);
  veskel::Link(*data, root);
  return data;
}

}  // namespace

void ConfigHandleBase::DeleteCached() {
  try {
    folders_.cache.Delete(CacheFile());
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Config, "DeleteCache error:", error);
  }
}

// A failed write is only logged: the new data stays in use for this run, but the next one won't
// find it in the cache.
void ConfigHandleBase::SaveCache(std::string_view bytes) {
  if (!source_.cached) return;
  try {
    folders_.cache.Write(CacheFile(), bytes);
  } catch (const std::exception& error) {
    const std::string path = folders_.cache.PathOf(CacheFile());
    Logger::WarnCh(LogChannels::Config, "Error saving to " + path + "\n" + error.what());
  }
}

template <class T>
ConfigHandle<T>::ConfigHandle(const ConfigFolders& folders, const ConfigSource& source,
                              ConfigHandle<GameData>* game)
    : ConfigHandleBase(folders, source), game_(game) {
  if (!game_) return;
  // The references of this database lead into the game config. Whoever holds records of the copy so
  // far may go on reading them.
  onGameConfigChanged_ = game_->configChanged.Subscribe([this] {
    // The packaged copy is linked again at its next use, the current data at once. If nothing is
    // loaded yet, there is nothing to redo.
    baked_ = nullptr;
    if (data_) Set(Record(*data_));
  });
}

template <class T>
ConfigHandle<T>::~ConfigHandle() = default;

template <class T>
const T& ConfigHandle<T>::BakedConfig() {
  if (!baked_) baked_ = LoadFrom(folders_.packaged, source_.resource);
  // An empty record as the last resort, so the reference is valid even without a readable file. It
  // is kept, and the file isn't tried again until baked_ is reset.
  if (!baked_) baked_ = Keep(Record());
  return *baked_;
}

template <class T>
const std::string& ConfigHandle<T>::Version() {
  return Data().version;
}

template <class T>
void ConfigHandle<T>::Set(Record config) {
  Use(Keep(std::move(config)));
}

template <class T>
void ConfigHandle<T>::SetAndSave(Record config) {
  // Serialised first, because Set takes the record away.
  const std::string bytes = veskel::ToBytes(config);
  Set(std::move(config));
  SaveCache(bytes);
}

template <class T>
void ConfigHandle<T>::SetAndSave(std::string_view bytes) {
  // Parsing comes before saving: if it throws, neither the data in use nor the cache changes.
  Set(CompleteFromBytes<Record>(bytes));
  SaveCache(bytes);
}

template <class T>
const T* ConfigHandle<T>::Load() {
  const T* cached = source_.cached ? LoadFrom(folders_.cache, CacheFile()) : nullptr;
  return cached ? cached : &BakedConfig();
}

// A missing or empty file gives null silently, a broken one with a warning. Keep runs inside the
// try, so a failure in preparing counts as a broken file too.
template <class T>
const T* ConfigHandle<T>::LoadFrom(const Folder& folder, std::string_view file) {
  try {
    const auto bytes = folder.Read(file);
    if (bytes && !bytes->empty()) return Keep(CompleteFromBytes<Record>(*bytes));
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Config, "Failed to load", folder.PathOf(file).string(), error);
  }
  return nullptr;
}

// Adds and never removes, so pointers and references to earlier versions stay valid as long as the
// handle lives.
template <class T>
const T* ConfigHandle<T>::Keep(Record config) {
  databases_.push_back(Prepare(std::move(config), game_));
  return databases_.back().get();
}

template <class T>
void ConfigHandle<T>::Use(const T* data) {
  // Set before the event, so that subscribers who ask for the data get the new one.
  data_ = data;
  configChanged.Raise();
}

// The member templates are defined in this file, so a further database type needs its line here to
// link.
template class ConfigHandle<GameData>;
template class ConfigHandle<langconfig::LangConfig>;
template class ConfigHandle<liveconfig::LiveConfig>;
template class ConfigHandle<newsconfig::NewsConfig>;
template class ConfigHandle<assetbundlesconfig::AssetBundlesConfig>;

}  // namespace vorn

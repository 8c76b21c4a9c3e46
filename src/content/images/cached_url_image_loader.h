// The scene's service that downloads pictures by their web address, one at a time, and keeps them
// on the device for good. Until start-up has called Connect, every download fails.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "content/loading/retained.h"
#include "content/loading/turns.h"
#include "system/files/folder.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class ClientProcess;

class CachedURLImageLoader {
 public:
  using OnLoaded = std::function<void(const std::string& url)>;

  CachedURLImageLoader();
  void Connect(ClientProcess& process);  // which outlives the scene

  bool IsLoaded(std::string_view url) const;
  // `onLoaded` is called at once if the picture is there, and never if its download fails.
  void Load(std::string url, OnLoaded onLoaded = {});
  FrameRoutine LoadTask(std::string url);  // ends after a failure too

  // Downloads it if need be, lets a worker decode it, and shares it through the loader's pool.
  // `texture` stays empty after a failure. `forceLoad` makes a new one whatever the pool has.
  FrameRoutine LoadTexture(std::string url, bool forceLoad, Retained& texture);
  // A new one, decoded at once. Null if the picture isn't there or (logged) can't be read.
  std::unique_ptr<Texture> GetTexture(const std::string& url) const;

  void DeleteAllCachedImages();  // nobody needs it yet

  // The last 128 of its letters, digits, underscores, dots and hyphens; similar ones share a file.
  static std::string GetFileName(std::string_view url);

 private:
  struct Queued {
    std::string url;
    OnLoaded onLoaded;
  };

  std::weak_ptr<const Queued> Enqueue(Queued item);  // it expires when it is done
  FrameRoutine WorkOffQueue();
  FrameRoutine Download(std::string url);
  std::function<Image()> ReadingOf(std::string_view url) const;

  ClientProcess* process_ = nullptr;
  std::optional<Folder> folder_;
  std::deque<std::shared_ptr<const Queued>> queue_;  // the first is under way
  std::set<std::string> refused_;  // came and couldn't be kept; not fetched again by this program
  Turns decoding_;                 // by address
  RoutineHandle working_;
  RoutineOwner routines_;
};

}  // namespace vorn

// What the client runs on. A program makes it first, ends it last, and hands its parts to whoever
// needs them.
#pragma once

#include <filesystem>
#include <utility>

#include "engine/files/folder.h"
#include "engine/files/preferences.h"
#include "engine/threads/thread_pool.h"
#include "engine/time/frame_clock.h"

namespace vorn {

struct Engine {
  Engine(std::filesystem::path dataPath, std::filesystem::path resourcePath)
      : persistentData(std::move(dataPath)), packagedResources(std::move(resourcePath)) {}

  Folder persistentData;
  const Folder packagedResources;
  Preferences preferences{persistentData};
  FrameClock clock;
  ThreadPool threadPool;
};

}  // namespace vorn

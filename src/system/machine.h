// What the client runs on. A program makes it first, ends it last, and hands its parts to whoever
// needs them.
#pragma once

#include <filesystem>
#include <utility>

#include "system/files/folder.h"
#include "system/files/preferences.h"
#include "system/routines/routine_scheduler.h"
#include "system/threads/thread_pool.h"
#include "system/time/frame_clock.h"

namespace vorn {

struct Machine {
  Machine(std::filesystem::path dataPath, std::filesystem::path resourcePath,
          FrameClock::Now now = std::chrono::steady_clock::now)
      : persistentData(std::move(dataPath)),
        packagedResources(std::move(resourcePath)),
        clock(std::move(now)) {}

  Folder persistentData;
  const Folder packagedResources;
  Preferences preferences{persistentData};
  // By what the player is known: which server he is on, and how the device logs in there.
  Preferences identity{persistentData, "Identity.json", preferences};
  FrameClock clock;
  RoutineScheduler routines{clock};
  ThreadPool threadPool;
  // They mostly wait, on any machine. What is fetched in the background comes one by one, so that
  // whoever needs a file at once finds a free thread.
  ThreadPool downloads{8};
};

}  // namespace vorn

/*
 * Keeps one key per story in the device's settings, apart for each player, to tell which stories
 * have been seen.
 */
#include "screens/together/news/seen_stories.h"

#include "config/settings/device_settings.h"
#include "records/config/news.h"

namespace vorn {
namespace {

std::string KeyOf(const newsconfig::NewsFeedStory& story) {
  return "SeenStory-" + story.id;
}

}  // namespace

bool WasStorySeen(const DeviceSettings& settings, const newsconfig::NewsFeedStory& story,
                  const std::string& clide) {
  const ScopedPrefs& prefs = settings.environmentPrefs;
  // Either mark is enough: the one outside any player's scope or the player's own.
  return prefs.HasKey(KeyOf(story)) || prefs.Of(clide).HasKey(KeyOf(story));
}

void MarkStorySeen(DeviceSettings& settings, const newsconfig::NewsFeedStory& story,
                   const std::string& clide) {
  // Only the key's presence is tested, not its value.
  settings.environmentPrefs.Of(clide).Set(KeyOf(story), 1);
  settings.Save();
}

}  // namespace vorn

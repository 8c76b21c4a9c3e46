// Which stories of the news config the player sees.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

using NewsStories = std::vector<const newsconfig::NewsFeedStory*>;

// Whatever its state; null if there is none of that id.
const newsconfig::NewsFeedStory* FindStory(const newsconfig::NewsConfig& news, std::string_view id);

// The variant of a story that is shown. A story without one is logged, and null given.
const newsconfig::NewsFeedStoryItem* GetItem(const newsconfig::NewsFeedStory& story);

// Those on show at that time of the server [ms], in the order of the config. All have an item.
NewsStories GetStories(const newsconfig::NewsConfig& news, int64_t now);

// The following choose from what GetStories gave.

// For the button that opens the news: the pinned ones; without any, the first with a small image.
NewsStories GetPinnedStories(const NewsStories& stories);
// The first of these, or null.
const newsconfig::NewsFeedStory* GetFirstStory(const NewsStories& stories);

}  // namespace vorn

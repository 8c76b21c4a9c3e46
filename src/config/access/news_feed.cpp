/*
 * Chooses the news stories to show and the ones for the button. GetStories() filters the config by
 * status, time and an enabled item. GetPinnedStories() and GetFirstStory() build on its result and
 * rely on each story having an item. The lists hold pointers into the news config, which must
 * outlive them.
 */
#include "config/access/news_feed.h"

#include <algorithm>

#include "foundation/logging/logger.h"
#include "records/config/news.h"

namespace vorn {

using newsconfig::NewsFeedStory;
using newsconfig::NewsFeedStoryItem;
using newsconfig::NewsFeedStoryStatus;

const NewsFeedStory* FindStory(const newsconfig::NewsConfig& news, std::string_view id) {
  const auto found = std::ranges::find(news.stories, id, &NewsFeedStory::id);
  return found == news.stories.end() ? nullptr : &*found;
}

const NewsFeedStoryItem* GetItem(const NewsFeedStory& story) {
  for (const NewsFeedStoryItem& item : story.items) {
    // The first enabled item wins, so their order in the config matters.
    if (item.enabled) return &item;
  }
  Logger::WarnCh(LogChannels::Newsfeed, "Missing story item for", story.id);
  return nullptr;
}

NewsStories GetStories(const newsconfig::NewsConfig& news, int64_t now) {
  NewsStories stories;
  for (const NewsFeedStory& story : news.stories) {
    const bool published =
        story.status == NewsFeedStoryStatus::Preview || story.status == NewsFeedStoryStatus::Live;
    // Zero leaves that end open. With a start of 1000 and an end of 2000, a story shows at 1000
    // but no longer at 2000.
    const bool onTime = (story.startTime == 0 || story.startTime <= now) &&
                        (story.endTime == 0 || now < story.endTime);
    // GetItem() comes last because it logs a warning, which stories not on show shouldn't cause.
    if (published && onTime && GetItem(story)) stories.push_back(&story);
  }
  return stories;
}

NewsStories GetPinnedStories(const NewsStories& stories) {
  NewsStories pinned;
  std::copy_if(stories.begin(), stories.end(), std::back_inserter(pinned),
               [](const NewsFeedStory* story) { return story->pinned; });
  if (!pinned.empty()) return pinned;

  const auto withImage = std::find_if(stories.begin(), stories.end(), [](const auto* story) {
    // Dereferenced unchecked, so a list not filtered by GetStories() could crash here.
    return !GetItem(*story)->thumbnailImageUrl.empty();
  });
  if (withImage != stories.end()) pinned.push_back(*withImage);
  return pinned;
}

const NewsFeedStory* GetFirstStory(const NewsStories& stories) {
  const NewsStories pinned = GetPinnedStories(stories);
  return pinned.empty() ? nullptr : pinned.front();
}

}  // namespace vorn

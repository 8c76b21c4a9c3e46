#include "config/access/news_feed.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "records/config/news.h"

namespace vorn {
namespace {

using newsconfig::NewsConfig;
using newsconfig::NewsFeedStory;
using newsconfig::NewsFeedStoryStatus;

NewsFeedStory& AddStory(NewsConfig& news, std::string id, bool pinned = false,
                        std::string image = {}) {
  NewsFeedStory& story = news.stories.emplace_back();
  story.id = std::move(id);
  story.status = NewsFeedStoryStatus::Live;
  story.pinned = pinned;
  story.items.emplace_back();  // not enabled
  auto& item = story.items.emplace_back();
  item.enabled = true;
  item.thumbnailImageUrl = std::move(image);
  return story;
}

std::string IdsOf(const NewsStories& stories) {
  std::string ids;
  for (const NewsFeedStory* story : stories) ids += story->id + " ";
  return ids;
}

TEST(NewsFeed, ShowsStoriesInTheirTime) {
  NewsConfig news;
  AddStory(news, "always").status = NewsFeedStoryStatus::Preview;
  AddStory(news, "starts").startTime = 1'000;
  AddStory(news, "later").startTime = 1'001;
  AddStory(news, "ends").endTime = 1'000;
  AddStory(news, "lasts").endTime = 1'001;
  AddStory(news, "draft").status = NewsFeedStoryStatus::Draft;
  AddStory(news, "blank").items.pop_back();
  const CapturedLog log;
  EXPECT_EQ(IdsOf(GetStories(news, 1'000)), "always starts lasts ");
  EXPECT_EQ(log.Lines(), std::vector<std::string>{"Warn newsfeed: Missing story item for blank"});
}

TEST(NewsFeed, PrefersPinnedStoriesToOnesWithAnImage) {
  NewsConfig news;
  AddStory(news, "plain");
  EXPECT_EQ(GetFirstStory(GetStories(news, 0)), nullptr);
  AddStory(news, "image", false, "a.png");
  AddStory(news, "other image", false, "b.png");
  EXPECT_EQ(IdsOf(GetPinnedStories(GetStories(news, 0))), "image ");
  AddStory(news, "pinned", true);
  AddStory(news, "also pinned", true);
  EXPECT_EQ(IdsOf(GetPinnedStories(GetStories(news, 0))), "pinned also pinned ");
  EXPECT_EQ(GetFirstStory(GetStories(news, 0))->id, "pinned");
}

}  // namespace
}  // namespace vorn

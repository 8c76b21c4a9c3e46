/*
 * Opens the news either as a carousel of all present stories or as a single alert. Both ways end
 * in ShowStory, which sets the arrows and the selected cell, builds the article from the story's
 * template and asks for its picture. Only the carousel goes through Setup, which fills the story
 * list and the index that the arrows step through. Pictures arrive later through callbacks, so
 * these check that the dialog still exists and still wants them.
 */
#include "screens/together/news/news_feed.h"

#include <algorithm>
#include <utility>

#include "config/access/config.h"
#include "config/game_data.h"
#include "content/images/cached_url_image_loader.h"
#include "content/loading/load_into.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "foundation/logging/logger.h"
#include "records/config/news.h"
#include "records/config/ui.h"
#include "screens/together/news/story_views.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

using newsconfig::NewsFeedStory;
using newsconfig::NewsFeedStoryItem;

namespace {

constexpr float kPictureFadeSeconds = 1;

NewsStories GetPresentStories() {
  return GetStories(Config::NewsConfig(), Online().NowMs());
}

}  // namespace

// A given story may be missing from the present ones and is still shown, but if there are no
// present stories at all, nothing opens. The result is also null if the dialog itself can't be
// loaded.
NewsFeed* NewsFeed::ShowNewsFeed(const NewsFeedStory* storyToShow) {
  NewsStories stories = GetPresentStories();
  if (!storyToShow) storyToShow = GetFirstStory(stories);
  if (stories.empty() || !storyToShow) return nullptr;
  NewsFeed* feed = ShowDialog();
  if (feed) feed->Setup(std::move(stories), *storyToShow);
  return feed;
}

NewsFeed* NewsFeed::ShowDialog() {
  return RootUI::LoadShowDialog<NewsFeed>(&config::UIConfig::newsFeedPrefab);
}

// Skips Setup, so the story list stays empty and the index stays -1. ShowStory then hides both
// arrows along with the carousel bar.
FrameRoutine NewsFeed::ShowAlertTask(const NewsFeedStory& story, std::function<void()> onClosed) {
  const NewsFeedStoryItem* item = GetItem(story);
  if (!item) co_return;
  // Awaited before the dialog opens, so that the alert doesn't come up ahead of its picture.
  co_await Service<CachedURLImageLoader>().LoadTask(item->storyImageUrl);
  // A handle and not a pointer, since the dialog may be destroyed between two frames of the wait
  // below. The loop ends in that case too.
  const Handle<NewsFeed> feed = ShowDialog();
  if (!feed) co_return;
  feed->ShowStory(story, /*alert=*/true);
  if (onClosed) feed->closed.Add(Session::Instance(), std::move(onClosed));
  while (feed && !feed->IsClosed()) co_await NextFrame();
}

FrameRoutine NewsFeed::Prepare() {
  const NewsStories stories = GetPresentStories();
  const NewsFeedStory* first = GetFirstStory(stories);
  for (const NewsFeedStory* story : stories) {
    const NewsFeedStoryItem& item = *GetItem(*story);
    Logger::InfoCh(LogChannels::Newsfeed, "Preparing story", story->id);
    co_await Service<CachedURLImageLoader>().LoadTask(item.thumbnailImageUrl);
    // The large picture is fetched only for the story that the feed opens with by default. The
    // others fetch theirs when they are chosen.
    if (story == first) co_await Service<CachedURLImageLoader>().LoadTask(item.storyImageUrl);
  }
}

void NewsFeed::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("carouselBar", carouselBar_);
  settings.Require("itemGrid", itemGrid_);
  settings.Require("article", article_);
  settings.Require("previous", previous_);
  settings.Require("next", next_);
  // FadeTo relies on this order: 0 is the lower picture and 1 the upper. Only the upper frame's
  // alpha is ever changed.
  settings.Require("lowerPicture", pictures_[0]);
  settings.Require("upperPicture", pictures_[1]);
  settings.Require("upperFrame", upperPicture_);
  settings.Action("OnPrevious", this, &NewsFeed::OnPrevious);
  settings.Action("OnNext", this, &NewsFeed::OnNext);
}

// ---- The carousel ----

void NewsFeed::Setup(NewsStories stories, const NewsFeedStory& first) {
  // Must come before the table is filled, because the cell callback reads the member list. The
  // index is still -1 at that point, so cells built right away start unselected, and ShowStory
  // marks the right one at the end.
  stories_ = std::move(stories);
  itemGrid_->Populate(stories_, [this](NewsFeedSelectorButton& cell, const NewsFeedStory* story) {
    const bool isShown = storyIndex_ >= 0 && stories_[storyIndex_] == story;
    cell.Setup(*story, isShown, [this, story] { SetStory(*story); });
  });
  // Compares addresses, not ids, so a copy of a story isn't found. The third of five stories gives
  // 2. One from outside gives -1, which hides "previous" and leaves "next" leading to story 0.
  const auto found = std::ranges::find(stories_, &first);
  storyIndex_ = found == stories_.end() ? -1 : static_cast<int32_t>(found - stories_.begin());
  if (storyIndex_ >= 0) itemGrid_->ScrollToIndex(storyIndex_, /*strength=*/0);
  ShowStory(first, /*alert=*/false);
}

void NewsFeed::SetStory(const NewsFeedStory& story) {
  // There is no check for a story that isn't found: callers must pass one out of stories_, as the
  // cells and Step do.
  storyIndex_ = static_cast<int32_t>(std::ranges::find(stories_, &story) - stories_.begin());
  itemGrid_->ScrollToIndex(storyIndex_);
  ShowStory(story, /*alert=*/false);
}

void NewsFeed::Step(int32_t by) {
  const int32_t index = storyIndex_ + by;
  // The ends don't wrap: with three stories, a step on from 2 gives 3 and is ignored.
  // std::cmp_less compares the signed index with the unsigned size without converting a negative
  // one into a huge number.
  if (index >= 0 && std::cmp_less(index, stories_.size())) SetStory(*stories_[index]);
}

// ---- A story ----

void NewsFeed::ShowStory(const NewsFeedStory& story, bool alert) {
  carouselBar_->SetActive(!alert);
  previous_->SetActive(storyIndex_ > 0);
  next_->SetActive(std::cmp_less(storyIndex_ + 1, stories_.size()));
  for (auto* cell : itemGrid_->Cells<NewsFeedSelectorButton>()) cell->ShowSelected(story.id);
  ShowArticle(story);
  if (const NewsFeedStoryItem* item = GetItem(story)) ShowPicture(item->storyImageUrl);
}

void NewsFeed::ShowArticle(const NewsFeedStory& story) {
  // Done before the template is looked up, so a story with an unknown template shows no article
  // instead of the previous story's.
  SceneObjectUtils::DestroyChildren(article_, /*removeFromParent=*/true);
  const config::NewsFeedTemplate* look = Data().GetNewsFeedTemplateById(story.template_);
  if (!look) {
    return Logger::WarnCh(LogChannels::Newsfeed,
                          "Story has no recognised template: \"" + story.template_ + '"');
  }
  if (auto* article = LoadUITemplateInto<NewsFeedArticle>(*article_, look->feedPrefab())) {
    article->Setup(story);
  }
}

// What was shown before stays until the new one is there, and for good if that can't be had.
void NewsFeed::ShowPicture(const std::string& url) {
  // Set before loading starts, since the callback compares against it. If the player goes from A
  // to B and A's picture arrives last, it no longer matches and is dropped.
  wantedPicture_ = url;
  Service<CachedURLImageLoader>().Load(url, [self = Handle(this)](const std::string& loaded) {
    if (self && self->wantedPicture_ == loaded) self->FadeTo(loaded);
  });
}

void NewsFeed::FadeTo(const std::string& picture) {
  // Picks the picture that is not in view. The first goes to the lower one, the second to the
  // upper, which fades in, and the third to the lower again, while the upper fades out to uncover
  // it.
  const bool upper = hasPicture_ && !showsUpper_;
  // The flags change only here, once the picture is in place. Until then, another call picks the
  // same hidden picture again.
  const auto show = [self = Handle(this), upper] {
    if (!self) return;
    self->hasPicture_ = true;
    self->showsUpper_ = upper;
    TweenTo(*self->upperPicture_, &Widget::Alpha, &Widget::SetAlpha, upper ? 1 : 0,
            kPictureFadeSeconds)
        .InRealTime();
  };
  LoadUrlOrAssetIntoWithBounds(pictures_[upper ? 1 : 0], picture, {}, nullptr, /*forceLoad=*/false,
                               show);
}

REGISTER_COMPONENT(NewsFeed);

}  // namespace vorn

// The home HUD's way to the news, ui/together/news/hud_tile. It turns through the pinned stories,
// and pops up those that the player should see.

#include <algorithm>

#include "config/access/config.h"
#include "config/game_data.h"
#include "content/images/cached_url_image_loader.h"
#include "content/loading/load_into.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "foundation/collections/lists.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/news.h"
#include "records/config/ui.h"
#include "screens/together/news/news_feed.h"
#include "screens/together/news/seen_stories.h"
#include "session/session.h"

namespace vorn {

using newsconfig::NewsFeedStory;

class NewsFeedButtonContainer : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("newsFeedButton", newsFeedButton_);
    settings.Require("thumbnail", thumbnail_);
    settings.Add("soloStoryId", soloStoryId_);
    settings.Add("automaticallyShowPopupsOnLoad", automaticallyShowPopupsOnLoad_);
    settings.Add("popupRequirementId", popupRequirementId_);
    settings.Add("loadDelay", loadDelay_);
    settings.Add("secondsUntilNextSwitch", secondsUntilNextSwitch_);
    settings.Action("OnNewsFeedClicked", this, &NewsFeedButtonContainer::OnNewsFeedClicked);
  }

 private:
  void OnCreated() override {
    const float configured = Data().UIConfig().newsfeedHUDSwitchTimeInSeconds;
    if (configured > 0) secondsUntilNextSwitch_ = configured;
    // Whoever comes to meet it meanwhile is busy: the news can wait until he next comes home.
    const config::RequirementTemplate* needed = Data().GetRequirementById(popupRequirementId_);
    if (Session::HasProfile() && !Requirements::Eval(needed, {User()})) {
      automaticallyShowPopupsOnLoad_ = false;
    }
  }

  // Its routines end whenever the HUD is hidden.
  void OnEnabled() override {
    if (Session::HasProfile()) Start(SetUp());
  }

  FrameRoutine SetUp() {
    while (true) {
      newsFeedButton_->SetActive(false);
      co_await Seconds(loadDelay_);  // a frame at least: what hides the tile does so in its first
      const NewsStories pinned =
          GetPinnedStories(GetStories(Config::NewsConfig(), Online().NowMs()));
      if (pinned.empty()) co_return;
      co_await NewsFeed::Prepare();

      const NewsStories stories = WithSoloStory(pinned);
      const RoutineHandle turning = Start(TurnThrough(stories));
      if (automaticallyShowPopupsOnLoad_) co_await ShowPopups(stories);
      const int64_t end = GetFirstEnd(pinned);
      if (end == 0) co_return;
      co_await Seconds(static_cast<float>(end - Online().NowMs()) / 1000);
      turning.Stop();
    }
  }

  NewsStories WithSoloStory(NewsStories stories) const {
    const NewsFeedStory* solo = FindSoloStory();
    if (solo && !Contains(stories, solo)) stories.insert(stories.begin(), solo);
    return stories;
  }

  // Null without one.
  const NewsFeedStory* FindSoloStory() const {
    return soloStoryId_.empty() ? nullptr : FindStory(Config::NewsConfig(), soloStoryId_);
  }

  // 0 if none of them ends: then the list holds until the HUD is next shown.
  static int64_t GetFirstEnd(const NewsStories& stories) {
    int64_t first = 0;
    for (const NewsFeedStory* story : stories) {
      if (story->endTime != 0 && (first == 0 || story->endTime < first)) first = story->endTime;
    }
    return first;
  }

  FrameRoutine TurnThrough(NewsStories stories) {
    const auto solo = std::ranges::find(stories, FindSoloStory());
    for (size_t index = solo == stories.end() ? 0 : solo - stories.begin();;
         index = (index + 1) % stories.size()) {
      co_await ShowOnButton(*stories[index]);
      currentStory_ = stories[index];
      if (stories.size() == 1) co_return;
      co_await Seconds(secondsUntilNextSwitch_);
    }
  }

  FrameRoutine ShowOnButton(const NewsFeedStory& story) {
    CachedURLImageLoader& pictures = Service<CachedURLImageLoader>();
    const newsconfig::NewsFeedStoryItem* item = GetItem(story);
    const std::string url = item ? item->thumbnailImageUrl : "";
    co_await pictures.LoadTask(url);
    if (pictures.IsLoaded(url)) LoadUrlOrAssetIntoWithBounds(thumbnail_, url, {}, nullptr);
    newsFeedButton_->SetActive(true);
  }

  // An alert hides the HUD, which ends this routine: the next one follows when the HUD is back. Its
  // picture is awaited here, so that no second alert is on its way by then.
  FrameRoutine ShowPopups(const NewsStories& stories) {
    for (const NewsFeedStory* story : stories) {
      const newsconfig::NewsFeedStoryItem* item = GetItem(*story);
      if (!story->popup || !item) continue;
      if (WasStorySeen(Online().Settings(), *story, User().clide)) continue;
      co_await Service<CachedURLImageLoader>().LoadTask(item->storyImageUrl);
      const std::function<void()> mark = [story] {
        MarkStorySeen(Online().Settings(), *story, User().clide);
      };
      const RoutineHandle alert = Session::Instance().Start(NewsFeed::ShowAlertTask(*story, mark));
      while (alert.IsRunning()) co_await NextFrame();
    }
  }

  void OnNewsFeedClicked() {
    if (soloStoryId_.empty()) {
      NewsFeed::ShowNewsFeed(currentStory_);
    } else if (const NewsFeedStory* solo = FindSoloStory()) {
      Session::Instance().Start(NewsFeed::ShowAlertTask(*solo));
    }
  }

  Handle<SceneObject> newsFeedButton_;
  Handle<UIScalingSprite> thumbnail_;
  std::string soloStoryId_;  // goes first, and a tap opens only this one
  bool automaticallyShowPopupsOnLoad_ = true;
  std::string popupRequirementId_;  // a new player has enough to look at
  float loadDelay_ = 0, secondsUntilNextSwitch_ = 10;
  const NewsFeedStory* currentStory_ = nullptr;  // the one that it shows
};

REGISTER_COMPONENT(NewsFeedButtonContainer);

}  // namespace vorn

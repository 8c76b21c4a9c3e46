// The news, ui/together/news/feed: one story large, and the others below it to choose from. A story
// alone is an alert, which pops up by itself.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "config/access/news_feed.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVPooledUITable;
class UIScalingSprite;

class NewsFeed : public BaseDialog {
 public:
  // Begins with that story, or else with the first. Null if there is none to show.
  static NewsFeed* ShowNewsFeed(const newsconfig::NewsFeedStory* storyToShow = nullptr);

  // Both go on without a picture that can't be had. The first ends when the player has closed the
  // alert; the session runs it, since a HUD that is covered runs nothing. `onClosed` is only called
  // if the story was shown.
  static FrameRoutine ShowAlertTask(const newsconfig::NewsFeedStory& story,
                                    std::function<void()> onClosed = {});
  static FrameRoutine Prepare();  // the pictures that are seen first

  void Declare(Settings& settings) override;

 private:
  static NewsFeed* ShowDialog();
  void Setup(NewsStories stories, const newsconfig::NewsFeedStory& first);
  void SetStory(const newsconfig::NewsFeedStory& story);  // of the carousel
  void ShowStory(const newsconfig::NewsFeedStory& story, bool alert);
  void ShowArticle(const newsconfig::NewsFeedStory& story);
  void ShowPicture(const std::string& url);
  void FadeTo(const std::string& picture);
  void OnPrevious() { Step(-1); }
  void OnNext() { Step(1); }
  void Step(int32_t by);

  Handle<SceneObject> carouselBar_;
  Handle<QVPooledUITable> itemGrid_;
  Handle<SceneObject> article_;  // holds the story's own layout
  Handle<SceneObject> previous_, next_;
  // The pictures take turns: the upper one is faded in and out over the other.
  std::array<Handle<UIScalingSprite>, 2> pictures_;
  Handle<Widget> upperPicture_;
  bool hasPicture_ = false, showsUpper_ = false;
  std::string wantedPicture_;

  NewsStories stories_;
  int32_t storyIndex_ = -1;  // -1: the story isn't one of them
};

}  // namespace vorn

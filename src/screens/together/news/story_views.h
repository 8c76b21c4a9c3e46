// What a story shows of itself: its small picture in the carousel, and its text over the large one.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class Label;
class UIScalingSprite;
class Widget;

// ui/together/news/cell.
class NewsFeedSelectorButton : public Component {
 public:
  void Setup(const newsconfig::NewsFeedStory& story, bool selected, std::function<void()> onClick);
  void ShowSelected(std::string_view storyId);  // it grows if that is its own

  void Declare(Settings& settings) override;

 private:
  Handle<UIScalingSprite> image_;
  Handle<Label> label_;
  Handle<Widget> selectedHighlight_;
  Handle<ButtonSymbol> button_;
  std::string storyId_;
};

// The layout that the story's template names, such as ui/together/news/story.
class NewsFeedArticle : public Component {
 public:
  void Setup(const newsconfig::NewsFeedStory& story);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> header_, body_;
  Handle<ButtonSymbol> actionButton_;
};

}  // namespace vorn

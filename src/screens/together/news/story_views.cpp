/*
 * Fills the two views of a story: its cell in the carousel and the article over the large picture.
 * Texts come from the translation if the story's key has one, and otherwise from the story's item.
 * A cell can be set up again for another story, so it remembers the id of its current one and uses
 * that to reject late pictures and to know when it is selected.
 */
#include "screens/together/news/story_views.h"

#include <utility>

#include "config/access/news_feed.h"
#include "content/images/cached_url_image_loader.h"
#include "content/loading/load_into.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "records/config/news.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {

using newsconfig::NewsFeedStory;
using newsconfig::NewsFeedStoryItem;

namespace {

constexpr Vector3 kSelectedScale{1.05f, 1.05f, 1}, kUnselectedScale{1, 1, 1};

// In the player's language, or else as the story's item has it.
std::string TextOf(const std::string& key, const std::string& written) {
  return Lang::HasTran(key) ? Lang::Tran(key) : written;
}

std::string FactionId() {
  const config::FactionConfig* faction = User().Faction().Faction();
  return faction ? faction->id : "";
}

}  // namespace

// ---- In the carousel ----

void NewsFeedSelectorButton::Setup(const NewsFeedStory& story, bool selected,
                                   std::function<void()> onClick) {
  // Stored before the picture is asked for, because the callback below compares it with the id it
  // was created for. A picture for the cell's earlier story is thus ignored.
  storyId_ = story.id;
  const NewsFeedStoryItem* item = GetItem(story);
  // Clears the picture of the cell's last story, which would otherwise stay until the new one has
  // loaded, or for good if there is no item.
  image_->SetSprite({});
  const auto show = [self = Handle(this), id = story.id](const std::string& picture) {
    if (!self || self->storyId_ != id) return;
    LoadUrlOrAssetIntoWithBounds(self->image_, picture, {}, nullptr);
  };
  if (item) Service<CachedURLImageLoader>().Load(item->thumbnailImageUrl, show);
  PopulateUtil::Activate(label_, item ? TextOf(story.thumbnailText, item->thumbnailText) : "");
  // Set at once, without a tween: a cell being filled should appear in its final state.
  // ShowSelected animates later changes.
  Object().SetLocalScale(selected ? kSelectedScale : kUnselectedScale);
  selectedHighlight_->SetAlpha(selected ? 1 : 0);
  button_->ResetOnClick(*this, std::move(onClick));
}

// NewsFeed calls this on the table's cells at each change of story, so the cell that loses the
// selection shrinks from 1.05 back to 1 while the new one grows.
void NewsFeedSelectorButton::ShowSelected(std::string_view storyId) {
  constexpr float kSeconds = 0.125f;
  const bool selected = storyId == storyId_;
  TweenTo(Object(), &SceneObject::LocalScale, &SceneObject::SetLocalScale,
          selected ? kSelectedScale : kUnselectedScale, kSeconds)
      .InRealTime();
  TweenTo(*selectedHighlight_, &Widget::Alpha, &Widget::SetAlpha, selected ? 1 : 0, kSeconds)
      .InRealTime();
}

void NewsFeedSelectorButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("image", image_);
  settings.Require("label", label_);
  settings.Require("selectedHighlight", selectedHighlight_);
  settings.Require("button", button_);
}

REGISTER_COMPONENT(NewsFeedSelectorButton);

// ---- Over the large picture ----

void NewsFeedArticle::Setup(const NewsFeedStory& story) {
  // Stands in for a missing item, so that translated texts and the story's own actions still work
  // without one.
  static const NewsFeedStoryItem kNone;
  const NewsFeedStoryItem* found = GetItem(story);
  const NewsFeedStoryItem& item = found ? *found : kNone;
  PopulateUtil::Activate(header_, TextOf(story.headerText, item.headerText));
  // The standard replacements, which take the player's faction id, are made only in the item's
  // written text. A translated body is used as it is.
  PopulateUtil::Activate(
      body_, TextOf(story.bodyText, Lang::MakeStandardReplacements(item.bodyText, FactionId())));

  // The item's actions replace the story's and are not added to them.
  const auto& actions = item.ctaActions.empty() ? story.ctaActions : item.ctaActions;
  actionButton_->Object().SetActive(!actions.empty());
  if (actions.empty()) return;
  std::string does = TextOf(story.callToActionButtonText, item.callToActionButtonText);
  // Without a text the button keeps the label that it already has.
  if (!does.empty()) actionButton_->SetText(std::move(does));
  // Holds a reference into the story's or its item's list, not a copy, so that record must live as
  // long as the button can be clicked.
  actionButton_->ResetOnClick(*this, [&actions] { Session::Instance().Actions().Run(actions); });
}

void NewsFeedArticle::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("header", header_);
  settings.Require("body", body_);
  settings.Require("actionButton", actionButton_);
}

REGISTER_COMPONENT(NewsFeedArticle);

}  // namespace vorn
